/** From the service's answers to the words in the draft. */
import { fieldsOf } from '../../../../base/is_record.ts'

export interface DictationTranscript {
  /** All that was said so far. */
  readonly text: string
  readonly isFinal: boolean
}

const spokenText = (ws: unknown): string =>
  (Array.isArray(ws) ? ws : [])
    .map((word) => {
      const { cw } = fieldsOf(word)
      const { w } = fieldsOf(Array.isArray(cw) ? cw[0] : undefined)
      return typeof w === 'string' ? w.trim() : ''
    })
    .join('')

/** The service corrects itself: a later segment may replace several earlier ones. */
export function assembleDictationTranscript(segments: Map<number, string>, result: unknown): string {
  const { sn, pgs, rg, ws } = fieldsOf(result)
  const whole = () =>
    [...segments]
      .toSorted(([a], [b]) => a - b)
      .map(([, text]) => text)
      .join('')
  const text = spokenText(ws)
  if (typeof sn !== 'number') return whole() + text
  const [from, to] = (Array.isArray(rg) ? rg.map(Number) : []).toSorted((a, b) => a - b)
  if (String(pgs).toLowerCase() === 'rpl' && from !== undefined && to !== undefined)
    for (const number of segments.keys()) if (number >= from && number <= to) segments.delete(number)
  segments.set(sn, text)
  return whole()
}

/** What takes the place of the draft's end, of which `replaced` characters go; undefined when nothing changes. */
export function mergeDictationTranscript(
  draft: string,
  previous: string,
  next: string,
): { readonly replaced: number; readonly text: string } | undefined {
  const [before, now] = [previous.trim(), next.trim()]
  if (!now || now === before) return undefined
  if (before && draft.endsWith(before)) {
    // only what differs, so that the words before it stay in peace
    let same = 0
    while (same < before.length && before[same] === now[same]) same += 1
    return { replaced: before.length - same, text: now.slice(same) }
  }
  if (before && now.startsWith(before)) return { replaced: 0, text: now.slice(before.length) }
  return { replaced: 0, text: draft && !/\s$/.test(draft) ? `\n${now}` : now }
}
