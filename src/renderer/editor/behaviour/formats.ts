import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { mergeDecorations, separateDecorations } from '../model/decorations.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { setupAlignment } from './alignment.ts'
import { formatHeading, keepLinksOutOfHeadings } from './headings.ts'
import { keepSelection, selectedBlocks } from './selection.ts'

const DECORATIONS = new Set(['underline', 'strikethrough'])

/** Marks of words and kinds of blocks. */
export function setupFormats(editor: NoteEditor, profile: EditorProfile): void {
  keepLinksOutOfHeadings(editor)
  setupAlignment(editor, profile)
  editor.on('PreInit', () => {
    registerFormats(editor)
    const { apply, toggle } = editor.formatter
    editor.formatter.apply = (...args) => {
      leaveChineseWord(editor, ...args)
      apply(...args)
    }
    editor.formatter.toggle = (...args) => {
      leaveChineseWord(editor, ...args)
      toggle(...args)
    }
    editor.addCommand('Underline', () => toggleDecoration(editor, 'underline'))
    editor.addCommand('Strikethrough', () => toggleDecoration(editor, 'strikethrough'))
    editor.addCommand('mceToggleFormat', (_ui, name: string) => {
      if (DECORATIONS.has(name)) return toggleDecoration(editor, name)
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

/** A quote or code line that becomes something else leaves its marks behind. */
export function clearLineMarks(block: Element): void {
  const type = block.getAttribute('data-mce-type')
  if (type !== BLOCK_TYPE.QUOTE && type !== BLOCK_TYPE.CODE_LINE) return
  for (const name of ['data-mce-type', 'data-level', 'data-mce-style']) block.removeAttribute(name)
  const { style } = block as HTMLElement
  style.removeProperty('--quote-level')
  if (!style.length) block.removeAttribute('style')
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

/**
 * With the caret inside a word, the core marks the whole word. To it, a word ends at a space, which in Chinese would be
 * whole sentences; there the mark is for what is typed next, as at the end of a text.
 */
function leaveChineseWord({ dom, formatter, selection }: NoteEditor, format: string, _vars?: unknown, node?: unknown) {
  const range = selection.getRng()
  const { collapsed, startContainer: text, startOffset: at } = range
  const beside = text.nodeValue?.slice(Math.max(at - 1, 0), at + 1) ?? ''
  if (node || !collapsed || beside.length < 2 || !/\p{Script=Han}/u.test(beside) || dom.getParent(text, 'a')) return
  const end = dom.getParent(text, (parent) => !!formatter.matchNode(parent, format)) ?? text
  if (dom.isBlock(end)) return
  range.setEndAfter(end)
  ;(end as ChildNode).after(range.extractContents())
  selection.setCursorLocation(text, at)
}

/** Both decorations live in one style; they are taken apart for the change and joined again. */
function toggleDecoration(editor: NoteEditor, name: string) {
  const blocks = selectedBlocks(editor)
  if (editor.selection.isCollapsed()) {
    editor.formatter.toggle(name)
  } else {
    keepSelection(editor, () => blocks.forEach(separateDecorations))
    editor.formatter.toggle(name)
    keepSelection(editor, () => selectedBlocks(editor).forEach(mergeDecorations))
  }
  editor.nodeChanged()
}
