/** Page text has no tables: a row is a line, as it is stored. Pictures of a row stand below it. */
export function tablesToLines(content: DocumentFragment): void {
  for (const line of content.querySelectorAll('td :is(br,p,li,div), th :is(br,p,li,div)')) line.after(' ')
  // from the inside out, or the rows of a nested table would be words of its cell only
  for (const table of [...content.querySelectorAll('table')].toReversed()) {
    const lines = [...table.rows].flatMap((row) => {
      const words = Array.from(row.cells, (cell) => cell.textContent.replace(/\s+/g, ' ').trim())
      return [`|${words.join('|')}|`, ...row.querySelectorAll('img')]
    })
    const made = [...(table.caption ? [table.caption.textContent] : []), ...lines].map((line) => {
      const paragraph = table.ownerDocument.createElement('p')
      paragraph.append(line)
      return paragraph
    })
    table.replaceWith(...made)
  }
}
