import { mkdtemp, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { LastLongNote } from './last_long_note.ts'

const folder = await mkdtemp(join(tmpdir(), 'last-long-note-'))
const path = join(folder, 'note_json')
afterAll(() => rm(folder, { recursive: true }))

test('a long note is read once for all who ask, until it changes; nobody sees what another does to it', async () => {
  const notes = new LastLongNote()
  /** Held, as nobody needs the memory. */
  const readNotes: NoteJson[] = []
  const read = (html: string) =>
    notes.read(path, async () => {
      const note = { type: '10', html, attachments: [{ objectName: 'a' }] } as NoteJson
      readNotes.push(note)
      await new Promise(setImmediate)
      return note
    })
  const save = async () => {
    await writeFile(`${path}.new`, Buffer.alloc(2 << 20))
    await rename(`${path}.new`, path)
  }
  await save()
  const [first, second] = await Promise.all([read('一'), read('一')])
  first?.attachments?.pop()
  expect(second?.attachments).toHaveLength(1)
  expect(await read('一')).toEqual(second)
  expect(readNotes).toHaveLength(1)

  const early = read('一')
  await save()
  const late = await read('二')
  expect([(await early)?.html, late?.html]).toEqual(['一', '二'])
  expect((await read('二'))?.html).toBe('二')
  expect(readNotes).toHaveLength(2)
})
