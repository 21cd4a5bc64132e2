import { isRecord } from '../../../base/is_record.ts'
import { escapeHtmlEntities, safeEncodeURIComponent } from '../../../base/utils/string_utils.ts'
import { isMindMapNode, type MindMapNode, walkTree } from './mind_map_node.ts'
import { getTitle } from './outlines.ts'

/** What nodes look like on the clipboard, and which nodes a text of another program makes. */

interface LeveledLine {
  readonly level: number
  readonly text: string
}

/** A comment is the only part of copied HTML that other programs neither show nor change. */
const ENCODED_COPY = /<!--fernwoodChart:([^>]*)-->/

/** One line for each node, indented by tabs. The HTML also carries the nodes whole, for pasting into a map. */
export function clipboardContent(trees: readonly MindMapNode[]): { text: string; html: string } {
  let [text, body] = ['', '']
  for (const tree of trees)
    walkTree(tree, undefined, (node, _parent, _isRoot, layer) => {
      const indent = '\t'.repeat(layer)
      const line = indent + getTitle(node).replace(/\r?\n/g, `\n${indent}`)
      text += `${line}\n`
      body += `${escapeHtmlEntities(line)}${pictureTag(node)}\n`
    })
  const copy = `<!--fernwoodChart:${safeEncodeURIComponent(writeNodeData(trees))}-->`
  return { text, html: `<!DOCTYPE html><html><body><pre>${body}</pre></body></html>${copy}` }
}

export function decodeClipboardHtml(html: string): MindMapNode[] | undefined {
  try {
    return parseNodeData(decodeURIComponent(ENCODED_COPY.exec(html)?.[1] ?? ''))
  } catch {
    // A copy that was cut short; the readable text is pasted instead.
    return undefined
  }
}

export const writeNodeData = (data: readonly MindMapNode[]): string => JSON.stringify({ fernwoodChart: true, data })

/** None for any other text. Every program can write to the clipboard, so a picture must be one, not an address. */
export function parseNodeData(text: string): MindMapNode[] | undefined {
  let copied: unknown
  try {
    copied = JSON.parse(text)
  } catch {
    return undefined
  }
  if (!isRecord(copied) || !copied.fernwoodChart) return undefined
  const trees = [copied.data].flat().filter(isMindMapNode)
  for (const tree of trees)
    walkTree(tree, undefined, ({ data }) => {
      if (data.image && !String(data.image).startsWith('data:image/')) data.image = ''
      if (data.isActive) data.isActive = false
      delete data.customLeft
      delete data.customTop
    })
  return trees
}

/** A tab, or four blanks, is a level; two are enough in a list, whose marks are dropped. Blank lines make no nodes. */
export function indentedTextToTrees(text: string): MindMapNode[] {
  const lines = splitLines(text).map((line) => {
    const indent = /^(?:\s|&nbsp;*)*/.exec(line)?.[0] ?? ''
    const width = indent.replace(/\t|&nbsp;*/g, '    ').length
    const words = line.slice(indent.length).replace(/&nbsp;*/g, '')
    const item = /^[-•]\s+(.+)/.exec(words)?.[1]
    return { level: item ? Math.floor(width / 2) / 2 : Math.floor(width / 4), text: (item ?? words).trimEnd() }
  })
  return levelsToTree(lines.filter((line) => line.text))
}

export const splitLines = (text: string): string[] => text.split(/\r\n|[\r\n]/)

/** Each line goes below the nearest one before it that has a lower level. */
export function levelsToTree(lines: readonly LeveledLine[]): MindMapNode[] {
  const roots: MindMapNode[] = []
  const open: { level: number; children: MindMapNode[] }[] = []
  for (const { level, text } of lines) {
    while ((open.at(-1)?.level ?? -1) >= level) open.pop()
    const children: MindMapNode[] = []
    const siblings = open.at(-1)?.children ?? roots
    siblings.push({ data: { text, expand: true }, children })
    open.push({ level, children })
  }
  return roots
}

function pictureTag({ data: { _showType, image, imageSize } }: MindMapNode): string {
  if (_showType !== 0 || !image) return ''
  const size = `initHeight="${Number(imageSize?.height) || 0}" initWidth="${Number(imageSize?.width) || 0}"`
  return `<img ${size} height="24" src="${image.replace(/["<>]/g, encodeURIComponent)}" />`
}
