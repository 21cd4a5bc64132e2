import type { SelftestElementQuery } from '../../../base/selftest.ts'
import type { ElementRules } from './element_rules.ts'

/** The smallest match that a user could click comes first, so that a button wins over the card around it. */
export function findClickPoint({ matching, describe }: ElementRules, query: SelftestElementQuery) {
  const LAST = 1e8
  const isInteractive = (element: Element): boolean =>
    element.matches('button, a, input, textarea, select, option, [role], [tabindex]') ||
    (element instanceof HTMLElement && element.onclick !== null) ||
    /btn|button|click|item|card|entry|menu|option|cell/.test(element.getAttribute('class') ?? '')

  const scoreOf = (element: Element): number => {
    const { width, height } = element.getBoundingClientRect()
    return width * height + (isInteractive(element) ? 0 : LAST)
  }

  const ranked = matching(query)
    .map((element) => ({ element, score: scoreOf(element) }))
    .sort((a, b) => a.score - b.score)
  const element = ranked[query.index]?.element
  if (!element) return null
  const { left, top, width, height } = element.getBoundingClientRect()
  return { x: Math.round(left + width / 2), y: Math.round(top + height / 2), element: describe(element) }
}

/** Empties the element as if the user had deleted all of it: its page hears of one input. */
export function clearElement({ matching, describe, valueOf }: ElementRules, query: SelftestElementQuery) {
  const element = matching(query)[query.index]
  if (!element) return null
  const { left, top, width, height } = element.getBoundingClientRect()
  if (element instanceof HTMLElement) element.focus({ preventScroll: true })
  if (valueOf(element) === undefined) deleteContent(element)
  else (element as HTMLInputElement).value = ''
  element.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'deleteContentBackward', data: null }))
  return { x: Math.round(left + width / 2), y: Math.round(top + height / 2), element: describe(element) }

  function deleteContent(editable: Element): void {
    // the editing command tells of its own input, and one is enough
    const silence = (event: Event) => event.stopImmediatePropagation()
    addEventListener('input', silence, true)
    getSelection()?.selectAllChildren(editable)
    document.execCommand('delete')
    removeEventListener('input', silence, true)
    editable.textContent = ''
  }
}
