/** Clicks, keys and text that a driver sends to a window. */
import { CLEAR_ELEMENT, FIND_CLICK_POINT } from '#selftest_in_page'
import type { SelftestElementQuery, SelftestMatchedElement } from '../../base/selftest.ts'
import type { ShellWindow } from '../shell/window.ts'
import { matchedElementOf, runInPage } from './page_scripts.ts'
import { DEFAULT_INPUT_COORDINATE, normalizeFiniteNumber, type Params } from './values.ts'

export interface Point {
  readonly x: number
  readonly y: number
}

/** Brings the window to the front, unless the driver wants it left alone. */
export function prepareTargetForInput(window: ShellWindow, focus: unknown): void {
  if (focus === false) return
  if (window.isMinimized()) window.restore()
  if (window.visible) window.focus()
  else window.show()
}

export const pointOf = ({ x, y }: Params): Point => ({
  x: normalizeFiniteNumber(x, DEFAULT_INPUT_COORDINATE),
  y: normalizeFiniteNumber(y, DEFAULT_INPUT_COORDINATE),
})

export const isNumber = (value: unknown): boolean => Number.isFinite(Number(value))

/** Of the best match, where a click on it lands. */
export const resolveElementClickPoint = (window: ShellWindow, query: SelftestElementQuery) =>
  findElement(window, FIND_CLICK_POINT, query, 'click-element')

export const clearMatchingElement = (window: ShellWindow, query: SelftestElementQuery) =>
  findElement(window, CLEAR_ELEMENT, query, 'clear-element')

async function findElement(
  window: ShellWindow,
  script: string,
  query: SelftestElementQuery,
  action: string,
): Promise<Point & { readonly element: SelftestMatchedElement }> {
  const found = await runInPage(window, script, query)
  if (!found) throw new Error(`selftest ${action} target not found: ${JSON.stringify(query)}`)
  return { ...pointOf(found), element: matchedElementOf(found.element) }
}
