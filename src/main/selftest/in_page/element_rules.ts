import type { SelftestBox, SelftestElementQuery, SelftestMatchedElement } from '../../../base/selftest.ts'

export type ElementRules = ReturnType<typeof elementRules>

/** What counts as visible, as an element's text, and as a match: the same for reading and for acting. */
export function elementRules() {
  const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim()
  const tagOf = (element: Element): string => element.localName.toLowerCase()
  const attribute = (element: Element, name: string): string => element.getAttribute(name) ?? ''

  function valueOf(element: Element): string | undefined {
    return 'value' in element && typeof element.value === 'string' ? element.value : undefined
  }

  function textsOf(element: Element): string[] {
    const texts = [
      element instanceof HTMLElement ? element.innerText : '',
      element.textContent ?? '',
      valueOf(element) ?? '',
      ...['aria-label', 'title', 'placeholder'].map((name) => attribute(element, name)),
    ]
    return texts.map(oneLine).filter(Boolean)
  }

  const textOfElement = (element: Element): string => textsOf(element).join(' ')

  function isVisible(element: Element): boolean {
    const { width, height, top, bottom, left, right } = element.getBoundingClientRect()
    const isInView = bottom >= 0 && right >= 0 && top <= innerHeight && left <= innerWidth
    if (!(width > 0 && height > 0 && isInView)) return false
    const { display, visibility, opacity } = getComputedStyle(element)
    return display !== 'none' && visibility !== 'hidden' && Number(opacity) !== 0
  }

  function boxOf(element: Element): SelftestBox {
    const { left, top, width, height } = element.getBoundingClientRect()
    return { x: Math.round(left), y: Math.round(top), width: Math.round(width), height: Math.round(height) }
  }

  function simpleSelector(element: Element): string {
    const id = element.id ? `#${element.id}` : ''
    return [tagOf(element) + id, ...[...element.classList].slice(0, 3)].join('.')
  }

  function candidates(selector: string): Element[] {
    if (!selector) return [...(document.body?.querySelectorAll('*') ?? [])]
    try {
      const isContent = (element: Element) => element !== document.body && element !== document.documentElement
      return [...document.querySelectorAll(selector)].filter(isContent)
    } catch {
      throw new Error(`invalid selector: ${selector}`)
    }
  }

  function matches(element: Element, { text, role, placeholder, exact }: SelftestElementQuery): boolean {
    const isMeant = (actual: string, expected: string) => {
      const [one, other] = [oneLine(actual).toLowerCase(), oneLine(expected).toLowerCase()]
      return exact ? one === other : one.includes(other)
    }
    if (role && oneLine(attribute(element, 'role')).toLowerCase() !== oneLine(role).toLowerCase()) return false
    if (placeholder && !isMeant(attribute(element, 'placeholder'), placeholder)) return false
    // the joined text names most elements twice, so a whole text may also be one of its parts
    return (
      !text || isMeant(textOfElement(element), text) || (exact && textsOf(element).some((part) => isMeant(part, text)))
    )
  }

  /** In document order. */
  const matching = (query: SelftestElementQuery): Element[] =>
    candidates(query.selector).filter((element) => isVisible(element) && matches(element, query))

  function describe(element: Element): SelftestMatchedElement {
    return {
      tag: tagOf(element),
      text: textOfElement(element),
      role: attribute(element, 'role'),
      ariaLabel: attribute(element, 'aria-label'),
      placeholder: attribute(element, 'placeholder'),
      selector: simpleSelector(element),
      rect: boxOf(element),
    }
  }

  return { tagOf, oneLine, attribute, valueOf, textOfElement, isVisible, boxOf, candidates, matching, describe }
}
