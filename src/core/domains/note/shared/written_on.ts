/**
 * The cloud overwrites every kind of note but texts, and does not say what its writer knew. So an upload tells which of
 * the cloud's contents was the last that its writer had taken in. The mark holds only for the content that it came with:
 * a notebook may keep fields that it does not know.
 */
import { createHash } from 'node:crypto'
import { fieldsOf } from '../../../../base/is_record.ts'

const FIELD = 'writtenOn'
/** What the program adds to a content by itself. */
export const ADDED = /thumbnail|^(?:syntime|writtenOn)$/i

/** `content` is the JSON text of a record with at least one field. */
export const withWrittenOn = (content: string, pulledSyntime: number): string =>
  `{"${FIELD}":"${pulledSyntime}-${digestOf(content)}",${content.slice(1)}`

export function withoutWrittenOn(content: object): Record<string, unknown> {
  return Object.fromEntries(Object.entries(content).filter(([name]) => name !== FIELD))
}

/** The `syntime` of what the writer had taken in last; undefined when he does not tell. */
export function writtenOn(content: unknown): number | undefined {
  const [syntime, digest] = String(fieldsOf(content)[FIELD]).split('-')
  return digest === digestOf(JSON.stringify(withoutWrittenOn(fieldsOf(content)))) ? Number(syntime) : undefined
}

const digestOf = (text: string): string => createHash('sha256').update(text).digest('hex').slice(0, 16)
