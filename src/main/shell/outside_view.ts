import { type Cdp, type Session, besideScripts } from './cdp.ts'
import type { Bounds } from './desktop.ts'

export interface ViewOptions {
  /** CSS for its box in the window. */
  readonly place?: string
  /** Fills this element of the page instead of lying over the window. */
  readonly inside?: string
  /** Goes where its links lead, on the web. Without it the page stays, and `view-navigate` tells of the wish. */
  readonly follows?: boolean
}

const WHOLE = 'inset:0;width:100%;height:100%'
const ID = 'shell-view'

/**
 * An outside page laid over a part of a window, in a sandboxed frame with a process of its own. It reaches neither
 * the bridge nor files, opens no windows, and goes nowhere by itself.
 */
export class OutsideView {
  /** The address that was ordered; "" for none. */
  url = ''
  /** The browser's name for the frame that shows it. */
  frame = ''
  follows = false
  private readonly session: Session

  constructor(session: Session) {
    this.session = session
  }

  /** Shows the page at `url`, or takes the view away with null. */
  async set(url: string | null, { place = WHOLE, inside, follows = false }: ViewOptions = {}): Promise<void> {
    // a script address or a file would share the page's origin, and with it the bridge
    if (url && !/^https?:$/.test(URL.parse(url)?.protocol ?? '')) throw new Error(`Not a web page: ${url}`)
    // as the browser writes it in its request
    this.url = url ? new URL(url).href.replace(/#.*/, '') : ''
    this.frame = ''
    this.follows = follows
    const box = inside ? `position:absolute;${WHOLE}` : `position:fixed;${place}`
    const { result } = await this.session.send('Runtime.evaluate', {
      expression: `(() => {
        document.getElementById('${ID}')?.remove()
        const url = ${JSON.stringify(url)}
        const parent = document.querySelector(${JSON.stringify(inside ?? 'body')})
        if (!url || !parent) return null
        const frame = document.createElement('iframe')
        frame.id = '${ID}'
        frame.sandbox = 'allow-scripts allow-same-origin allow-forms allow-downloads'
        frame.referrerPolicy = 'no-referrer'
        frame.style = ${JSON.stringify(`${box};border:0;background:#fff`)}
        frame.src = url
        parent.append(frame)
        return frame
      })()`,
    })
    if (!result.objectId) return
    const { node } = await this.session.send('DOM.describeNode', { objectId: result.objectId })
    this.frame = node.frameId ?? ''
  }

  /** Hides the page without losing what it shows, or shows it again. */
  async setVisible(isVisible: boolean): Promise<void> {
    await this.run(`element?.style.setProperty('display', '${isVisible ? 'block' : 'none'}')`)
  }

  /** Where the view lies in the window; undefined when there is none to see. */
  async bounds(): Promise<Bounds | undefined> {
    const box = await this.run(`element?.checkVisibility() ? JSON.stringify(element.getBoundingClientRect()) : ''`)
    return typeof box === 'string' && box ? (JSON.parse(box) as Bounds) : undefined
  }

  /** Whether somebody has clicked or typed in the page, or no page has come but a file in its place. */
  async isUsed(browser: Cdp): Promise<boolean> {
    if (!this.frame) return false
    const page = await browser.attach(this.frame).catch(() => undefined)
    if (!page) return true
    const expression = 'navigator.userActivation.hasBeenActive'
    const { result } = await page.send('Runtime.evaluate', { expression, contextId: await besideScripts(page) })
    browser.root.tell('Target.detachFromTarget', { sessionId: page.id })
    return result.value === true
  }

  private async run(expression: string): Promise<unknown> {
    const { result } = await this.session.send('Runtime.evaluate', {
      expression: `{ const element = document.getElementById('${ID}'); ${expression} }`,
    })
    return result.value
  }
}
