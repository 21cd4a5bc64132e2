import type { Session } from './cdp.ts'
import type { Bounds } from './desktop.ts'

/** Where an outside page lies in the window: CSS for its box. */
const DEFAULT_PLACE = 'left:251px;top:91px;width:calc(100% - 251px);height:calc(100% - 91px)'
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
  private readonly session: Session

  constructor(session: Session) {
    this.session = session
  }

  /** Shows the page at `url`, or takes the view away with null. */
  async set(url: string | null, place: string = DEFAULT_PLACE): Promise<void> {
    // a script address or a file would share the page's origin, and with it the bridge
    if (url && !/^https?:$/.test(URL.parse(url)?.protocol ?? '')) throw new Error(`Not a web page: ${url}`)
    // as the browser writes it in its request
    this.url = url ? new URL(url).href.replace(/#.*/, '') : ''
    this.frame = ''
    const { result } = await this.session.send('Runtime.evaluate', {
      expression: `(() => {
        document.getElementById('${ID}')?.remove()
        const url = ${JSON.stringify(url)}
        if (!url) return null
        const frame = document.createElement('iframe')
        frame.id = '${ID}'
        frame.sandbox = 'allow-scripts allow-same-origin allow-forms allow-downloads'
        frame.referrerPolicy = 'no-referrer'
        frame.style = 'position:fixed;border:0;background:#fff;' + ${JSON.stringify(place)}
        frame.src = url
        document.body.append(frame)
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

  private async run(expression: string): Promise<unknown> {
    const { result } = await this.session.send('Runtime.evaluate', {
      expression: `{ const element = document.getElementById('${ID}'); ${expression} }`,
    })
    return result.value
  }
}
