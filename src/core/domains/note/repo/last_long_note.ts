import { stat } from 'node:fs/promises'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { copyOfNote } from './note_json.ts'

/** Reading a longer file holds the core for some 100 ms. */
const LONG_BYTES = 1 << 20

type Read = () => Promise<NoteJson | null>

/**
 * The long text note that was read last, for as long as nobody needs its memory. An upload reads a note for its text,
 * its pictures and what is unsent, and the index of outside tools reads it at the same time.
 */
export class LastLongNote {
  /** Tells one version of the file from the next, which has its name. */
  private version = ''
  private reading: Promise<NoteJson | undefined> | undefined
  private note: WeakRef<NoteJson> | undefined

  /** Gives each caller a note of its own. */
  async read(path: string, read: Read): Promise<NoteJson | null> {
    const version = await versionOfLong(path)
    if (!version) return read()
    if (version !== this.version) Object.assign(this, { version, reading: undefined, note: undefined })
    const known = this.note?.deref() ?? (await this.reading)
    if (known) return copyOfNote(known)
    const reading = read()
    this.reading = reading.then(
      (note) => (isText(note) ? note : undefined),
      () => undefined,
    )
    const note = await reading
    if (!isText(note)) return note
    if (version === this.version) Object.assign(this, { reading: undefined, note: new WeakRef(note) })
    return copyOfNote(note)
  }
}

async function versionOfLong(path: string): Promise<string | undefined> {
  const file = await stat(path, { bigint: true }).catch(() => undefined)
  return file && file.size >= LONG_BYTES ? `${path} ${file.ino} ${file.mtimeNs} ${file.size}` : undefined
}

const isText = (note: NoteJson | null): note is NoteJson => note?.type === NOTE_TYPE.RICH
