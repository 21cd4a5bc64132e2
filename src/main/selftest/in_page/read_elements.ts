import type {
  SelftestElementQuery,
  SelftestElementRecord,
  SelftestInspectedElement,
  SelftestStyle,
} from '../../../base/selftest.ts'
import type { ElementRules } from './element_rules.ts'

interface ListRequest {
  readonly selector: string
  readonly includeHidden: boolean
  readonly limit: number
}

/** Without a selector, what a user could work with or would read as a label. */
export function listElements(rules: ElementRules, { selector, includeHidden, limit }: ListRequest) {
  const { tagOf, attribute, valueOf, isVisible, candidates, describe } = rules
  const TEST_NAMES = ['data-testid', 'data-test', 'data-cy', 'data-name']
  const KEPT = ['id', 'class', 'type', 'name', 'role', 'aria-label', 'title', 'placeholder', 'href', ...TEST_NAMES]
  const USEFUL = [
    'button, a, input, textarea, select, summary, [role], [tabindex], [aria-label], [title], [placeholder]',
    '[contenteditable="true"], [onclick]',
    ...TEST_NAMES.map((name) => `[${name}]`),
  ].join()

  const hasPointer = (element: Element) => getComputedStyle(element).cursor === 'pointer'

  function readableSelector(element: Element): string {
    const byAttribute = (name: string) => `[${name}="${CSS.escape(attribute(element, name))}"]`
    const testName = TEST_NAMES.find((name) => attribute(element, name))
    if (testName) return tagOf(element) + byAttribute(testName)
    if (element.id) return `${tagOf(element)}#${CSS.escape(element.id)}`
    const label = ['aria-label', 'placeholder'].find((name) => attribute(element, name))
    if (label) return tagOf(element) + byAttribute(label)
    const classes = [...element.classList].slice(0, 3)
    return [tagOf(element), ...classes.map((name) => CSS.escape(name))].join('.')
  }

  function toRecord(element: Element, index: number): SelftestElementRecord {
    const described = describe(element)
    const { x, y, width, height } = described.rect
    return {
      ...described,
      index,
      selector: readableSelector(element),
      center: { x: Math.round(x + width / 2), y: Math.round(y + height / 2) },
      id: element.id,
      className: attribute(element, 'class'),
      type: attribute(element, 'type'),
      title: attribute(element, 'title'),
      name: attribute(element, 'name'),
      value: valueOf(element) ?? '',
      disabled: element.matches(':disabled, [aria-disabled="true"]'),
      visible: isVisible(element),
      clickable: element.matches('button, a, summary, [role="button"], [onclick]') || hasPointer(element),
      editable: element.matches('input, textarea, [contenteditable="true"], [role="textbox"]'),
      attributes: Object.fromEntries(KEPT.map((name) => [name, attribute(element, name)]).filter(([, value]) => value)),
    }
  }

  const all = candidates(selector)
  const useful = selector ? all : all.filter((element) => element.matches(USEFUL) || hasPointer(element))
  const listed = includeHidden ? useful : useful.filter(isVisible)
  return {
    pageTitle: document.title,
    pageUrl: location.href,
    count: listed.length,
    elements: listed.slice(0, limit).map(toRecord),
  }
}

interface InspectRequest {
  readonly query: SelftestElementQuery
  readonly styles: readonly SelftestStyle[]
  readonly limit: number
}

export function inspectElements({ matching, describe }: ElementRules, { query, styles, limit }: InspectRequest) {
  const found = matching(query)
  const toRecord = (element: Element): SelftestInspectedElement => {
    const style = getComputedStyle(element)
    const shown = Object.fromEntries(styles.map((name) => [name, style[name]]))
    return { ...describe(element), styles: shown as Record<SelftestStyle, string> }
  }
  return { matchCount: found.length, elements: found.slice(query.index, query.index + limit).map(toRecord) }
}
