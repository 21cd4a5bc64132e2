import type { ShellWindow } from '../shell/window.ts'
import { Window } from './window.ts'

/** Signs the user in. `type` 1 says that the last login has run out. */
export class LoginWindow extends Window<number> {
  private type = 0

  name(): string {
    return 'login'
  }

  /** A login can run out before the notes have opened; the window is then still there, with its form covered. */
  override async show(type: number): Promise<void> {
    if (type === 1) this.notify('token-outdate')
    await super.show(type)
  }

  protected bridge() {
    return 'login_api' as const
  }

  protected initWindow(type: number) {
    this.type = type
    return { width: 380, height: 584, resizable: false, maximizable: false }
  }

  protected override onCreated(window: ShellWindow): void {
    window.on('did-finish-load', () => {
      window.setTitle('登录').catch(() => undefined) // the window has just closed
    })
  }

  protected override onShow(window: ShellWindow): boolean {
    window.show()
    if (this.type === 1) this.notify('token-outdate')
    return true
  }
}
