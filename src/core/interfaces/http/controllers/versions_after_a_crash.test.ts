import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { expect, onTestFinished, test } from 'vitest'
import { Random } from '../../../../../dev/bench/random.ts'
import { RANDOM_WALK } from '../../../../../dev/time_limits.ts'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import { NOTE_HISTORY_TEMP_SUFFIX, NoteHistoryPaths } from '../../../../base/node/note_history/paths.ts'
import { type CoreProcess, startCore } from '../../../testing/core_process.ts'
import { HistoryPage } from '../../../testing/history_page.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

const SEED = Number(process.env['VITE_FRESH_SEED'])
const ROUNDS = 4
const WRITERS = 4
const MAX_VERSIONS = 6

/** The texts of a note's versions, the oldest first, and the note's own text. */
interface Known {
  readonly versions: readonly string[]
  readonly text: string
}

/** A note of one writer. Of what he asked last he may not have heard how it ended: any of `possible` may be true. */
interface WatchedNote {
  readonly noteId: string
  readonly pictures: readonly string[]
  possible: readonly Known[]
}

const LONG = Array.from({ length: 200 }, (_, line) => `<p>第${line}行，一直不变</p>`).join('')
const withOneMore = (versions: readonly string[], text: string) => [...versions, text].slice(-MAX_VERSIONS)
const payloadOf = (html: string): RichNoteHistoryPayload => ({ title: '周报', html, extContent: '{}' })

async function change(core: CoreProcess, note: WatchedNote, random: Random): Promise<void> {
  const [before] = note.possible
  if (!before) throw new Error('nothing is known of the note')
  const page = new HistoryPage(core, note.noteId, NOTE_TYPE.RICH)
  const picture = random.pick(['', ...note.pictures])
  const image = picture && `<img data-mce-jmq-id="${picture}">`
  const text = `${LONG}<p>${random.below(1e9)}</p>${image}`
  const { versions } = before
  const choice = random.below(4)
  const place = random.below(versions.length)
  const chosen = choice < 2 ? undefined : (await page.list()).data?.toReversed()[place]?.versionId
  const wanted = versions[place]
  if (!chosen || wanted === undefined) {
    const next = { ...before, versions: withOneMore(versions, text) }
    note.possible = [before, next]
    expect(await page.capture(payloadOf(text))).toMatchObject({ code: 200, data: { created: true } })
    note.possible = [next]
  } else if (choice === 2) {
    const next = { ...before, versions: versions.toSpliced(place, 1) }
    note.possible = [before, next]
    expect(await page.deleteVersion(chosen)).toMatchObject({ code: 200 })
    note.possible = [next]
  } else {
    const kept = { ...before, versions: withOneMore(versions, text) }
    const restored = { ...kept, text: wanted }
    const done = { versions: withOneMore(kept.versions, wanted), text: wanted }
    note.possible = [before, kept, restored, done]
    expect(await page.restore(chosen, payloadOf(text))).toMatchObject({ code: 200, data: { changed: true } })
    note.possible = [done]
  }
}

/** Its own notes come and go, and each deletion cleans up the whole store. */
async function createAndDelete(core: CoreProcess): Promise<never> {
  for (;;) {
    const noteId = (await core.call('/note/createNote', { noteName: '新' })).data?.noteId ?? ''
    const page = new HistoryPage(core, noteId, NOTE_TYPE.RICH)
    await page.capture(payloadOf(LONG))
    await core.call('/recycle/recycleNote', { noteId })
    await core.call('/recycle/removeNote', { noteId })
  }
}

const changeEach = (core: CoreProcess, notes: readonly WatchedNote[], random: Random) =>
  Promise.all(notes.map((note) => change(core, note, random)))

const keepWriting = async (core: CoreProcess, note: WatchedNote, random: Random): Promise<never> => {
  for (;;) await change(core, note, random)
}

/** What the core says of the note now, without the addresses of pictures; each of those must lead to a file. */
async function stateOf(core: CoreProcess, { noteId }: WatchedNote, numbers: Map<string, string>): Promise<Known> {
  const page = new HistoryPage(core, noteId, NOTE_TYPE.RICH)
  const blobs = new NoteHistoryPaths(core.folders.data, 'u1').blobsRoot
  const versions: string[] = []
  for (const { versionId, versionNumber, readable } of (await page.list()).data?.toReversed() ?? []) {
    expect(readable).toBe(true)
    const key = `${noteId} ${versionNumber}`
    expect(numbers.get(key) ?? versionId, 'a number is never given twice').toBe(versionId)
    numbers.set(key, versionId)
    const payload = (await page.read(versionId)).data?.payload as RichNoteHistoryPayload | undefined
    const html = payload?.html ?? 'the text is missing'
    for (const [, name = ''] of html.matchAll(/blob\/([^"]+)"/g)) expect(existsSync(join(blobs, name))).toBe(true)
    versions.push(withoutAddresses(html))
  }
  const { data } = await core.call('/note/getDetail', { noteId })
  const text = String(data?.note?.html)
  for (const [, path = ''] of text.matchAll(/src="file:\/\/([^"]+)"/g)) expect(existsSync(path)).toBe(true)
  return { versions, text: withoutAddresses(text) }
}

const withoutAddresses = (html: string): string => html.replaceAll(/ src="[^"]*"/g, '')

async function createNotes(core: CoreProcess): Promise<WatchedNote[]> {
  return Promise.all(
    Array.from({ length: WRITERS }, async (_, writer) => {
      const text = `<p>${writer}</p>`
      const noteId = (await core.call('/note/createNote', { noteName: '周报', html: text })).data?.noteId ?? ''
      const pictures: string[] = []
      for (const shade of [writer, 'all']) {
        const srcPath = join(core.folders.appData, `${writer}-${shade}.png`)
        await writeFile(srcPath, `\x89PNG\r\n\x1a\n${shade}`, 'latin1')
        const { data } = await core.call('/note/addImgFile', { noteId, srcPath })
        pictures.push((data as { objectName: string }).objectName)
      }
      return { noteId, pictures, possible: [{ versions: [], text }] }
    }),
  )
}

test(`killed at any moment, every version is whole and none is lost (SEED=${SEED})`, RANDOM_WALK, async () => {
  const random = new Random(SEED)
  const appData = await mkdtemp(join(tmpdir(), 'crash-'))
  onTestFinished(() => removeFolder(appData))
  await mkdir(join(appData, 'strivo/config'), { recursive: true })
  const policy = JSON.stringify({ maxVersionsPerNote: MAX_VERSIONS })
  await writeFile(join(appData, 'strivo/config/note_history_policy.json'), policy)
  const numbers = new Map<string, string>()
  let notes: WatchedNote[] = []
  for (let round = 0; ; round++) {
    const core = await startCore({ appData })
    if (!round) notes = await createNotes(core)
    for (const note of notes) {
      const state = await stateOf(core, note, numbers)
      expect(note.possible, `round ${round}`).toContainEqual(state)
      note.possible = [state]
    }
    if (round === ROUNDS) {
      await expectCleanStore(core, notes[0])
      await core.stop()
      break
    }
    // The time until the kill counts from here: on a busy machine the first answers can take all of it.
    await changeEach(core, notes, random)
    const writers = [...notes.map((note) => keepWriting(core, note, random)), createAndDelete(core)]
    // Each ends with the connection; an expectation that failed before that counts.
    const endings = writers.map((writing) => writing.catch((error: unknown) => error))
    await delay(200 + random.below(600))
    await core.stop()
    for (const error of await Promise.all(endings)) if (!(error instanceof TypeError)) throw error
  }
  expect(numbers.size).toBeGreaterThan(0)
})

/** A deletion takes along what the crashes have left. */
async function expectCleanStore(core: CoreProcess, { noteId = '' }: Partial<WatchedNote> = {}): Promise<void> {
  await core.call('/recycle/recycleNote', { noteId })
  await core.call('/recycle/removeNote', { noteId })
  const { accountRoot } = new NoteHistoryPaths(core.folders.data, 'u1')
  const leftovers = async () =>
    (await readdir(accountRoot, { recursive: true })).filter((name) => name.endsWith(NOTE_HISTORY_TEMP_SUFFIX))
  await expect.poll(leftovers).toEqual([])
}
