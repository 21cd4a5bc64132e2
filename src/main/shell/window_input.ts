import type { Session } from './cdp.ts'
import { keyPress, modifierBits } from './key_codes.ts'

type MouseButton = 'left' | 'middle' | 'right'

/** Mouse and keys, as if the user had used them in the page. Points are the page's own. */
export class WindowInput {
  private readonly session: Session

  constructor(session: Session) {
    this.session = session
  }

  async click(x: number, y: number, button: MouseButton = 'left', clickCount = 1): Promise<void> {
    await this.session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y })
    await this.session.send('Input.dispatchMouseEvent', { type: 'mousePressed', x, y, button, clickCount })
    await this.session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', x, y, button, clickCount })
  }

  /** Positive distances show what lies further down and to the right. */
  async scroll(x: number, y: number, deltaX: number, deltaY: number): Promise<void> {
    await this.session.send('Input.dispatchMouseEvent', { type: 'mouseWheel', x, y, deltaX, deltaY })
  }

  /** Presses a key by its name ("a", "Enter", "F5"). Only Enter does more than a shortcut: it breaks lines and sends. */
  async press(name: string, modifiers: readonly string[] = []): Promise<void> {
    const key = { ...keyPress(name), modifiers: modifierBits(modifiers) }
    const down = name === 'Enter' ? ({ type: 'keyDown', text: '\r' } as const) : ({ type: 'rawKeyDown' } as const)
    await this.session.send('Input.dispatchKeyEvent', { ...down, ...key })
    await this.session.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key })
  }

  /** Puts text where the cursor stands, in one piece. */
  async insertText(text: string): Promise<void> {
    await this.session.send('Input.insertText', { text })
  }

  /** Runs an editing command of the browser ("copy", "paste", "selectAll") where the cursor stands. */
  async edit(command: string): Promise<void> {
    await this.session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] })
    await this.session.send('Input.dispatchKeyEvent', { type: 'keyUp' })
  }

  /** Drops files and folders on the page. */
  async drop(x: number, y: number, files: readonly string[]): Promise<void> {
    const copy = 1
    const data = { items: [], files: [...files], dragOperationsMask: copy }
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
      await this.session.send('Input.dispatchDragEvent', { type, x, y, data })
    }
  }
}
