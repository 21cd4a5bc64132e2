/** The lines of a text that belong to to-dos. */
import { STORED_CLASS, withoutTicks } from '../../../../base/stored_html.ts'
import { removeHtml } from '../../../../note_format/text/html_text.ts'
import { ThingsService } from '../../things/service/things_service.ts'

/** What a line says of its to-do. */
export interface ThingLine {
  readonly title: string
  readonly isDone: boolean
}

const LINE = /(<li\b[^>]*\sdata-thing-id=\\?"([\w-]+)[^>]*>)([^]*?)(?=<\/?(?:li|ul|ol)\b|$)/g
const CLASSES = /\bclass=\\?"[^"\\]*/

/** The to-dos that stand in the text, by their ids. */
export const thingLinesOf = (html: string): Map<string, ThingLine> =>
  new Map(
    [...html.matchAll(LINE)].map(([, tag = '', id = '', words = '']) => [
      id,
      { title: removeHtml(words), isDone: isTicked(tag) },
    ]),
  )

/** For a copy: what is written in it must not rename or tick the to-dos of its source. */
export const withoutThingLinks = (html: string): string => html.replace(/ data-thing-id=\\?"[\w-]*\\?"/g, '')

/** To-dos are ticked in many places, so whoever reads a text sees them as they are now. */
export const withTicks = (html: string): string =>
  html.replace(LINE, (line, tag: string, id: string, words: string) => {
    const thing = ThingsService.getInstance().getById(id)
    if (!thing || thing.delFlag || !!thing.doneFlag === isTicked(tag)) return line
    return (thing.doneFlag ? tag.replace(CLASSES, `$& ${STORED_CLASS.DONE}`) : withoutTicks(tag)) + words
  })

const isTicked = (tag: string): boolean => withoutTicks(tag) !== tag
