import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { decorationsOf, mergeDecorations, separateDecorations } from '../model/decorations.ts'
import { clearLineMarks } from '../model/lines.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { setupAlignment } from './alignment.ts'
import { formatHeading, keepLinksOutOfHeadings } from './headings.ts'
import { keepSelection, selectedBlocks } from './selection.ts'

type FormatCall = Parameters<NoteEditor['formatter']['remove']>

const DECORATIONS = new Map([
  ['underline', 'underline'],
  ['strikethrough', 'lineThrough'],
] as const)

/** Marks of words and kinds of blocks. */
export function setupFormats(editor: NoteEditor, profile: EditorProfile): void {
  keepLinksOutOfHeadings(editor)
  setupAlignment(editor, profile)
  editor.on('PreInit', () => {
    registerFormats(editor)
    const { apply, toggle, remove } = editor.formatter
    const withoutWord =
      (act: (...args: FormatCall) => void) =>
      (...args: FormatCall) => {
        leaveChineseWord(editor, ...args)
        act(...args)
      }
    Object.assign(editor.formatter, {
      apply: withoutWord(apply),
      toggle: withoutWord(toggle as typeof remove),
      remove: withoutWord(remove),
    })
    for (const [name, flag] of DECORATIONS) {
      editor.addCommand(name, () => toggleDecoration(editor, name))
      const hasFlag = (element: Node) => decorationsOf(element as Element)[flag]
      editor.addQueryStateHandler(name, () => !!editor.dom.getParent(editor.selection.getStart(), hasFlag))
    }
    editor.addCommand('mceToggleFormat', (_ui, name: string) => {
      if (name === 'underline' || name === 'strikethrough') return toggleDecoration(editor, name)
      editor.formatter.toggle(name)
      editor.nodeChanged()
    })
    editor.addCommand('FormatBlock', (_ui, value: unknown) => {
      editor.execCommand('RemoveList')
      if (profile.kind === 'pageText') editor.execCommand('RemoveFormat')
      // Toggled, the format would take a paragraph apart and leave the headings beside it as they are.
      if (typeof value !== 'string' || value === 'p') formatHeading(editor, 'p', profile)
      else formatBlock(editor, value)
    })
    editor.addCommand('FormatBlockH', (_ui, value: unknown) => formatHeading(editor, value, profile))
    if (profile.kind === 'pageText') Object.assign(editor.formatter, { getAll: () => editor.formatter.get() })
  })
  // The core gives a wholly marked item the mark as a style. That is not stored, and would run on into the next item.
  editor.on('FormatApply', () => {
    for (const block of selectedBlocks(editor))
      for (const item of block.querySelectorAll('li[style]'))
        editor.dom.setStyles(item, {
          'font-weight': '',
          'font-style': '',
          'font-size': '',
          'font-family': '',
          color: '',
        })
  })
}

function formatBlock(editor: NoteEditor, name: string) {
  for (const block of selectedBlocks(editor)) if (/^(P|H[1-6])$/.test(block.tagName)) clearLineMarks(block)
  editor.formatter.toggle(name)
  editor.nodeChanged()
}

function registerFormats(editor: NoteEditor) {
  const inline = 'b,strong,em,i,font,u,strike,s,sub,sup,dfn,code,kbd,var,cite,mark,q,del,ins,small'
  editor.formatter.register({
    strikethrough: [
      { inline: 'span', styles: { textDecoration: 'line-through' }, exact: true },
      { inline: 's', remove: 'all', preserve_attributes: ['class', 'style'] },
      { inline: 'strike', remove: 'all', preserve_attributes: ['class', 'style'] },
    ],
    // Lists, quotes and the numbers of headings are no formats: they stay. A done task becomes an open one.
    removeformat: [
      { selector: inline, remove: 'all', split: true, expand: false, block_expand: true, deep: true },
      { selector: 'span', attributes: ['style', 'class'], remove: 'empty', split: true, expand: false, deep: true },
      {
        selector: `p:not([data-mce-type="${BLOCK_TYPE.QUOTE}"]),h1,h2,h3,td,th,li:not([data-lw])`,
        attributes: ['style'],
        split: false,
        expand: false,
        deep: true,
      },
      { selector: 'li', classes: [STORED_CLASS.DONE], split: false, expand: false, deep: true },
    ],
  })
}

/** Characters of a text that has no spaces between its words. */
const CHINESE = /[\p{Script=Han}\u3001-\u30FF\uFF01-\uFF9F“”…—]/u

/**
 * With the caret inside a word, the core marks the whole word. To it, a word ends at a space, which in Chinese would be
 * whole sentences; there the mark is for what is typed next, as at the end of a text. So the text ends at the caret.
 */
function leaveChineseWord({ dom, formatter, selection }: NoteEditor, ...[name, vars, node, isSimilar]: FormatCall) {
  if (node || !selection.isCollapsed() || !formatter.get(name)?.some((format) => 'inline' in format)) return
  const place = selection.getRng().startContainer
  const isInText = place.nodeType === Node.TEXT_NODE
  // behind a text of its own, pasted words would pass for none
  ;(isInText ? place.parentNode : place)?.normalize()
  if (!isInText) return
  const rest = selection.getRng().cloneRange() // the browser's own would take the caret along
  const { startContainer: text, startOffset: at } = rest
  const end = dom.getParent(text, (parent) => !!formatter.matchNode(parent, name, vars, isSimilar)) ?? text
  const before = rest.cloneRange()
  before.setStartBefore(end)
  rest.setEndAfter(end)
  const [left = '', right = ''] = [before, rest].map((part) => part.toString().replaceAll('\uFEFF', ''))
  const link = dom.getParent(text, 'a')
  if (!right || !CHINESE.test(left.slice(-1) + right.slice(0, 1)) || (link && end.contains(link))) return
  let last = text
  while (at === text.nodeValue?.length && !last.nextSibling && last.parentNode) last = last.parentNode
  if (last !== text)
    rest.setStartAfter(last) // no empty copy of a mark that ends here
  ;(end as ChildNode).after(rest.extractContents())
  selection.setCursorLocation(text, at)
}

/** Both decorations live in one style; they are taken apart for the change and joined again. */
function toggleDecoration(editor: NoteEditor, name: string) {
  const blocks = selectedBlocks(editor)
  keepPlace(editor, () => blocks.forEach(separateDecorations))
  editor.formatter.toggle(name)
  keepPlace(editor, () => selectedBlocks(editor).forEach(mergeDecorations))
  editor.nodeChanged()
}

/** A caret stays in its text, which a bookmark would split. */
function keepPlace(editor: NoteEditor, change: () => void) {
  const { collapsed, startContainer, startOffset } = editor.selection.getRng()
  if (!collapsed) return keepSelection(editor, change)
  change()
  editor.selection.setCursorLocation(startContainer, startOffset)
}
