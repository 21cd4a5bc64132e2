/** A Word file as its reader sees it, taken from the parts that the format names; knows nothing of who wrote it. */
import { text as readText } from 'node:stream/consumers'
import { Parser } from 'htmlparser2'
import { openPromise } from 'yauzl'

export interface DocxView {
  /** Each paragraph with what stands before it: "# " for a heading, a number, a bullet, "| " in a table. */
  readonly lines: readonly string[]
  readonly parts: ReadonlyMap<string, string>
}

export async function readDocx(path: string): Promise<DocxView> {
  const parts = new Map<string, string>()
  const file = await openPromise(path)
  for await (const entry of file.eachEntry())
    parts.set(entry.fileName, await readText(await file.openReadStreamPromise(entry)))
  return { parts, lines: linesOf(parts.get('word/document.xml') ?? '', listsOf(parts.get('word/numbering.xml') ?? '')) }
}

interface Level {
  text: string
  start: number
}
type Lists = ReadonlyMap<string, readonly Level[]>

function listsOf(xml: string): Lists {
  const definitions = new Map<string, Level[]>()
  const lists = new Map<string, Level[]>()
  let levels: Level[] = []
  let list = ''
  walk(xml, (tag, { 'w:abstractNumId': id = '', 'w:numId': numId = '', 'w:val': value = '' }) => {
    if (tag === 'w:abstractNum') definitions.set(id, (levels = []))
    if (tag === 'w:lvl') levels.push({ text: '', start: 1 })
    const level = levels.at(-1)
    if (tag === 'w:start' && level) level.start = Number(value)
    if (tag === 'w:lvlText' && level) level.text = value
    if (tag === 'w:num') list = numId
    if (tag === 'w:abstractNumId') lists.set(list, definitions.get(value) ?? [])
  })
  return lists
}

/** Counts as a word processor does: an item starts the levels below it anew. */
function linesOf(xml: string, lists: Lists): string[] {
  const lines: string[] = []
  const counts = new Map<string, number[]>()
  let [line, style, list, level, tables] = ['', '', '', 0, 0]
  const label = () => {
    const { text = '', start = 1 } = lists.get(list)?.[level] ?? {}
    if (!text) return ''
    const counted = counts.get(list) ?? []
    const number = (counted[level] ?? start - 1) + 1
    counts.set(list, [...counted.slice(0, level), number])
    return `${'  '.repeat(level)}${text.replace(/%\d/, String(number))} `
  }
  walk(
    xml,
    (tag, { 'w:val': value = '' }) => {
      if (tag === 'w:tbl') tables++
      if (tag === 'w:p') [line, style, list, level] = ['', '', '', 0]
      if (tag === 'w:pStyle') style = value
      if (tag === 'w:numId') list = value
      if (tag === 'w:ilvl') level = Number(value)
      if (tag === 'wp:inline' || tag === 'wp:anchor') line += '[picture]'
      if (tag === 'w:br' || tag === 'w:cr') line += '⏎'
    },
    (tag) => {
      if (tag === 'w:tbl') tables--
      const heading = /^Heading(\d)$/.exec(style)?.[1]
      if (tag === 'w:p')
        lines.push(`${'| '.repeat(tables)}${heading ? `${'#'.repeat(Number(heading))} ` : ''}${label()}${line}`)
    },
    (text) => (line += text),
  )
  return lines
}

function walk(
  xml: string,
  onopentag: (tag: string, attributes: Record<string, string>) => void,
  onclosetag?: (tag: string) => void,
  ontext?: (text: string) => void,
): void {
  new Parser({ onopentag, ...(onclosetag && { onclosetag }), ...(ontext && { ontext }) }, { xmlMode: true }).end(xml)
}
