import type { NoteEditor } from '../types.ts'
import { CARET, type UndoLevel } from './undo_levels.ts'

/**
 * Marks that wait at the caret, and the words typed with them, stand in elements that no undo level has, so the path of
 * the bookmark leaves them out. A caret between two texts, as after a paste, belongs to the text before it, since they
 * are one there. Nothing may move here, since an input method may be composing.
 */
export function bookmarkInLevel(editor: NoteEditor): UndoLevel['bookmark'] {
  const { dom, selection } = editor
  const { collapsed, startContainer, startOffset } = selection.getRng()
  const [text, offset] = placeInText(startContainer, startOffset)
  const block = dom.getParent(text, ({ parentNode }) => parentNode === editor.getBody()) as Element | null
  const isUsual = text === startContainer && !block?.querySelector(`[data-mce-type="${CARET}"]`)
  if (!collapsed || !isText(text) || isUsual) return selection.getBookmark(2, true)
  const waiting = dom.getParents(text, isWaiting)
  const empty = waiting.findLast((element) => !lettersIn(element)) ?? (lettersIn(text) ? undefined : text)
  let node: Node | null = empty ?? text
  const before = nodesBefore(node)
  const end = before.findIndex((one) => !isText(one))
  const letters = (end < 0 ? before : before.slice(0, end)).reduce((sum, one) => sum + lettersIn(one), 0)
  const own = withoutMarks(text.nodeValue?.slice(0, offset)).length
  const start = empty && !letters ? [indexAfter(before, false)] : [letters + own, indexAfter(before, true)]
  while ((node = parentOf(node)) && node !== editor.getBody()) start.push(indexAfter(nodesBefore(node), isText(node)))
  return { start }
}

function placeInText(container: Node, offset: number): [Node, number] {
  const { [offset - 1]: left, [offset]: right } = container.childNodes
  if (left && isText(left)) return [left, left.nodeValue?.length ?? 0]
  return right && isText(right) ? [right, 0] : [container, offset]
}

const isText = (node: Node): boolean => node.nodeType === Node.TEXT_NODE
const isWaiting = (node: Node): boolean => (node as Element).getAttribute?.('data-mce-type') === CARET
const withoutMarks = (text: string | null | undefined): string => (text ?? '').replaceAll('\uFEFF', '')
export const lettersIn = (node: Node): number => withoutMarks(node.textContent).length

function parentOf({ parentNode }: Node): Node | null {
  return parentNode && isWaiting(parentNode) ? parentOf(parentNode) : parentNode
}

/** What stands before the node in its parent, the nearest first. */
function nodesBefore(node: Node): Node[] {
  const { parentNode: parent } = node
  if (!parent) return []
  const siblings = [...parent.childNodes]
  const before = siblings
    .slice(0, siblings.indexOf(node as ChildNode))
    .toReversed()
    .flatMap(inLevel)
  return isWaiting(parent) ? [...before, ...nodesBefore(parent)] : before
}

function inLevel(node: Node): Node[] {
  if ((isText(node) || isWaiting(node)) && !lettersIn(node)) return []
  return isWaiting(node) ? [...node.childNodes].toReversed().flatMap(inLevel) : [node]
}

/** Neighbouring texts are one there. */
function indexAfter(before: readonly Node[], isInText: boolean): number {
  const kinds = [isInText, ...before.map(isText)]
  return before.filter((_node, at) => !(kinds[at] && kinds[at + 1])).length
}
