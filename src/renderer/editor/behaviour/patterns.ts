import { hasContent } from '../model/normalise.ts'
import type { NoteEditor } from '../types.ts'

interface BlockFormatPattern {
  readonly type: 'block-format'
  readonly start: string
  readonly format: string
}
interface BlockCommandPattern {
  readonly type: 'block-command'
  readonly start: string
  readonly cmd: string
  readonly value?: unknown
}
type BlockPattern = BlockFormatPattern | BlockCommandPattern

interface PatternMatch {
  readonly pattern: BlockPattern
  readonly range: { readonly start: readonly number[]; readonly end: readonly number[] }
}

const command = (start: string, cmd: string, value?: unknown): BlockPattern => ({
  type: 'block-command',
  start,
  cmd,
  value,
})

/** What turns a line into something else as soon as a blank follows it. */
const PATTERNS: readonly BlockPattern[] = [
  command('#', 'FormatBlockH', 'h1'),
  command('##', 'FormatBlockH', 'h2'),
  command('###', 'FormatBlockH', 'h3'),
  command('1.', 'InsertOrderedList'),
  command('-', 'InsertUnorderedList'),
  command('*', 'InsertUnorderedList'),
  command('[]', 'inserttask'),
  command('【】', 'inserttask'), // the same keys with Chinese punctuation
]
const LONGEST = 3

export function setupPatterns(editor: NoteEditor): void {
  editor.on('keydown', (event) => {
    if (event.key !== ' ' || event.isDefaultPrevented() || event.isComposing || event.ctrlKey || event.altKey) return
    if (applyTypedPattern(editor)) event.preventDefault()
  })
}

/** Inserts lines that were typed before the editor was there; each start of a line does what it does when typed here. */
export function insertTypedLines(editor: NoteEditor, text: string): void {
  const insert = (part: string) => part && editor.getDoc().execCommand('insertText', false, part)
  editor.undoManager.transact(() => {
    for (const [index, line] of text.split('\n').entries()) {
      if (index) editor.execCommand('mceInsertNewLine', false, undefined, { skip_focus: true })
      const pattern = PATTERNS.find(({ start }) => line.startsWith(`${start} `))
      insert(pattern?.start ?? line)
      if (pattern) insert(line.slice(pattern.start.length + Number(applyTypedPattern(editor))))
    }
  })
}

/** For the moment before a blank is typed; true when it has done its work. */
function applyTypedPattern(editor: NoteEditor): boolean {
  const range = editor.selection.getRng()
  const text = range.startContainer
  if (!range.collapsed || text.nodeType !== Node.TEXT_NODE || range.startOffset > LONGEST) return false
  const typed = (text.nodeValue ?? '').slice(0, range.startOffset)
  const pattern = PATTERNS.find(({ start }) => start === typed)
  if (!pattern || editor.dom.getParent(text, 'li,h1,h2,h3,[data-mce-type="codeList"]')) return false
  const path = pathTo(editor.getBody(), text)
  return applyBlockPattern(editor, { pattern, range: { start: [...path, 0], end: [...path, range.startOffset] } })
}

/** Applies a typed line start; true when the line has become what it stands for. */
export function applyBlockPattern(editor: NoteEditor, { pattern, range }: PatternMatch): boolean {
  const { dom, selection, undoManager } = editor
  const place = dom.createRng()
  place.setStart(...resolvePath(editor.getBody(), range.start))
  place.setEnd(...resolvePath(editor.getBody(), range.end))
  const block = dom.getParent(place.startContainer, dom.isBlock as (node: Node) => boolean) as Element | null
  if (!block) return false
  if (pattern.type === 'block-format') {
    const formats = editor.formatter.get(pattern.format) as readonly { block?: string }[] | undefined
    if (!formats?.[0]?.block) return false
    undoManager.transact(() => {
      place.deleteContents()
      editor.formatter.apply(pattern.format)
    })
    return true
  }
  const caret = selection.getRng()
  const before = dom.createRng()
  before.setStart(block, 0)
  if (block.contains(caret.startContainer)) before.setEnd(caret.startContainer, caret.startOffset)
  if (before.toString() !== pattern.start) return false
  undoManager.add()
  undoManager.transact(() => {
    place.deleteContents()
    if (!hasContent(block)) {
      block.replaceChildren(dom.create('br'))
      selection.setCursorLocation(block, 0)
    }
    editor.execCommand(pattern.cmd, false, pattern.value, { skip_focus: true })
  })
  return true
}

function pathTo(root: Node, node: Node): number[] {
  const path: number[] = []
  for (let at: Node = node; at !== root && at.parentNode; at = at.parentNode)
    path.unshift([...at.parentNode.childNodes].indexOf(at as ChildNode))
  return path
}

/** The last step of a path is the offset inside the node that the others lead to. */
function resolvePath(root: Node, path: readonly number[]): [Node, number] {
  let node: Node | undefined = root
  for (const step of path.slice(0, -1)) node = node?.childNodes[step]
  const offset = path.at(-1)
  if (!node || offset === undefined) throw new Error('Unable to resolve path range')
  return [node, offset]
}
