import { getRealId } from './note_id_map.ts'

/**
 * Names of files that have given way to a newer version, by note. A page that sends a whole content may have read it
 * before that, and must not bring a name back whose file is gone.
 */
const successors = new Map<string, Map<string, string>>()
const KEPT = 2000

/** A name that is its own successor is in use again. */
export function rememberSuccessor(noteId: string, former: string, name: string): void {
  const id = getRealId(noteId)
  const ofNote = successors.get(id) ?? new Map<string, string>()
  successors.set(id, ofNote)
  ofNote.delete(name)
  if (former !== name) ofNote.set(former, name)
  const [oldest] = ofNote.keys()
  if (ofNote.size > KEPT && oldest !== undefined) ofNote.delete(oldest)
}

/** Reads the content that a page sends, with the names that its files have now. Fails for anything but an object. */
export function parseContent(noteId: string, json: string): object {
  const ofNote = successors.get(getRealId(noteId))
  const content: unknown = JSON.parse(json, (_key, value: unknown) => {
    let name = value
    while (typeof name === 'string' && ofNote?.has(name)) name = ofNote.get(name)
    return name
  })
  if (typeof content !== 'object' || !content || Array.isArray(content)) throw new TypeError('not a content')
  return content
}
