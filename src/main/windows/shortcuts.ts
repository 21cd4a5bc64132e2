/** Keys that work while one window has the focus, and the switch of the developer tools. */
import { isLinux, isMac } from '../../base/env.ts'
import type { ShellWindow } from '../shell/window.ts'

let devToolsEnable = false

export const getDevToolsEnable = (): boolean => devToolsEnable

export function setDevToolsEnable(isEnabled: boolean): void {
  devToolsEnable = isEnabled
}

/** `accelerator` as in "CommandOrControl+Shift+F" or "Esc". */
export function shortcutRegister(window: ShellWindow, accelerator: string, handler: () => void): void {
  const parts = accelerator.split('+')
  const name = (parts.pop() ?? '').toLowerCase()
  const wanted = name === 'esc' ? 'escape' : name
  const has = (part: string) => parts.includes(part)
  const isMain = has('CommandOrControl')
  window.on('key', ({ key, control, shift, alt, meta }) => {
    const isMeant =
      key.toLowerCase() === wanted &&
      control === (has('Control') || (isMain && !isMac)) &&
      meta === (has('Command') || (isMain && isMac)) &&
      shift === has('Shift') &&
      alt === has('Alt')
    if (isMeant) handler()
  })
}

export function registerDevtoolsShortcut(window: ShellWindow, handler: () => void): void {
  shortcutRegister(window, isLinux ? 'F12' : 'CommandOrControl+F12', handler)
}
