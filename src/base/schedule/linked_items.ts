import { fieldsOf } from '../is_record.ts'

/**
 * The linked items of an event or a to-do, in the text of `extInfo`: what was added and taken away between `before` and
 * `wanted` goes over what others have made of the list, `now`.
 */
export function joinLinks(wanted: string, before = '', now = ''): string {
  if (isSame(now, before)) return wanted
  const [own, old, present] = [itemsIn(wanted), itemsIn(before), itemsIn(now)]
  // Outside tools may keep something else there.
  if (!own || !old || !present) return isSame(wanted, before) ? now : wanted
  const kept = [...present].filter(([id]) => own.has(id) || !old.has(id))
  const added = [...own].filter(([id]) => !old.has(id) && !present.has(id))
  if (!added.length && kept.length === present.size) return now
  return JSON.stringify([...kept, ...added].map(([, item]) => item))
}

const isSame = (one: string, other: string): boolean => (one || '[]') === (other || '[]')

function itemsIn(extInfo: string): ReadonlyMap<unknown, unknown> | undefined {
  try {
    const items: unknown = JSON.parse(extInfo || '[]')
    if (!Array.isArray(items)) return undefined
    return new Map(items.map((item: unknown) => [fieldsOf(item)['noteId'] ?? JSON.stringify(item), item]))
  } catch {
    return undefined
  }
}
