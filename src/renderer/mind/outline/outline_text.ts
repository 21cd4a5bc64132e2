import { levelsToTree, splitLines } from '../data/clipboard_text.ts'
import { ensureUniqueUids, type MindMapNode, walkTree } from '../data/mind_map_node.ts'
import { getNodeText } from './outline_edits.ts'

const LIST_LINE_PATTERN = /^(\s*)-\s+(.*)/

/** "- " lines, indented by two blanks for each level. */
export function serializeOutlineItems(trees: readonly MindMapNode[]): string {
  let text = ''
  for (const tree of trees)
    walkTree(tree, undefined, (node, _parent, _isRoot, level) => {
      text += `${'  '.repeat(level)}- ${getNodeText(node).replaceAll('\n', ' ')}\n`
    })
  return text
}

/** Whether a pasted text makes items, rather than going into the text of one. */
export const isOutlineText = (text: string): boolean => linesOf(text).length > 1 || LIST_LINE_PATTERN.test(text)

/** Tabs indent any line, as in nodes copied from the map; blanks only indent "- " lines. */
export function parsePastedOutline(text: string): MindMapNode[] {
  const lines = linesOf(text).map((line) => {
    const [, indent = '', words = ''] = LIST_LINE_PATTERN.exec(line) ?? /^(\t*)(.*)/.exec(line) ?? []
    return { level: Math.floor(indent.replaceAll('\t', '  ').length / 2), text: words }
  })
  const trees = levelsToTree(lines)
  for (const tree of trees) ensureUniqueUids(tree)
  return trees
}

const linesOf = (text: string) => (text ? splitLines(text.replace(/\r?\n$/, '')) : [])
