/** What windows do on macOS, decided by the platform's flags. */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { BridgeConstants } from '../../base/bridge_calls.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { allowNextMentraQuitWithoutConfirm, quitConfirmation } from '../lifecycle/quit_confirmation.ts'
import { type QuitAnswer, provideContext } from '../main_context.ts'
import { Shell } from '../shell/shell.ts'
import { INLINE_SCRIPTS } from '../shell/test_programs.ts'
import type { ShellWindow } from '../shell/window.ts'
import { mainWindow } from './first_windows.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

vi.hoisted(() => (process.env.STRIVO_FLAGS = 'isMac=1,isWin=0,isLinux=0,isAssistantOff=0'))

const folder = mkdtempSync(join(tmpdir(), 'mac-windows-'))
const quit = vi.fn<() => void>()
let shell: Shell
let window: ShellWindow

beforeAll(async () => {
  process.env.APPDATA = folder
  const pages = join(folder, 'pages')
  mkdirSync(pages)
  const script = `heard = []; for (const channel of ['resize', 'full-screen-change', 'minimize'])
    shell.on(channel, (_event, message) => heard.push([channel, message].join(' ').trim()))`
  writeFileSync(join(pages, 'main.html'), `<!doctype html><title>main</title><script>${script}</script>`)
  shell = await Shell.start({ profile: join(folder, 'profile'), pages, policies: INLINE_SCRIPTS, headless: true })
  shell.channels.handle('bridge:start', () => ({ flags: {}, paths: {} }) as BridgeConstants)
  shell.channels.handle('bridge:sessionUser', () => undefined)
  provideContext({ shell, folders: appFolders(), args: [], isQuitting: false, quit, restart() {} })
})

beforeEach(async () => {
  await mainWindow.show()
  ;[window] = [...shell.windows] as [ShellWindow]
  quit.mockClear()
})

afterAll(async () => {
  await shell?.quit()
  await removeFolder(folder)
})

async function enterFullScreen(): Promise<void> {
  const entered = once(window, 'enter-full-screen')
  window.setFullScreen(true)
  await entered
}

/** A window on its way out of full screen takes no other order. */
async function leaveFullScreen(): Promise<void> {
  const left = once(window, 'leave-full-screen')
  window.setFullScreen(false)
  await left
}

test('Command+W hides the window, in full screen too; Command+Q ends the program', async () => {
  await window.input.press('w', ['meta'])
  await vi.waitFor(() => expect(window.visible).toBe(false))
  window.show()
  await enterFullScreen()
  await window.input.press('w', ['meta'])
  await vi.waitFor(() => expect(window.visible).toBe(false))
  expect(window.isFullScreen()).toBe(false)
  expect(quit).not.toHaveBeenCalled()
  window.show()
  await window.input.press('q', ['meta'])
  await vi.waitFor(() => expect(quit).toHaveBeenCalledOnce())
})

test('closing the main window hides it, and in full screen ends the program', async () => {
  window.close()
  await vi.waitFor(() => expect(window.visible).toBe(false))
  expect(quit).not.toHaveBeenCalled()
  window.show()
  await enterFullScreen()
  window.close()
  await vi.waitFor(() => expect(quit).toHaveBeenCalledOnce())
  await leaveFullScreen()
})

test('the page hears of full screen, but not of a maximised or resized window', async () => {
  await window.evaluate('heard.length = 0')
  const resized = once(window, 'resized')
  window.maximize()
  await resized
  window.unmaximize()
  await enterFullScreen()
  await expect.poll(() => window.evaluate('heard')).toEqual(['full-screen-change true'])
  await leaveFullScreen()
})

test('every way out asks in the main window, unless the user has agreed already or a signal ends the program', async () => {
  window.hide()
  const answered = vi.fn<(mayQuit?: QuitAnswer) => void>()
  void Promise.resolve(quitConfirmation.mayQuit?.({ isBySignal: false })).then(answered)
  await vi.waitFor(() => expect(window.visible).toBe(true))
  await vi.waitFor(async () => {
    await window.input.press('Escape')
    expect(answered).toHaveBeenCalledWith(false)
  })
  expect(await quitConfirmation.mayQuit?.({ isBySignal: true })).toBe(true)
  allowNextMentraQuitWithoutConfirm()
  expect(await quitConfirmation.mayQuit?.({ isBySignal: false })).toBe(true)
})
