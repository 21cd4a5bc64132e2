/**
 * Drives a running copy of the program through its automation bridge, for tests, demonstrations and developers.
 *     const main = await (await connect()).window('main') // the copy of `npm start`, or connect(its application-data folder)
 *     await main.click('text=新建'); await main.type('.title', '购物清单'); await main.wait('text=已保存')
 *     await main.capture('/tmp/main.png') // the same from a shell: npx node dev/drive/cli.ts capture main /tmp/main.png
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { errorMessage } from '../../src/base/error_message.ts'
import { NamedPipeClientChannel } from '../../src/base/node/message_channels/client_channel.ts'
import type {
  SelftestBridgeDescriptor,
  SelftestElementQuery,
  SelftestInspectedElement,
  SelftestMatchedElement,
  SelftestMethod,
  SelftestMethods,
  SelftestWindowSummary,
} from '../../src/base/selftest.ts'
import { START_MS, WAIT_MS } from '../time_limits.ts'

const POLL_MS = 50
const startedCopy = resolve(import.meta.dirname, '../../.run/development/app')

/**
 * An element: a CSS selector, or "text=…", "role=…" or "placeholder=…". Text is found anywhere in an element, and
 * "text==…" means the whole of it. The record form takes several criteria and an index.
 */
export type Query = string | Partial<SelftestElementQuery>

/** Waits until the copy has opened its bridge. `appData` is the folder that its `APPDATA` names. */
export async function connect(appData = startedCopy, waitMs = START_MS): Promise<Driver> {
  const file = join(appData, 'strivo', 'selftest', 'bridge.json')
  return until(waitMs, `no program with an automation bridge runs on ${appData}`, async () => {
    const text = await readFile(file, 'utf8').catch(() => '')
    if (!text) return undefined
    const { path } = JSON.parse(text) as SelftestBridgeDescriptor
    return Driver.open(path).catch(() => undefined) // left over, or just about to listen
  })
}

export class Driver {
  private readonly channel: NamedPipeClientChannel
  private readonly waiting = new Map<string, PromiseWithResolvers<unknown>>()
  private lastId = 0
  /** How many menus had popped up when the last one was chosen from: that one may still be the latest. */
  menusUsed = 0

  static async open(path: string): Promise<Driver> {
    const driver = new Driver(path)
    await driver.ask('ping')
    return driver
  }

  private constructor(path: string) {
    this.channel = new NamedPipeClientChannel(path)
    this.channel.on('data', (text) => this.receive(text))
    for (const end of ['end', 'error'] as const) this.channel.on(end, () => this.fail())
    this.channel.start()
  }

  /** Any method of the bridge. */
  async ask<M extends SelftestMethod>(
    method: M,
    params?: SelftestMethods[M]['params'],
  ): Promise<SelftestMethods[M]['result']> {
    const id = `drive-${++this.lastId}`
    const answer = Promise.withResolvers<unknown>()
    this.waiting.set(id, answer)
    const text = JSON.stringify({ id, method, params })
    if (this.channel.client?.connecting) this.channel.client.once('connect', () => this.channel.send(text))
    else this.channel.send(text)
    return answer.promise as Promise<SelftestMethods[M]['result']>
  }

  windows(): Promise<SelftestWindowSummary[]> {
    return this.ask('listWindows')
  }

  /** The window of this kind ("main", "login", "personal-center"), as soon as it shows. */
  async window(name: string, waitMs = START_MS): Promise<DrivenWindow> {
    const summary = await until(waitMs, `no window ${name} shows`, async () =>
      (await this.windows()).find((one) => one.name === name && one.visible),
    )
    return new DrivenWindow(this, summary.id)
  }

  close(): void {
    this.channel.stop()
  }

  private receive(text: string): void {
    const reply = JSON.parse(text) as { id: string; result?: unknown; error?: { message: string } }
    const answer = this.waiting.get(reply.id)
    this.waiting.delete(reply.id)
    if (reply.error) answer?.reject(new Error(reply.error.message))
    else answer?.resolve(reply.result)
  }

  private fail(): void {
    for (const answer of this.waiting.values()) answer.reject(new Error('the program has closed its bridge'))
    this.waiting.clear()
    this.channel.stop()
  }
}

/** One window; it comes to the front when it is used. */
export class DrivenWindow {
  readonly windowId: number
  private readonly driver: Driver

  constructor(driver: Driver, windowId: number) {
    this.driver = driver
    this.windowId = windowId
  }

  /** Waits until the element stands still, then clicks it; the smallest of several that a user could click. */
  async click(query: Query, waitMs = WAIT_MS, clickCount = 1): Promise<SelftestMatchedElement> {
    let place = ''
    return until(waitMs, `nothing to click matches ${JSON.stringify(query)}`, async () => {
      const before = place
      place = JSON.stringify((await this.find(query)).map(({ rect }) => rect))
      if (place === '[]' || place !== before) return undefined
      return this.clickNow(query, clickCount)
    })
  }

  /** Undefined when the element has gone since it was found, as in a list that is drawn anew. */
  private async clickNow(query: Query, clickCount: number): Promise<SelftestMatchedElement | undefined> {
    try {
      return (await this.driver.ask('clickElement', { ...this.about(query), clickCount })).element
    } catch (error) {
      if (errorMessage(error).startsWith('selftest click-element target not found')) return undefined
      throw error
    }
  }

  async doubleClick(query: Query): Promise<void> {
    await this.click(query, WAIT_MS, 2)
  }

  /** Clicks a point of the page; `right` opens its menu. */
  async clickAt(x: number, y: number, button: 'left' | 'right' = 'left'): Promise<void> {
    await this.driver.ask('click', { windowId: this.windowId, x, y, button })
  }

  /** Replaces what the field holds: clicks into it, selects all, deletes, writes. */
  async type(query: Query, text: string): Promise<void> {
    await this.click(query)
    await this.press('a', 'control')
    await this.press('Backspace')
    if (text) await this.insert(text)
  }

  /** Writes where the cursor stands, in one piece as an input method does. */
  async insert(text: string): Promise<void> {
    await this.driver.ask('typeText', { windowId: this.windowId, text })
  }

  /** "Enter", "Escape", "a", "F5"; modifiers as in "control,shift". */
  async press(key: string, modifiers = ''): Promise<void> {
    await this.driver.ask('pressKey', { windowId: this.windowId, key, modifiers })
  }

  /** What the page shows, up to 8000 characters in one line. */
  async text(): Promise<string> {
    return (await this.driver.ask('captureText', { windowId: this.windowId })).visibleText
  }

  /** The elements that match now, up to eight. */
  async find(query: Query): Promise<SelftestInspectedElement[]> {
    return (await this.driver.ask('inspectElement', this.about(query))).elements
  }

  /** The first match, as soon as there is one. */
  wait(query: Query, waitMs = WAIT_MS): Promise<SelftestInspectedElement> {
    return until(waitMs, `nothing matches ${JSON.stringify(query)}`, async () => (await this.find(query))[0])
  }

  async waitGone(query: Query, waitMs = WAIT_MS): Promise<void> {
    const isGone = async () => !(await this.find(query)).length || undefined
    await until(waitMs, `${JSON.stringify(query)} is still there`, isGone)
  }

  /** Writes a PNG of the page. */
  async capture(file: string): Promise<void> {
    const { dataUrl = '' } = await this.driver.ask('captureScreenshot', {
      windowId: this.windowId,
      includeDataUrl: true,
    })
    await writeFile(file, Buffer.from(dataUrl.slice(dataUrl.indexOf(',') + 1), 'base64'))
  }

  /** Takes a line of the menu that pops up, by its label or "parent > item". */
  async choose(path: string): Promise<void> {
    await until(WAIT_MS, `no menu pops up for ${path}`, async () => {
      const { popupCount } = await this.driver.ask('captureContextMenu')
      if (popupCount === this.driver.menusUsed) return undefined
      this.driver.menusUsed = popupCount
      return this.driver.ask('clickContextMenuItem', { path, exact: true })
    })
  }

  private about(query: Query): Partial<SelftestElementQuery> & { windowId: number } {
    return { windowId: this.windowId, ...(typeof query === 'string' ? parseQuery(query) : query) }
  }
}

function parseQuery(query: string): Partial<SelftestElementQuery> {
  const [, kind, exact, value] = /^(text|role|placeholder)=(=?)(.*)$/s.exec(query) ?? []
  return kind ? { [kind]: value, exact: exact === '=' } : { selector: query }
}

/** Looks again and again until there is something. */
export async function until<T>(waitMs: number, failure: string, look: () => Promise<T | undefined>): Promise<T> {
  const end = Date.now() + waitMs
  for (;;) {
    const found = await look()
    if (found !== undefined) return found
    if (Date.now() > end) throw new Error(`${failure} (waited ${waitMs} ms)`)
    await delay(POLL_MS)
  }
}
