import type { SelftestTextSnapshot } from '../../../base/selftest.ts'
import type { ElementRules } from './element_rules.ts'

interface TextLimits {
  readonly field: number
  readonly page: number
  readonly items: number
}

/** Here an element counts as shown wherever it lies on the page. */
export function readText(
  { tagOf, oneLine, attribute, valueOf }: ElementRules,
  limits: TextLimits,
): SelftestTextSnapshot {
  const field = (text: string | null | undefined): string => oneLine(text ?? '').slice(0, limits.field)

  const shown = (selector: string): Element[] =>
    [...document.querySelectorAll(selector)].filter((element) => {
      const { width, height } = element.getBoundingClientRect()
      if (!(width > 0 && height > 0)) return false
      const { display, visibility } = getComputedStyle(element)
      return display !== 'none' && visibility !== 'hidden'
    })

  const labels = (elements: readonly Element[], labelOf: (element: Element) => string | null): string[] =>
    elements
      .map((element) => field(labelOf(element)))
      .filter(Boolean)
      .slice(0, limits.items)

  const buttonLabel = (element: Element): string =>
    [
      element instanceof HTMLElement ? element.innerText : '',
      element.textContent ?? '',
      attribute(element, 'value'),
      attribute(element, 'aria-label'),
    ].find((text) => text.trim()) ?? ''

  return {
    pageTitle: field(document.title),
    pageUrl: location.href.slice(0, limits.page),
    language: document.documentElement.lang,
    selectionText: field(String(getSelection() ?? '')),
    visibleText: oneLine(document.body?.innerText ?? '').slice(0, limits.page),
    headings: labels(shown('h1, h2, h3, h4, h5, h6, [role="heading"]'), (element) => element.textContent),
    buttons: labels(shown('button, [role="button"], input[type="button"], input[type="submit"]'), buttonLabel),
    inputs: shown('input, textarea, select')
      .slice(0, limits.items)
      .map((element) => ({
        tag: tagOf(element),
        type: attribute(element, 'type'),
        placeholder: field(attribute(element, 'placeholder')),
        value: field(valueOf(element)),
        ariaLabel: field(attribute(element, 'aria-label')),
      })),
  }
}

export function readHtml(_rules: ElementRules): { pageTitle: string; pageUrl: string; html: string } {
  const { doctype, documentElement, title } = document
  const declaration = doctype
    ? `<!DOCTYPE ${doctype.name}${doctype.publicId && ` PUBLIC "${doctype.publicId}"`}${
        doctype.systemId && ` "${doctype.systemId}"`
      }>\n`
    : ''
  return { pageTitle: title, pageUrl: location.href, html: declaration + documentElement.outerHTML }
}
