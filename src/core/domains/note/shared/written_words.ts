import { createHash } from 'node:crypto'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { nimbleIdentity } from '../../../../base/model/nimble_model.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { listOf, textOf } from '../../../../base/read_values.ts'
import { withoutTicks } from '../../../../base/stored_html.ts'
import { pointImagesAt } from './rich_images.ts'
import { ADDED } from './written_on.ts'

/**
 * What people have written in a note, as a text to compare: two contents that differ in nothing else are no conflict.
 * Not what the program draws of it, nor the ticks of to-dos, which are theirs, nor how somebody follows its stars, which
 * are laid over any content. A changed file has another name.
 */
export function writtenIn({ type, html, content }: NoteJson): string {
  if (type === NOTE_TYPE.RICH) return writtenInText(textOf(html))
  return JSON.stringify(content ?? null, (field, value: unknown) => {
    if (STARS.test(field)) return listOf(value).map((star) => nimbleIdentity(fieldsOf(star)))
    return isRecord(value) ? inOrder(value) : value
  })
}

/**
 * Each computer has the pictures in a place of its own, and the editor numbers the lines of a text that has no numbers.
 */
export const writtenInText = (html: string): string =>
  withoutTicks(pointImagesAt(html, () => '.')).replace(/(<\w[^<>]*?) data-id=\\?"[^"]*"/g, '$1')

export const digestOfWritten = (note: NoteJson): string => createHash('sha256').update(writtenIn(note)).digest('hex')

const STARS = /^nimble(?:InfoList|StarInfoList|Items)$/

const inOrder = (fields: Record<string, unknown>): object =>
  Object.fromEntries(
    Object.entries(fields)
      .filter(([name]) => !ADDED.test(name))
      .toSorted(([a], [b]) => (a < b ? -1 : 1)),
  )
