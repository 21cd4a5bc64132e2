/** Turns the sample texts into the HTML of stored rich notes, to the letter as the editor saves it. */

export interface RichText {
  readonly html: string
  /**
   * The source without its marks, pictures and rules, one line for each source line that is left.
   */
  readonly contentText: string
  /** Picture files that the text shows, in order. */
  readonly pictures: readonly string[]
}

/**
 * `line` is whatever matches no pattern of `ITEM`: headings, quotes, code, pictures, rules, plain
 * and empty lines.
 */
type Kind = 'ol' | 'ul' | 'task' | 'table' | 'line'

/**
 * A pattern recognises its kind of line and, except for tables, is also what `block` cuts off the
 * line.
 */
const ITEM: Readonly<Record<Exclude<Kind, 'line'>, RegExp>> = {
  ol: /^\d+\. /,
  ul: /^- /,
  task: /^\[[ x]] /,
  table: /^\|/,
}

/**
 * One block a line: "# " to "### " headings, "1. ", "- ", "[ ] " and "[x] " lists, "> " quotes, "    " code,
 * "| a | b |" table rows, "---" a rule, "![file 600x400]" a picture; "**" makes bold, "==" marks, "`" is code.
 * `nameOf` gives the stored name of a picture.
 */
export function richText(source: string, nameOf: (file: string) => string): RichText {
  const groups: { kind: Kind; lines: string[] }[] = []
  for (const line of source.trim().split('\n')) {
    const kind = (Object.keys(ITEM) as (keyof typeof ITEM)[]).find((name) => ITEM[name].test(line)) ?? 'line'
    const last = groups.at(-1)
    // Neighbouring lines of one kind become one list or table, while a `line` stands alone. Three
    // "- " lines give one group; an empty line among them splits the list and itself becomes an
    // empty paragraph.
    if (last && kind !== 'line' && last.kind === kind) last.lines.push(line)
    else groups.push({ kind, lines: [line] })
  }
  // Filled by `singleLine` while the groups are turned into HTML, so it is complete only after the
  // map below.
  const pictures: string[] = []
  const html = groups.map(({ kind, lines }) => block(kind, lines, nameOf, pictures)).join('\n')
  return { html, contentText: plainText(source), pictures }
}

function block(kind: Kind, lines: string[], nameOf: (file: string) => string, pictures: string[]): string {
  // Table rows keep their first bar, since `cells` counts on it.
  const items = lines.map((line) => (kind === 'line' || kind === 'table' ? line : line.replace(ITEM[kind], '')))
  switch (kind) {
    case 'ol':
      return [
        '<ol data-mce-type="orderList" start="1">',
        ...items.map((item) => `<li>${inline(item)}</li>`),
        '</ol>',
      ].join('\n')
    case 'ul':
      return ['<ul data-mce-type="unorderList">', ...items.map((item) => `<li>${inline(item)}</li>`), '</ul>'].join(
        '\n',
      )
    case 'task': {
      // The tick is read from the raw line because `items` has already lost its mark.
      const task = (line: string, i: number) =>
        `<li class="vizevid-task-item${line.startsWith('[x]') ? ' active' : ''}">${inline(items[i] ?? '')}</li>`
      return ['<ul class="vizevid-task-container" data-mce-type="task">', ...lines.map(task), '</ul>'].join('\n')
    }
    case 'table': {
      // "| a | b |" splits into an empty string, a, b and another empty string. The slice drops
      // both ends, so a row has to end with a bar or its last cell is lost.
      const cells = (line: string) =>
        line
          .split('|')
          .slice(1, -1)
          .map((cell) => `<td>${inline(cell.trim()) || '<br>'}</td>`)
      const rows = lines.flatMap((line) => ['<tr>', ...cells(line), '</tr>'])
      const start = '<table style="border-collapse: collapse; width: 100%;" border="1">'
      return [start, '<tbody>', ...rows, '</tbody>', '</table>'].join('\n')
    }
    case 'line':
      return singleLine(items[0] ?? '', nameOf, pictures)
  }
}

function singleLine(line: string, nameOf: (file: string) => string, pictures: string[]): string {
  const heading = /^(#{1,3}) (.*)$/.exec(line)
  if (heading) return `<h${heading[1]?.length}>${inline(heading[2] ?? '')}</h${heading[1]?.length}>`
  // The file name can't hold blanks and the size is required; without them the line falls through
  // to an ordinary paragraph.
  const picture = /^!\[(\S+) (\d+)x(\d+)]$/.exec(line)
  if (picture) {
    const [, file = '', width, height] = picture
    pictures.push(file)
    const name = nameOf(file)
    return `<p><img src="${name}" width="${width}" height="${height}" data-mce-jmq-id="${name}"></p>`
  }
  if (line === '---') return '<hr contenteditable="false">'
  if (line.startsWith('> '))
    return `<p style="--quote-level: 0;" data-level="0" data-mce-type="quoteList">${inline(line.slice(2))}</p>`
  if (line.startsWith('    ')) return `<p data-mce-type="codeList">${inline(line.slice(4))}</p>`
  return `<p>${inline(line) || '<br>'}</p>`
}

function inline(text: string): string {
  // Escaping comes first so that the tags added below survive, and "&" goes before "<", or the
  // entity made for "<" would be escaped again.
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')
    .replaceAll(/==(.+?)==/g, '<span style="background-color: #ffe58f;">$1</span>')
    .replaceAll(/`(.+?)`/g, '<span data-mce-type="code">$1</span>')
}

/**
 * Works on the source and not on the HTML, so nothing is escaped. The leading mark is cut off
 * once, then the other bars become blanks: "| a | b |" gives "a b " with a blank at the end.
 */
function plainText(source: string): string {
  return source
    .trim()
    .split('\n')
    .filter((line) => !/^(!\[|---)/.test(line))
    .map((line) =>
      line
        .replace(/^(#+ |\d+\. |- |\[[ x]] |> | {4}|\| ?)/, '')
        .replaceAll(/ ?\| ?/g, ' ')
        .replaceAll(/\*\*|==|`/g, ''),
    )
    .join('\n')
}
