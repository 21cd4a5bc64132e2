import { isFieldInUse } from '../../shared/field_focus.ts'
import { generateId } from '../model/ids.ts'
import { filler } from '../model/list_blocks.ts'
import { markWrapperItems } from '../model/list_fragments.ts'
import { hasContent } from '../model/normalise.ts'
import type { NoteEditor } from '../types.ts'

/**
 * Lists and headings hold no pictures. Cuts the one at the caret in two and leaves the caret between them, where a
 * picture may go. False when the caret is in neither.
 */
export function splitTopBlockAtCaret(editor: NoteEditor): boolean {
  const body = editor.getBody()
  const range = editor.selection.getRng()
  let block: Element | undefined
  for (let node: Node | null = range.startContainer; node && node !== body; node = node.parentNode)
    if (/^(?:[OUD]L|H[1-6])$/.test(node.nodeName)) block = node as Element
  if (!block || block.parentNode !== body) return false

  const whole = editor.dom.createRng()
  whole.selectNodeContents(block)
  const before = whole.cloneRange()
  before.setEnd(range.startContainer, range.startOffset)
  const after = whole.cloneRange()
  after.setStart(range.startContainer, range.startOffset)
  const [first, second] = [before, after].map((part) => {
    const half = block.cloneNode(false) as Element
    half.removeAttribute('id')
    half.append(part.cloneContents())
    return half
  })
  if (!first || !second) return false
  // An id names one block of the note, also of those that the list holds.
  const taken = new Set([first, ...first.querySelectorAll('[data-id]')].map((one) => one.getAttribute('data-id')))
  const keepsFirst = hasContent(first)
  for (const element of [second, ...second.querySelectorAll('[data-id]')])
    if (keepsFirst && taken.has(element.getAttribute('data-id'))) renewId(element)

  const isList = /^[OUD]L$/.test(block.tagName)
  if (isList) for (const half of [first, second]) markWrapperItems(half)
  const paragraph = editor.dom.create('p', { 'data-id': generateId() })
  paragraph.append(filler(paragraph.ownerDocument))
  block.replaceWith(...[first, paragraph, second].filter((part) => part === paragraph || hasContent(part)))
  editor.selection.setCursorLocation(paragraph, 0)
  if (isList) editor.execCommand('UpdateListStore', false, undefined, { skip_focus: isFieldInUse() })
  return true
}

function renewId(element: Element) {
  if (element.hasAttribute('data-id')) element.setAttribute('data-id', generateId())
  // The to-do belongs to the first half.
  element.removeAttribute('data-thing-id')
}
