/**
 * The composer's text as one line of characters. A token counts as its name, and every offset counts these characters.
 */
import { buildSkillTokenText, type InlineToken } from './skill_tokens.ts'

export const TOKEN = '[data-mentra-skill-token]'
const PLACEHOLDER = 'br[data-mentra-empty-caret]'

export const isToken = (node: Node | null | undefined): node is HTMLElement =>
  node instanceof HTMLElement && node.matches(TOKEN)

export const tokenAround = (node: Node): Element | null | undefined =>
  (node instanceof Element ? node : node.parentElement)?.closest(TOKEN)

export const plainLength = (node: Node): number => plainValue(node).length

export function plainValue(node: Node): string {
  if (node instanceof Text) return node.data
  if (isToken(node)) return (node.dataset.skillName || node.textContent).trim()
  if (node instanceof HTMLBRElement) return node.matches(PLACEHOLDER) ? '' : '\n'
  return [...node.childNodes].map(plainValue).join('')
}

/** The text that is sent, apart from the commands, which stand before it. */
export function submitBodyText(node: Node): string {
  if (!isToken(node)) return node.hasChildNodes() ? [...node.childNodes].map(submitBodyText).join('') : plainValue(node)
  const { kind, name, displayName } = readToken(node)
  return kind === 'command' ? '' : buildSkillTokenText(name, displayName)
}

export const tokensIn = (editor: Element): InlineToken[] =>
  [...editor.querySelectorAll<HTMLElement>(TOKEN)].map(readToken)

function readToken({ dataset }: HTMLElement): InlineToken {
  const { skillName: name = '', skillDisplayName: displayName = name, skillTokenKind } = dataset
  return { kind: skillTokenKind === 'command' ? 'command' : 'skill', name: name.replace(/^\/+/, ''), displayName }
}

export function offsetOf(editor: Element, node: Node, offset: number): number {
  const token = tokenAround(node)
  const before = new Range()
  before.selectNodeContents(editor)
  if (token) before.setEndBefore(token)
  else before.setEnd(node, offset)
  return plainLength(before.cloneContents()) + (token && offset > 0 ? plainLength(token) : 0)
}

/** Beside a token, never inside it. */
export function positionOf(editor: Element, offset: number): readonly [Node, number] {
  let start = 0
  for (const [place, child] of [...editor.childNodes].entries()) {
    const end = start + plainLength(child)
    if (child instanceof Text && offset <= end) return [child, offset - start]
    if (!(child instanceof Text) && offset <= end) return [editor, offset === start ? place : place + 1]
    start = end
  }
  return [editor, editor.childNodes.length]
}

export function rangeBetween(editor: Element, start: number, end: number): Range {
  const range = new Range()
  range.setStart(...positionOf(editor, start))
  range.setEnd(...positionOf(editor, end))
  return range
}

/** An empty editor keeps one line break, so that the caret has a place. */
export function keepCaretPlace(editor: Element): void {
  const places = [...editor.querySelectorAll(PLACEHOLDER)]
  const isEmpty = [...editor.childNodes].every((child) => !plainLength(child) || child instanceof HTMLBRElement)
  if (isEmpty && places.length === 1 && editor.childNodes.length === 1) return
  for (const place of places) place.remove()
  if (!isEmpty) return
  const place = document.createElement('br')
  place.dataset.mentraEmptyCaret = 'true'
  editor.replaceChildren(place)
}

/** The token that a Backspace or Delete at the caret takes away. */
export function tokenBesideCaret(selection: Selection, isForwards: boolean): HTMLElement | undefined {
  const { anchorNode: node, anchorOffset: offset } = selection
  if (!selection.isCollapsed || !node) return undefined
  const isInText = node instanceof Text && offset !== (isForwards ? node.length : 0)
  if (isInText) return undefined
  const neighbour =
    node instanceof Text
      ? isForwards
        ? node.nextSibling
        : node.previousSibling
      : node.childNodes[isForwards ? offset : offset - 1]
  return isToken(neighbour) ? neighbour : undefined
}
