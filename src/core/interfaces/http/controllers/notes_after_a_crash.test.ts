/*
 * Kills a running core while several writers change notes, starts it again on the same folder and
 * compares what it then tells with what it had answered before. The writers note in each KnownNote
 * which state was answered and which was attempted, and after a restart the real state is read
 * back and has to equal one of the two. The state found becomes the new starting point, so this
 * comparison must run before the writers go on. Two smaller tests set up by hand a save that was
 * cut off halfway and a data folder that has disappeared.
 */
import { existsSync } from 'node:fs'
import { mkdtemp, readFile, rename, stat, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { expect, onTestFinished, test } from 'vitest'
import { Random } from '../../../../../dev/bench/random.ts'
import { RANDOM_WALK } from '../../../../../dev/time_limits.ts'
import type { MixtureNoteContent } from '../../../../base/model/mixture_note_model.ts'
import type { MindNoteContent } from '../../../../base/model/note_model.ts'
import { type CoreProcess, startCore } from '../../../testing/core_process.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

/**
 * Part of the test's name, so that a failed run can be repeated with the same seed. The moment of
 * the kill still varies with the speed of the machine.
 */
const SEED = Number(process.env['VITE_FRESH_SEED'])
const ROUNDS = 4
const WRITERS = 6

/** What a note looks like to its owner. */
interface NoteState {
  readonly name: string
  readonly text: string
  readonly isRecycled: boolean
}

type Kind = 'text' | 'map' | 'pages'

/** A note of one writer, who does one thing after the other: of the last one he may not have heard how it ended. */
interface KnownNote {
  readonly noteId: string
  readonly kind: Kind
  /**
   * Undefined stands for a removed note. The two states differ from the sending of a request until
   * its answer, and stay different if the core dies in between.
   */
  answered: NoteState | undefined
  attempted: NoteState | undefined
}

/** Fulfilled when the core has answered that it is done; never when it died meanwhile. */
async function change(core: CoreProcess, note: KnownNote, random: Random): Promise<boolean> {
  const { noteId, kind, answered } = note
  // A removed note takes no more changes; false makes the writer create another one.
  if (!answered) return false
  const word = `字${random.below(1e9)}`
  const call = async (next: NoteState | undefined, request: () => Promise<{ code: number }>) => {
    // Has to be set before the request goes out: if the core dies from here on, the change may or
    // may not have been stored, and both states are right.
    note.attempted = next
    const { code } = await request()
    expect(code).toBe(200)
    note.answered = next
    return true
  }
  const choice = random.below(10)
  // Of the ten choices, 0 removes a recycled note but falls through for one that is not recycled;
  // so 0 and 1 recycle a note, 2 and 3 rename it, and 4 to 9 write a text.
  if (choice === 0 && answered.isRecycled) return call(undefined, () => core.call('/recycle/removeNote', { noteId }))
  if (choice < 2)
    return call({ ...answered, isRecycled: !answered.isRecycled }, () =>
      core.call(answered.isRecycled ? '/recycle/recoverNote' : '/recycle/recycleNote', { noteId }),
    )
  if (choice < 4)
    return call({ ...answered, name: word }, () => core.call('/note/saveRichNoteName', { noteId, noteName: word }))
  return call({ ...answered, text: word }, () => save(core, noteId, kind, word))
}

function save(core: CoreProcess, noteId: string, kind: Kind, word: string): Promise<{ code: number }> {
  if (kind === 'pages') return core.call('/note/saveRichMixtureNote', { noteId, index: 0, content: word })
  if (kind === 'map')
    return core.call('/note/saveMindNote', { noteId, mindData: JSON.stringify({ data: { text: word } }) })
  return core.call('/note/saveRichNote', { noteId, html: `<p>${word}</p>`, contentText: word })
}

const CREATE = { text: '/note/createNote', map: '/note/createMindNote', pages: '/note/createMixtureNote' } as const

async function write(core: CoreProcess, notes: KnownNote[], random: Random): Promise<never> {
  for (;;) {
    // Goes on with the newest note or starts another. Older notes are left alone, so at most one
    // note per writer is in doubt after a kill. The loop ends when a request rejects.
    const note = random.next() < 0.7 ? notes.at(-1) : undefined
    if (!note || !(await change(core, note, random))) notes.push(await create(core, random))
  }
}

async function create(core: CoreProcess, random: Random): Promise<KnownNote> {
  const kind = (['text', 'text', 'map', 'pages'] as const)[random.below(4)] ?? 'text'
  const created = await core.call(CREATE[kind], { noteName: '新' })
  const state = { name: '新', text: '', isRecycled: false }
  return { noteId: created.data?.noteId ?? '', kind, answered: state, attempted: state }
}

async function stateOf(core: CoreProcess, { noteId, kind }: KnownNote): Promise<NoteState | undefined> {
  const { data } = await core.call('/note/getDetail', { noteId })
  if (!data?.prop) return undefined
  const { noteName: name = '', summary = '', appDel } = data.prop
  const pathOf = (file: string) => join(core.folders.data, noteId, 'res', file)
  const state = (text: string) => ({ name, text, isRecycled: appDel === 1 })
  // The fallback texts here and below equal no word that is ever written, so a lost file fails the
  // comparison instead of passing for an empty note.
  if (kind === 'text') return state(data.note?.contentText ?? 'the text is missing')
  if (kind === 'map') {
    const file = (data.note?.content as MindNoteContent | undefined)?.src['mind_map.json']
    // The summary does not come from the map's file, so it alone would not show that the file is
    // lost.
    return state(!file || existsSync(pathOf(file)) ? summary : 'the map is missing')
  }
  const file = (data.note?.content as MixtureNoteContent | undefined)?.pages[0]?.src['page.bin']
  return state(file ? await readFile(pathOf(file), 'utf8').catch(() => 'the page is missing') : '')
}

test(`killed at any moment, the core has everything that it answered (SEED=${SEED})`, RANDOM_WALK, async () => {
  const random = new Random(SEED)
  const appData = await mkdtemp(join(tmpdir(), 'crash-'))
  onTestFinished(() => removeFolder(appData))
  const writers = Array.from({ length: WRITERS }, (): KnownNote[] => [])
  for (let round = 0; round <= ROUNDS; round++) {
    const core = await startCore({ appData })
    for (const note of writers.flat()) {
      const state = await stateOf(core, note)
      // With the name 新 answered and 字5 attempted, either one passes and a third value fails.
      expect([note.answered, note.attempted], `note ${note.noteId} in round ${round}`).toContainEqual(state)
      // What was found is certain now. Without this, a later round would still accept the other
      // state.
      note.answered = note.attempted = state
    }
    // The time until the kill counts from here: on a busy machine the first answers can take all of it.
    await Promise.all(writers.map(async (notes) => notes.push(await create(core, random))))
    // Ends with the connection; an expectation that failed before that counts.
    const writing = writers.map((notes) => write(core, notes, random).catch((error: unknown) => error))
    // The last start is there for the check above; its writers are stopped without a wait.
    await delay(round < ROUNDS ? 100 + random.below(600) : 0)
    await core.stop()
    // A lost connection rejects with a TypeError. A failed expectation inside a writer is another
    // kind of error and comes to light here.
    for (const error of await Promise.all(writing)) expect(error).toBeInstanceOf(TypeError)
  }
})

test.each([
  ['cut off before its content was in place is finished', true, '二'],
  ['cut off long ago does not replace what was written since', false, '一'],
])('a save that was %s', async (_case, isLatest, text) => {
  const appData = await mkdtemp(join(tmpdir(), 'crash-'))
  onTestFinished(() => removeFolder(appData))
  const core = await startCore({ appData })
  const { data: note } = await core.call('/note/createNote', { html: '<p>一</p>', contentText: '一' })
  const noteId = note?.noteId ?? ''
  const path = join(core.folders.data, noteId, 'note_json')
  const before = await readFile(path)
  await core.call('/note/saveRichNote', { noteId, html: '<p>二</p>', contentText: '二' })
  await core.stop()
  await rename(path, `${path}.staged`)
  // The newer content now waits under the staged name with the old one in place, as if the core
  // had died before the renaming.
  await writeFile(path, before)
  const { mtimeMs } = await stat(`${path}.staged`)
  // utimes takes seconds: for a staged file of 5000 ms, the old content is dated 4 s if the staged
  // one is the latest, otherwise 6 s.
  const written = (mtimeMs + (isLatest ? -1000 : 1000)) / 1000
  await utimes(path, written, written)
  const next = await startCore({ appData })
  onTestFinished(() => next.stop())
  expect((await next.call('/note/getDetail', { noteId })).data?.note?.contentText).toBe(text)
})

test('while the data folder is away, nothing is told as empty, saved elsewhere or forgotten', async () => {
  const core = await startCore()
  onTestFinished(() => core.stop())
  const { data: note } = await core.call('/note/createNote', { html: '<p>字</p>', contentText: '字' })
  const noteId = note?.noteId ?? ''
  const { data: folder } = core.folders
  await rename(folder, `${folder}.away`)
  const away = [
    core.call('/note/getDetail', { noteId }),
    core.call('/note/saveRichNote', { noteId, html: '', contentText: '' }),
    core.call('/note/createNote', { noteName: '新' }),
  ]
  for (const { code } of await Promise.all(away)) expect(code).toBe(500)
  core.send('sync_all', { event: 'all', source: 'manual' })
  await core.waitFor('sync_error')
  // Neither the refused requests nor the sync may have put a new, empty folder in its place.
  expect(existsSync(folder)).toBe(false)
  await rename(`${folder}.away`, folder)
  expect((await core.call('/note/getDetail', { noteId })).data?.note?.contentText).toBe('字')
  // The refused creation has left no entry behind.
  expect((await core.call('/list/list')).data).toHaveLength(1)
})
