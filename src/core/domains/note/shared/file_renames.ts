import { isRecord } from '../../../../base/is_record.ts'
import { getRealId } from './note_id_map.ts'

/**
 * Names of files that were replaced by a newer version, by note. A page that sends a whole content may have read it
 * before that, and must not bring a name back whose file is gone.
 */
const renames = new Map<string, Map<string, string>>()
const KEPT = 2000

/** Renaming a file to its own name marks that name as in use again. */
export function rememberFileRename(noteId: string, former: string, name: string): void {
  const id = getRealId(noteId)
  const ofNote = renames.get(id) ?? new Map<string, string>()
  renames.set(id, ofNote)
  ofNote.delete(name)
  if (former !== name) ofNote.set(former, name)
  const [oldest] = ofNote.keys()
  if (ofNote.size > KEPT && oldest !== undefined) ofNote.delete(oldest)
}

/** Reads the content that a page sends, with the names that its files have now. Fails for anything but an object. */
export function parseContent(noteId: string, json: string): object {
  const ofNote = renames.get(getRealId(noteId))
  const content: unknown = JSON.parse(json, (_key, value: unknown) => {
    let name = value
    while (typeof name === 'string' && ofNote?.has(name)) name = ofNote.get(name)
    return name
  })
  if (!isRecord(content)) throw new TypeError('not a content')
  return content
}
