import type {
  CaretFallback,
  CaretRestriction,
  CaretRestrictionRule,
  CaretSide,
  FallbackResult,
  NoteEditor,
} from '../types.ts'

type Side = 'before' | 'after'
type StoredRule = CaretRestrictionRule & { priority: number }

/** The core's own drawing of a caret beside a block that cannot hold one. */
interface SelectionOverrides {
  showCaret(direction: number, element: Element, before: boolean, scrollIntoView?: boolean): Range | null
}

/** Declares beside which blocks the caret must not stand, and sends it elsewhere. */
export function setupCaretRestriction(editor: NoteEditor): void {
  const rules = new Map<string, StoredRule>()
  let sorted: readonly StoredRule[] | undefined
  const byPriority = () => (sorted ??= [...rules.values()].toSorted((a, b) => b.priority - a.priority))
  const refusing = (element: Element, side: Side) =>
    byPriority().find((rule) => (rule.position === 'both' || rule.position === side) && matches(rule, element, side))
  const clear = () => {
    rules.clear()
    sorted = undefined
  }

  const registry: CaretRestriction = {
    register(rule, priority = 0) {
      if (!rule.id) throw new Error('CaretRestrictionRule must have an id')
      if (!rule.selector && !rule.attribute && !rule.predicate)
        throw new Error('CaretRestrictionRule must have at least one of: selector, attribute, or predicate')
      rules.set(rule.id, { ...rule, priority })
      sorted = undefined
    },
    unregister(id) {
      rules.delete(id)
      sorted = undefined
    },
    isRestricted: (element, side) => isElement(element) && refusing(element, side) !== undefined,
    getRules: () => [...rules.values()].map(({ priority: _priority, ...rule }) => rule),
    clear,
    destroy: clear,
  }
  editor.caretRestriction = registry
  editor.on('remove', clear)

  const showLater = (place: FallbackResult, direction: number) => {
    setTimeout(() => {
      if (editor.removed || !place.target.isConnected) return
      const overrides = (editor as unknown as { _selectionOverrides: SelectionOverrides })._selectionOverrides
      const range = overrides.showCaret(direction, place.target, place.before, true)
      if (range) editor.selection.setRng(range)
    })
  }
  const sideOf = (place: FallbackResult): Side => (place.before ? 'before' : 'after')

  editor.on('ShowCaret', (event) => {
    const { target, direction, before } = event as unknown as { target: unknown; direction: number; before: boolean }
    if (!isElement(target)) return
    const side: Side = before ? 'before' : 'after'
    const rule = refusing(target, side)
    if (!rule) return
    event.preventDefault()
    const place = resolve(rule.fallback, target, side)
    if (place && !refusing(place.target, sideOf(place))) showLater(place, direction)
  })

  editor.on('ObjectSelected', (event) => {
    const target: unknown = event.target
    if (!isElement(target)) return
    const rule = byPriority().find((one) => !one.allowObjectSelection && matches(one, target, 'both'))
    if (!rule) return
    event.preventDefault()
    const place = resolve(rule.fallback, target, 'before')
    if (!place) return showLater({ target, before: false }, 1)
    const other = refusing(place.target, sideOf(place))
    const second = other ? resolve(other.fallback, place.target, sideOf(place)) : place
    if (second) showLater(second, 1)
  })
}

function isElement(value: unknown): value is Element {
  return (value as Node | undefined)?.nodeType === Node.ELEMENT_NODE
}

/** A rule that fails does not match; its fault never reaches the editor. */
function matches(rule: CaretRestrictionRule, element: Element, side: CaretSide): boolean {
  const { selector, attribute, attributeValue, predicate } = rule
  if (selector && quietly(() => element.matches(selector))) return true
  if (attribute && element.hasAttribute(attribute))
    if (attributeValue === undefined || element.getAttribute(attribute) === attributeValue) return true
  return quietly(() => predicate?.(element, side)) === true
}

function resolve(fallback: CaretFallback | undefined, element: Element, side: Side): FallbackResult | undefined {
  if (typeof fallback === 'function') return quietly(() => fallback(element, side)) ?? undefined
  const { position, before } =
    typeof fallback === 'object' ? fallback : { position: fallback ?? 'none', before: undefined }
  const at = (target: Element | null, standard: boolean) =>
    target ? { target, before: before ?? standard } : undefined
  switch (position) {
    case 'opposite':
      return { target: element, before: side === 'after' }
    case 'before':
      return { target: element, before: true }
    case 'after':
      return { target: element, before: false }
    case 'nextSibling':
      return at(element.nextElementSibling, true)
    case 'prevSibling':
      return at(element.previousElementSibling, false)
    case 'parent':
      return at(element.parentElement?.tagName === 'BODY' ? null : element.parentElement, false)
    default:
      return undefined
  }
}

function quietly<T>(run: () => T): T | undefined {
  try {
    return run()
  } catch (error) {
    console.info('[editor] a caret rule failed and was passed over', error)
    return undefined
  }
}
