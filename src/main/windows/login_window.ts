import { mainContext } from '../main_context.ts'
import type { ShellWindow } from '../shell/window.ts'
import { nameOfWindow, Window } from './window.ts'

/** Signs the user in. `type` 1 says that the last login has run out. */
export class LoginWindow extends Window<number> {
  protected readonly bridge = 'login_api'
  private type = 0

  name(): string {
    return 'login'
  }

  /** A login can run out before the notes have opened; the window is then still there, with its form covered. */
  override async show(type: number): Promise<void> {
    if (type === 1) this.notify('token-outdate')
    await super.show(type)
  }

  protected initWindow(type: number) {
    this.type = type
    return { width: 380, height: 584, resizable: false, maximizable: false }
  }

  protected override onCreated(window: ShellWindow): void {
    window.on('did-finish-load', () => {
      window.setTitle('登录').catch(() => undefined) // the window has just closed
    })
    // its way out is set in a window beside it, which has no use without it
    window.once('closed', () => {
      for (const other of mainContext?.shell.windows ?? []) if (nameOfWindow(other) === 'login-set') other.destroy()
    })
  }

  protected override onShow(window: ShellWindow): boolean {
    window.show()
    if (this.type === 1) this.notify('token-outdate')
    return true
  }
}
