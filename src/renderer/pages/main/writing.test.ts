import { afterEach, expect, test } from 'vitest'
import { closeNoteAndGoHome, listClick, noteListState, resolveNoteIdAlias } from '../../notes/state/note_list_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow, core } from './testing.ts'
import { openText, openWithNotes, textNote, textOf, typeText, typeTitle } from './testing_editor.ts'

afterEach(closeMainWindow)

const seeds = Number(import.meta.env['VITE_SEEDS'] ?? 2)
const firstSeed = Number(import.meta.env['VITE_SEED'] ?? 1)

test.each(Array.from({ length: seeds }, (_none, index) => firstSeed + index))(
  'whoever switches notes at random on a core that fails loses no word, seed %i',
  async (seed) => {
    const random = randomNumbers(seed)
    const chance = (share: number) => random() < share
    const notes = ['a', 'b', 'c', 'localD', 'localE'].map((id) =>
      textNote(`${id}${seed}`, { localActionV2: id.startsWith('local') ? 2 : 0 }),
    )
    const store = await openWithNotes(notes)
    await openText(`a${seed}`)

    const written = new Map(notes.map(({ noteId }) => [noteId, '']))
    const titles = new Map(notes.map(({ noteId, noteName }) => [noteId, noteName]))
    store.delayMs = () => (chance(0.3) ? random() * 400 : random() * 10)
    store.refuses = () => chance(0.15)
    for (let step = 0; step < 60; step += 1) {
      const word = `${step}字。`
      const act = random()
      if (act < 0.55) {
        const sign = typeText(word)
        if (sign) written.set(sign, written.get(sign) + word)
      } else if (act < 0.6) {
        const sign = typeTitle(`题${step}`)
        if (sign) titles.set(sign, `题${step}`)
      } else if (act < 0.65) store.restart(random() * 300)
      else if (act < 0.7) fakeBridge.raise('keydown', { key: 'S' })
      else if (act < 0.73) void closeNoteAndGoHome()
      else {
        const { noteId } = notes[Math.floor(random() * notes.length)]!
        const record = core.notes.find((one) => one.noteId === store.real(noteId))
        if (record) void listClick(record, true)
      }
      await new Promise((resolve) => setTimeout(resolve, chance(0.1) ? random() * 1200 : random() * 40))
    }
    store.delayMs = () => 0
    store.refuses = () => false
    store.restart(0)

    const stored = () =>
      notes.map(({ noteId }) => {
        const id = store.real(noteId)
        return [noteId, core.notes.find((one) => one.noteId === id)?.noteName, textOf(store.texts.get(id)?.html)]
      })
    const expected = notes.map(({ noteId }) => [noteId, titles.get(noteId), `〔${noteId}〕${written.get(noteId)}`])
    await expect.poll(() => stored()).toEqual(expected)
    expect([...written.values()].join('').length, 'somebody has written').toBeGreaterThan(10)
    expect(resolveNoteIdAlias(noteListState.noteId)).toBe(noteListState.noteId)
  },
)

function randomNumbers(seed: number): () => number {
  let state = seed * 0x9e3779b1
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296
  }
}
