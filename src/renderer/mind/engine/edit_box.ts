/** Plain text in an editable element. A line break at the very end shows only when a second one follows it. */

export function writeBoxText(box: HTMLElement, text: string): void {
  box.replaceChildren(linesOf(text.endsWith('\n') ? `${text}\n` : text))
}

export function readBoxText(box: HTMLElement): string {
  return textOfNode(box).replace(/\n$/, '')
}

/** How many units of the text stand before the caret. */
export function caretOffset(box: HTMLElement): number {
  const selection = getSelection()
  if (!selection?.focusNode || !box.contains(selection.focusNode)) return readBoxText(box).length
  const before = new Range()
  before.setStart(box, 0)
  before.setEnd(selection.focusNode, selection.focusOffset)
  return textOfNode(before.cloneContents()).length
}

/** In a box as `writeBoxText` leaves it. */
export function placeCaret(box: HTMLElement, offset: number): void {
  let rest = offset
  for (const [index, child] of [...box.childNodes].entries()) {
    const { length } = textOfNode(child)
    if (child instanceof Text && rest <= length) return getSelection()?.collapse(child, rest)
    if (rest === 0) return getSelection()?.collapse(box, index)
    rest -= length
  }
  getSelection()?.collapse(box, box.childNodes.length)
}

/** Markup is text here like anything else: nothing of it becomes an element. */
export function insertPlainTextAtSelection(event: ClipboardEvent, text: string): void {
  event.preventDefault()
  const selection = getSelection()
  if (!selection?.rangeCount) return
  selection.deleteFromDocument()
  selection.getRangeAt(0).insertNode(linesOf(text))
  selection.collapseToEnd()
}

function linesOf(text: string): DocumentFragment {
  const fragment = new DocumentFragment()
  for (const [index, line] of text.split('\n').entries()) {
    if (index) fragment.append(document.createElement('br'))
    if (line) fragment.append(line)
  }
  return fragment
}

function textOfNode(node: Node): string {
  if (node instanceof Text) return node.data
  return node.nodeName === 'BR' ? '\n' : [...node.childNodes].map(textOfNode).join('')
}
