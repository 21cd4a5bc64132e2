import { Lexer, type MarkedToken, type Token, type Tokens } from 'marked'
import { getNodeDisplayText, type MindMapNode, walkTree } from './mind_map_node.ts'

/** Deeper nodes are written as a list: below a heading, lists have no last level. */
const HEADING_LEVELS = 3

export function mindTreeToMarkdown(root: MindMapNode): string {
  const lines: string[] = []
  walkTree(root, undefined, ({ data }, _parent, _isRoot, layer) => {
    const text = escapeMarkdown(getNodeDisplayText(data))
    if (layer >= HEADING_LEVELS) lines.push(`${'  '.repeat(layer - HEADING_LEVELS)}- ${text}`)
    else lines.push('', `${'#'.repeat(layer + 1)} ${text}`, '')
  })
  return `${lines.join('\n').replaceAll('\n\n\n', '\n\n').trim()}\n`
}

/** Headings and lists make the tree; its root is the first node of the highest level. */
export const markdownToMindTree = (markdown: string): MindMapNode | undefined => markdownToTrees(markdown)[0]

/** The nodes of a text that is a map's Markdown and nothing else; undefined for any other text. */
export function mapMarkdownToTrees(text: string): MindMapNode[] | undefined {
  const lines = text.split(/\r?\n/).filter((line) => line.trim())
  const isMap = /^#{1,3} /.test(lines[0] ?? '') && lines.every((line) => /^(?:#{1,3} | *- )/.test(line))
  return isMap ? markdownToTrees(text) : undefined
}

function markdownToTrees(markdown: string): MindMapNode[] {
  const holder = { depth: -1, children: [] as MindMapNode[] }
  const open = [holder]
  for (const block of known(Lexer.lex(markdown))) {
    if (block.type === 'list') (open.at(-1) ?? holder).children.push(...listToNodes(block))
    if (block.type !== 'heading' || !block.text) continue
    while ((open.at(-1) ?? holder).depth >= block.depth) open.pop()
    const children: MindMapNode[] = []
    ;(open.at(-1) ?? holder).children.push({ data: { text: flatten(block.tokens), expand: true }, children })
    open.push({ depth: block.depth, children })
  }
  return holder.children
}

/** Without a text a heading would be skipped on reading, and its children would go to a neighbour. */
const EMPTY_TEXT = '<!-- -->'

function escapeMarkdown(text: string): string {
  const escaped = text
    .replace(/[\\`*_[\]<>#&~|]/g, '\\$&')
    .replace(/^\s+/, '')
    .replace(/^[-+=]/, '\\$&')
    .replace(/^(\d+)([.)])/, '$1\\$2')
    .replace(/\r?\n/g, '<br>')
  return escaped || EMPTY_TEXT
}

function listToNodes(list: Tokens.List): MindMapNode[] {
  return list.items.map((item) => {
    const blocks = known(item.tokens)
    const texts = blocks.filter((block) => block.type !== 'list').map((block) => flatten([block]))
    return {
      data: { text: texts.filter(Boolean).join('\n'), expand: true },
      children: blocks.flatMap((block) => (block.type === 'list' ? listToNodes(block) : [])),
    }
  })
}

function flatten(tokens: Token[]): string {
  return known(tokens)
    .map((token) => {
      if (token.type === 'br') return '\n'
      if (token.type === 'html') return /^<br\s*\/?>$/i.test(token.text) ? '\n' : ''
      if ('tokens' in token && token.tokens) return flatten(token.tokens)
      if (token.type === 'text') return decodeEntities(token.text)
      return 'text' in token ? token.text : ''
    })
    .join('')
}

const ENTITIES: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ' }

const decodeEntities = (text: string) => text.replace(/&(#?\w+);/g, (all, name: string) => ENTITIES[name] ?? all)

/** The lexer runs without extensions, so it gives its own kinds of token only. */
const known = (tokens: Token[]) => tokens as MarkedToken[]
