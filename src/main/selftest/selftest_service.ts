/*
 * Carries out the bridge's operations on the shell's windows. An operation on a window first
 * resolves its target through the registry, then brings the loosely typed parameters into range,
 * and then either runs a script in the page or sends input to the window. Replies carry a time and
 * a summary of the window, read from the registry at that moment. Most inputs pass through one
 * helper that takes the summary before the input, because the input may close the window. The
 * service keeps no state of its own between requests.
 */
import { setTimeout as delay } from 'node:timers/promises'
import { INSPECT_ELEMENTS, LIST_ELEMENTS, READ_HTML, READ_TEXT } from '#selftest_in_page'
import {
  type SelftestMethod,
  type SelftestMethods,
  type SelftestPathInfo,
  type SelftestTextSnapshot,
  type SelftestWindowSummary,
  SELFTEST_STYLES,
} from '../../base/selftest.ts'
import { logger } from '../../base/node/logger.ts'
import { listOf } from '../../base/read_values.ts'
import { fieldsOf } from '../../base/is_record.ts'
import { PageClosedError } from '../shell/cdp.ts'
import type { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'
import { captureSelftestContextMenu, clickSelftestContextMenuItem } from './context_menus.ts'
import {
  clearMatchingElement,
  isNumber,
  pointOf,
  prepareTargetForInput,
  resolveElementClickPoint,
} from './input_actions.ts'
import {
  elementRecordOf,
  inspectedElementOf,
  normalizeElementQuery,
  pageOf,
  runInPage,
  textSnapshotOf,
} from './page_scripts.ts'
import { serializeScreenshot } from './screenshots.ts'
import {
  DEFAULT_INPUT_COORDINATE,
  DEFAULT_OPEN_WINDOW_WAIT_MS,
  DEFAULT_RESIZE_WINDOW_WAIT_MS,
  DEFAULT_SCROLL_DELTA_Y,
  MAX_CAPTURE_ELEMENT_COUNT,
  MAX_FIELD_VALUE_LENGTH,
  MAX_ITEM_COUNT,
  MAX_VISIBLE_TEXT_LENGTH,
  normalizeFiniteNumber,
  normalizeInputText,
  normalizeKeyCode,
  normalizeKeyModifiers,
  normalizeMouseButton,
  normalizePositiveInteger,
  normalizeWait,
  type Params,
  truncate,
} from './values.ts'
import type { SelftestWindowRegistry } from './window_registry.ts'

/**
 * Sent to the page as its limit and applied again to the answer, so a page that returns more
 * cannot enlarge the reply.
 */
const INSPECTED_ELEMENTS = 8

type Answer<M extends SelftestMethod> = Promise<SelftestMethods[M]['result']>

/** What the automation bridge can do. Parameters come from outside the program, so each operation checks its own. */
export class MainSelftestService {
  private readonly shell: Shell
  private readonly registry: SelftestWindowRegistry
  private readonly paths: SelftestPathInfo

  constructor(shell: Shell, registry: SelftestWindowRegistry, paths: SelftestPathInfo) {
    this.shell = shell
    this.registry = registry
    this.paths = paths
  }

  listWindows(): SelftestWindowSummary[] {
    return this.registry.list()
  }

  getPaths(): SelftestPathInfo {
    return this.paths
  }

  /**
   * Menus do not belong to a registered target, so these two functions are taken over as they are,
   * without the registry.
   */
  captureContextMenu = captureSelftestContextMenu
  clickContextMenuItem = clickSelftestContextMenuItem

  /**
   * Throws when an explicit number is unknown or no window is left. An unknown name alone does not
   * throw as long as some window lives, since the registry then falls back to the one in use.
   */
  resolveTarget(params: Params): ShellWindow {
    const found = this.registry.find(params)
    if (!found) throw new Error('selftest target window not found')
    return found.window
  }

  /**
   * Reads the window's present state through the list of live windows, and so throws once the
   * window is destroyed. Callers that may lose their window have to call it beforehand.
   */
  toSummary(windowId: number): SelftestWindowSummary {
    const summary = this.listWindows().find(({ id }) => id === windowId)
    if (!summary) throw new Error(`selftest target window ${windowId} not found`)
    return summary
  }

  // --- reading

  async captureWindowText(params: Params): Answer<'captureText'> {
    const window = this.resolveTarget(params)
    const snapshot = await this.extractTextSnapshot(window)
    return { ...this.replyOf(window), ...snapshot }
  }

  async captureWindowHtml(params: Params): Answer<'captureHtml'> {
    const window = this.resolveTarget(params)
    const page = await runInPage(window, READ_HTML)
    // A page that returns no html gives an empty text with length 0, not an error.
    const html = normalizeInputText(page?.html)
    return { ...this.replyOf(window), ...pageOf(page), htmlLength: html.length, html }
  }

  async captureWindowElements(params: Params): Answer<'captureElements'> {
    const window = this.resolveTarget(params)
    // White space is collapsed and the text cut to 500 characters; a missing selector becomes an
    // empty text.
    const selector = truncate(params.selector, 500)
    const includeHidden = params.includeHidden === true
    // Stays between 1 and the maximum: 0 or a missing limit gives 1000, 5000 is cut to 1000, and
    // 2.5 is rounded to 3.
    const limit = Math.min(normalizePositiveInteger(params.limit, MAX_CAPTURE_ELEMENT_COUNT), MAX_CAPTURE_ELEMENT_COUNT)
    const page = await runInPage(window, LIST_ELEMENTS, { selector, includeHidden, limit })
    const count = normalizeFiniteNumber(page?.count, 0)
    const elements = listOf(page?.elements).slice(0, limit).map(elementRecordOf)
    // The page counts all it found, even beyond the limit: a count of 6 with 2 elements returned
    // is truncated.
    const truncated = count > elements.length
    return { ...this.replyOf(window), ...pageOf(page), selector, includeHidden, count, truncated, elements }
  }

  async inspectWindowElement(params: Params): Answer<'inspectElement'> {
    const window = this.resolveTarget(params)
    const query = normalizeElementQuery(params)
    const page = await runInPage(window, INSPECT_ELEMENTS, {
      query,
      styles: SELFTEST_STYLES,
      limit: INSPECTED_ELEMENTS,
    })
    const elements = listOf(page?.elements).slice(0, INSPECTED_ELEMENTS).map(inspectedElementOf)
    return { ...this.replyOf(window), query, matchCount: normalizeFiniteNumber(page?.matchCount, 0), elements }
  }

  async captureWindowScreenshot(params: Params): Answer<'captureScreenshot'> {
    const window = this.resolveTarget(params)
    try {
      // The arguments are evaluated in order, so the summary describes the window just before the
      // picture is taken. A window that is already gone fails here, before any capture.
      return await serializeScreenshot(
        this.toSummary(window.id),
        await window.capture(),
        this.paths.screenshotDir,
        params,
      )
    } catch (error) {
      logger.error('[selftest] captureWindowScreenshot failed', error)
      throw error
    }
  }

  async captureWindowSnapshot(params: Params): Answer<'captureSnapshot'> {
    const window = this.resolveTarget(params)
    // From here on the window is addressed by its number. Text and picture then belong to the same
    // window even if the focus moves between them, and if it closes, the request fails instead of
    // turning to another one.
    const target = { windowId: window.id }
    const text = await this.captureWindowText(target)
    // The parameter has another name here than in a plain screenshot. A file name is not passed
    // on, so a kept picture gets a built one.
    const { persistScreenshot: persist, includeDataUrl } = params
    const screenshot =
      params.includeScreenshot === true && (await this.captureWindowScreenshot({ ...target, persist, includeDataUrl }))
    return { ...this.replyOf(window), text, ...(screenshot && { screenshot }) }
  }

  // --- acting

  async performWindowClick(params: Params): Answer<'click'> {
    const window = this.resolveTarget(params)
    const point = pointOf(params)
    const click = clickOf(params)
    const reply = await this.act(window, params, () =>
      window.input.click(point.x, point.y, click.button, click.clickCount),
    )
    return { ...reply, action: 'click', ...point, ...click }
  }

  async performWindowClickElement(params: Params): Answer<'clickElement'> {
    const window = this.resolveTarget(params)
    const click = clickOf(params)
    // The element is located and described before the click, as the click may change or close the
    // page.
    const { x, y, element } = await resolveElementClickPoint(window, normalizeElementQuery(params))
    const reply = await this.act(window, params, () => window.input.click(x, y, click.button, click.clickCount))
    return { ...reply, action: 'click-element', x, y, ...click, element }
  }

  async performWindowClearElement(params: Params): Answer<'clearElement'> {
    const window = this.resolveTarget(params)
    const query = normalizeElementQuery(params)
    // Clearing does not go through act: the summary is read afterwards, so a window that closes
    // meanwhile makes this request fail.
    prepareTargetForInput(window, params.focus)
    const { x, y, element } = await clearMatchingElement(window, query)
    return { ...this.replyOf(window), action: 'clear-element', x, y, element }
  }

  async performWindowTypeText(params: Params): Answer<'typeText'> {
    const window = this.resolveTarget(params)
    const text = normalizeInputText(params.text)
    // Only empty or missing text is refused. Spaces count as text, and a number such as 0 is typed
    // as '0'.
    if (!text) throw new Error('selftest type-text requires non-empty text')
    const point = pointOf(params)
    const reply = await this.act(window, params, async () => {
      // Clicks first only when both coordinates were given; otherwise the text goes to whatever
      // already has the focus.
      if (isNumber(params.x) && isNumber(params.y)) await window.input.click(point.x, point.y)
      await window.input.insertText(text)
    })
    return { ...reply, action: 'type-text', ...point, textLength: text.length }
  }

  async performWindowPressKey(params: Params): Answer<'pressKey'> {
    const window = this.resolveTarget(params)
    const key = normalizeKeyCode(params.key)
    const modifiers = normalizeKeyModifiers(params.modifiers)
    const reply = await this.act(window, params, () => window.input.press(key, modifiers))
    // A key press has no position of its own, so the reply's x and y are filled with the default
    // coordinate.
    const [x, y] = [DEFAULT_INPUT_COORDINATE, DEFAULT_INPUT_COORDINATE]
    return { ...reply, action: 'press-key', x, y, key, modifiers }
  }

  async performWindowScroll(params: Params): Answer<'scroll'> {
    const window = this.resolveTarget(params)
    const point = pointOf(params)
    const deltaX = normalizeFiniteNumber(params.deltaX, 0)
    // Only a value that is no finite number gets the default of 600. An explicit 0 is kept, which
    // allows a purely sideways scroll.
    const deltaY = normalizeFiniteNumber(params.deltaY, DEFAULT_SCROLL_DELTA_Y)
    const reply = await this.act(window, params, () => window.input.scroll(point.x, point.y, deltaX, deltaY))
    return { ...reply, action: 'scroll', ...point, deltaX, deltaY }
  }

  /** As if the main window's page had asked for the window. */
  async openSelftestWindow(params: Params): Answer<'openWindow'> {
    const name = typeof params.name === 'string' ? params.name.trim() : ''
    if (!name) throw new Error('selftest open-window requires --name <payloadName>')
    // The name comes last so that it wins over a name inside the payload: ' cloud ' with { type: 1
    // } gives { type: 1, name: 'cloud' }.
    const payload = { ...fieldsOf(params.payload), name }
    // Prefers the window named main, but the registry falls back to another live window if none
    // has that name.
    const sender = this.registry.find({ windowName: 'main' })?.window
    if (!sender) throw new Error('selftest open-window requires an existing registered window as ipc sender')
    const { channels } = this.shell
    // The mirror has a channel of its own and gets no payload; other names share new_window. The
    // result of emit tells whether a handler was registered.
    const isHeard =
      name === 'mirror' ? channels.emit('mirror', { sender }) : channels.emit('new_window', { sender }, payload)
    if (!isHeard) throw new Error(`selftest open-window ipc handler is not registered: ${name}`)
    // Gives the new window time to open and register before the list is read. The wait is fixed,
    // so a slower window may be missing from the reply.
    await delay(normalizeWait(params.waitMs, DEFAULT_OPEN_WINDOW_WAIT_MS))
    return { timestamp: Date.now(), name, payload, windows: this.listWindows() }
  }

  async resizeSelftestWindow(params: Params): Answer<'resizeWindow'> {
    const window = this.resolveTarget(params)
    const before = this.toSummary(window.id)
    const width = normalizePositiveInteger(params.width, 0)
    const height = normalizePositiveInteger(params.height, 0)
    // The fallback 0 marks an unusable size. A width of 0.4 rounds to 0 and is refused as well.
    if (!width || !height) throw new Error('selftest resize-window requires positive --width and --height')
    // x and y are added only when given, so that resizing alone asks for no new position.
    const requested = {
      width,
      height,
      ...(isNumber(params.x) && { x: Math.round(Number(params.x)) }),
      ...(isNumber(params.y) && { y: Math.round(Number(params.y)) }),
    }
    await window.setBounds(requested)
    await delay(normalizeWait(params.waitMs, DEFAULT_RESIZE_WINDOW_WAIT_MS))
    return { timestamp: Date.now(), before, after: this.toSummary(window.id), requested }
  }

  private async extractTextSnapshot(window: ShellWindow): Promise<SelftestTextSnapshot> {
    const limits = { field: MAX_FIELD_VALUE_LENGTH, page: MAX_VISIBLE_TEXT_LENGTH, items: MAX_ITEM_COUNT }
    try {
      return textSnapshotOf(await runInPage(window, READ_TEXT, limits))
    } catch (error) {
      logger.error('[selftest] captureWindowText failed', error)
      throw error
    }
  }

  /** An input may close its window, before the page has answered. It has done its work then. */
  private async act(window: ShellWindow, { focus }: Params, input: () => Promise<void>) {
    prepareTargetForInput(window, focus)
    // Taken after the window was prepared, so it shows the state the input met, and before the
    // input, since a closed window can no longer be summarized.
    const reply = this.replyOf(window)
    await input().catch((error: unknown) => {
      // Only the closing of the page counts as success; other failures reach the driver.
      if (!(error instanceof PageClosedError)) throw error
    })
    return reply
  }

  private replyOf({ id }: ShellWindow): { timestamp: number; target: SelftestWindowSummary } {
    return { timestamp: Date.now(), target: this.toSummary(id) }
  }
}

const clickOf = ({ button, clickCount }: Params) => ({
  button: normalizeMouseButton(button),
  clickCount: normalizePositiveInteger(clickCount, 1),
})
