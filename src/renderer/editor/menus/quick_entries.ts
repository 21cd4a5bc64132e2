import { deleteMarked } from '../behaviour/delete_marked.ts'
import { setBlockFormat } from '../behaviour/headings.ts'
import { caretToStart } from '../behaviour/selection.ts'
import { lineOf } from '../model/lines.ts'
import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import type { MenuEntry } from './floating_menu.ts'

const TEXT_COLORS = {
  Red: '#b03a2e',
  Orange: '#a86400',
  Green: '#2c6a4a',
  Blue: '#284d83',
  Purple: '#6c3483',
  Gray: '#6b6f76',
}
const MARKERS = { Yellow: '#fae7a2', 'Light Green': '#d5ecd9', 'Light Red': '#f6d9d5', 'Light Purple': '#e6daf0' }

/** The entries that a host may name in its quick menu. */
export function quickEntries(editor: NoteEditor, profile: EditorProfile): Readonly<Record<string, MenuEntry>> {
  const run = (command: string, value?: unknown) => () => void editor.execCommand(command, false, value)
  const heading = (level: 'h1' | 'h2' | 'h3' | 'p', text: string): MenuEntry => ({
    text,
    icon: level === 'p' ? 'T' : level.toUpperCase(),
    isActive: () =>
      editor.dom.getParent(editor.selection.getStart(), 'h1,h2,h3,p,li')?.nodeName.toLowerCase() === level,
    onAction: () => setBlockFormat(editor, level),
  })
  const toggle = (text: string, icon: string, command: string): MenuEntry => ({
    text,
    icon,
    isActive: () => editor.queryCommandState(command),
    onAction: run(command),
  })
  const pickImage = (name: 'pickImage' | 'pickImageFromCloud') => () => {
    // The page-text build asks by event, the rich one calls its host.
    if (profile.kind === 'pageText') editor.dispatch(name)
    else hostOf(profile)[name]?.()
  }
  const pictureSources: MenuEntry[] = [
    { text: 'Local Image', icon: 'image', onAction: pickImage('pickImage') },
    { text: 'Cloud Image', icon: 'image', onAction: pickImage('pickImageFromCloud') },
  ]
  const indents: MenuEntry[] = [
    { text: 'Increase indent', icon: 'indent', onAction: run('Indent') },
    { text: 'Decrease indent', icon: 'outdent', onAction: run('Outdent') },
  ]
  const alignments: MenuEntry[] = [
    toggle('Align left', 'left', 'JustifyLeft'),
    toggle('Align center', 'center', 'JustifyCenter'),
    toggle('Align right', 'right', 'JustifyRight'),
    toggle('Align justify', 'justify', 'JustifyFull'),
  ]
  return {
    quickH1: heading('h1', 'Heading 1'),
    quickH2: heading('h2', 'Heading 2'),
    quickH3: heading('h3', 'Heading 3'),
    quickP: heading('p', 'Paragraph'),
    quickBulletlist: toggle('Bullet list', 'bullets', 'InsertUnorderedList'),
    quickNumlist: toggle('Numbered list', 'numbers', 'InsertOrderedList'),
    quickTask: toggle('Task', 'task', 'inserttask'),
    quickAlign:
      profile.kind === 'rich'
        ? { text: 'Align', icon: 'left', entries: () => [alignments, indents] }
        : { text: 'Indent', icon: 'indent', entries: () => [indents] },
    quickColor: { text: 'All color', icon: 'color', entries: () => colorEntries(editor) },
    quickInsertdatetime: { text: 'Insert date/time', icon: 'time', onAction: run('mceInsertTime') },
    quickHorizontal: { text: 'Horizontal line', icon: 'rule', onAction: run('jmqcrossline') },
    quickImage: {
      text: 'Insert image',
      icon: 'image',
      // pictures of the cloud are put into the open text note only
      ...(profile.kind === 'rich' ? { entries: () => [pictureSources] } : { onAction: pickImage('pickImage') }),
    },
    quickRemoveFormat: { text: 'Clear formatting', icon: 'clear', onAction: run('RemoveFormat') },
    quickToggleFormatPainter: { text: 'Format painter', icon: 'painter', onAction: run('mceToggleFormatPainter') },
    quickCut: { text: 'Cut', icon: 'cut', onAction: () => withBlock(editor, 'Cut') },
    quickCopy: { text: 'Copy', icon: 'copy', onAction: () => withBlock(editor, 'Copy') },
    quickDelete: { text: 'Delete', icon: 'remove', onAction: () => removeBlocks(editor) },
  }
}

export function colorEntries(editor: NoteEditor): MenuEntry[][] {
  const change = (act: () => void) => {
    editor.undoManager.transact(act)
    editor.nodeChanged()
  }
  const entries = (format: 'forecolor' | 'hilitecolor', colors: Readonly<Record<string, string>>) =>
    Object.entries(colors).map(([text, value]) => ({
      text,
      icon: `${format === 'forecolor' ? 'ink' : 'face'}:${value}`,
      onAction: () => change(() => editor.formatter.apply(format, { value })),
    }))
  const remove = () => {
    for (const format of ['forecolor', 'hilitecolor']) editor.formatter.remove(format, { value: null }, undefined, true)
  }
  return [
    entries('forecolor', TEXT_COLORS),
    entries('hilitecolor', MARKERS),
    [{ text: 'Remove color', icon: 'clear', onAction: () => change(remove) }],
  ]
}

/** Without a selection the command means the whole block, as the menu stands beside it. */
function withBlock(editor: NoteEditor, command: 'Cut' | 'Copy') {
  const place = editor.selection.getRng().cloneRange()
  const block = place.collapsed ? topBlock(editor) : undefined
  if (block) editor.selection.select(block, lineOf(block) !== undefined)
  // The browser deletes nothing while it carries out a cut that a script asked for.
  const isCopied = editor.getDoc().execCommand('copy')
  editor.selection.setRng(place)
  if (command === 'Cut' && isCopied) removeBlocks(editor)
}

function topBlock(editor: NoteEditor): Element | undefined {
  let node: Node | null = editor.selection.getStart()
  while (node && node.parentNode !== editor.getBody()) node = node.parentNode
  return (node as Element | null) ?? undefined
}

function removeBlocks(editor: NoteEditor) {
  if (!editor.selection.isCollapsed()) return deleteMarked(editor)
  const block = topBlock(editor)
  if (!block) return
  editor.undoManager.transact(() => {
    const next = block.nextElementSibling ?? block.previousElementSibling
    block.remove()
    if (next) caretToStart(editor, next)
    else editor.setContent('<p><br></p>')
    editor.execCommand('UpdateListStore')
  })
  editor.dispatch('input', new InputEvent('input', { inputType: 'deleteContent' }))
}
