/** What a mind map puts on the clipboard: a line for each node, indented by tabs, and behind them the nodes themselves. */
const BRANCH = /<pre>([^]*?)<\/pre>[^]*<!--fernwoodChart:/

/** Nodes that were copied together become a list; a single one gives its words. */
export function branchToList(html: string): string {
  const lines = (BRANCH.exec(html)?.[1] ?? '').split('\n').filter((line) => line.trim())
  if (lines.length < 2) return lines[0]?.trim() ?? html
  let list = ''
  let depth = -1
  for (const line of lines) {
    const level = Math.min(line.search(/[^\t]/), depth + 1)
    list += level > depth ? '<ul><li>' : `${'</li></ul>'.repeat(depth - level)}</li><li>`
    list += line.trim()
    depth = level
  }
  return list + '</li></ul>'.repeat(depth + 1)
}
