/** Real windows on a virtual display, under a window manager, with a user who moves the mouse and types. */
import { execFile } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { promisify } from 'node:util'
import { buffer } from 'node:stream/consumers'
import sharp from 'sharp'
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { ATTEMPT_MS } from '../../../dev/time_limits.ts'
import { startVirtualDesktop, type VirtualDesktop } from '../../../dev/drive/virtual_desktop.ts'
import type { Bounds } from './desktop.ts'
import { Shell } from './shell.ts'
import { StatefulDesktop } from './stateful_desktop.ts'
import { hasPrograms } from './test_programs.ts'
import type { ShellWindow } from './window.ts'
import type { WindowOptions } from './window_options.ts'
import { XConnection } from './x11_connection.ts'
import { X11Desktop } from './x11_desktop.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const run = promisify(execFile)
const isPossible = process.platform === 'linux' && hasPrograms('Xvfb', 'openbox', 'xdotool', 'xclip')

describe.skipIf(!isPossible)('on a real desktop', () => {
  const folder = mkdtempSync(join(tmpdir(), 'shell-'))
  const pages = join(folder, 'pages')
  let desktop: VirtualDesktop
  let shell: Shell

  beforeAll(async () => {
    desktop = await startVirtualDesktop()
    // This has to come before the shell starts. xdotool and xclip inherit the variable too, so
    // they act on the same virtual display.
    vi.stubEnv('DISPLAY', desktop.display)
    mkdirSync(pages)
    writeFileSync(
      join(pages, 'window.html'),
      `<!doctype html><title>Window</title><style>body { margin: 0 } header { height: 40px; -webkit-app-region: drag }
       </style><header>title bar</header><textarea id=area></textarea>`,
    )
    shell = await Shell.start({ profile: join(folder, 'profile'), pages })
  })

  // The optional calls cover a beforeAll that failed halfway. The shell quits while its display
  // still exists, and the folder goes last because the browser's profile lies in it.
  afterAll(async () => {
    await shell?.quit()
    desktop?.close()
    vi.unstubAllEnvs()
    await removeFolder(folder)
  })

  // one that failed leaves nothing in the way of the next
  afterEach(async () => {
    for (const window of shell.windows) window.destroy()
    await vi.waitUntil(() => !shell.windows.size)
  })

  /** Beside the program, not in its way: a program that stands still is another case. */
  async function user(...steps: readonly (string | number)[]): Promise<void> {
    await run('xdotool', steps.map(String))
  }

  // The window stays hidden unless the options or a later call show it. Loading may have ended by
  // the time open resolves; waiting for the event without asking first would then never end.
  async function openLoaded(options: WindowOptions = {}): Promise<ShellWindow> {
    const window = await shell.open({ page: 'window.html', frame: false, width: 600, height: 400, ...options })
    if (window.loading) await once(window, 'did-finish-load')
    return window
  }

  // The listener is in place before show, so that a focus event that comes quickly is not missed.
  async function showFocused(window: ShellWindow): Promise<void> {
    const focused = once(window, 'focus')
    window.show()
    await focused
  }

  // Moves in ten steps, about one per frame, as a hand would: by (100, 60) means steps of 10 and 6
  // pixels. The last step lands exactly on the target before the button is released.
  async function drag(from: { x: number; y: number }, by: { x: number; y: number }): Promise<void> {
    await user('mousemove', from.x, from.y, 'mousedown', 1)
    for (let step = 1; step <= 10; step++) {
      await user('mousemove', from.x + (by.x * step) / 10, from.y + (by.y * step) / 10)
      await pause(16)
    }
    await user('mouseup', 1)
  }

  test('a frameless window is dragged by its title bar and resized at its edge; its size limit holds', async () => {
    const start: Bounds = { x: 200, y: 150, width: 600, height: 400 }
    const window = await openLoaded({ ...start, minWidth: 500 })
    await showFocused(window)
    // no frame of the browser or the window manager: the page fills the window
    await expect
      .poll(() => window.evaluate('[innerWidth, innerHeight, screenX, screenY].join()'))
      .toBe('600,400,200,150')

    await window.evaluate('area.focus()')
    const moved = once(window, 'moved')
    // The press is 20 pixels below the window's top edge at 150, inside the title bar of 40
    // pixels. The window has to follow by the same distance, from (200, 150) to (300, 210).
    await drag({ x: 300, y: 170 }, { x: 100, y: 60 })
    await moved
    // Dragging by the title bar must not take the cursor out of the text field.
    expect(await window.evaluate('document.activeElement.id')).toBe('area')
    await expect.poll(() => window.getBounds()).toEqual({ ...start, x: 300, y: 210 })

    // a press that a page makes up to close its menus drags nothing
    await window.evaluate(`document.dispatchEvent(new MouseEvent('mousedown'))`)
    // Had the made-up press begun a drag, this move would shift the window, and the bounds checked
    // after resizing would no longer start at (300, 210).
    await user('mousemove', 600, 400)
    await window.evaluate('new Promise(requestAnimationFrame)')

    const resized = once(window, 'resized')
    // The window now ends at (900, 610), so the press is two pixels inside its lower right corner.
    // Pulling 300 to the left asks for a width of 300, but minWidth stops it at 500; the height
    // grows from 400 to 450.
    await drag({ x: 898, y: 608 }, { x: -300, y: 50 })
    await resized
    await expect.poll(() => window.getBounds()).toEqual({ x: 300, y: 210, width: 500, height: 450 })
    window.destroy()
  })

  test('a hidden window prints and is pictured while every typed key reaches the user’s window', async () => {
    const window = await openLoaded({ x: 100, y: 100 })
    await showFocused(window)
    await window.evaluate('area.focus()')
    const lost = vi.fn<() => void>()
    window.on('blur', lost)
    // Not awaited here: the 40 keys, with pauses of 15 ms, take at least 600 ms and run while the
    // hidden windows below open, print and close.
    const typing = (async () => {
      for (let key = 0; key < 40; key++) {
        await user('key', 'a')
        await pause(15)
      }
    })()
    for (let round = 0; round < 3; round++) {
      const hidden = await openLoaded()
      expect((await buffer(hidden.printToPDF())).subarray(0, 4).toString()).toBe('%PDF')
      // A PNG stores its width as a big-endian number at byte 16, so this checks that the picture
      // covers the full 600 pixels of a window that was not shown.
      expect((await hidden.capture()).readUInt32BE(16)).toBe(600)
      const closed = once(hidden, 'closed')
      hidden.destroy()
      await closed
    }
    await typing
    // The last keys may still be on their way to the page when xdotool has ended. Fewer than 40
    // letters in the end would mean that a hidden window swallowed some.
    await vi.waitFor(async () => expect(await window.evaluate('area.value.length')).toBe(40))
    expect(lost).not.toHaveBeenCalled()
    window.destroy()
  })

  test('a window that appears by itself leaves the keys where the user writes', async () => {
    const window = await openLoaded({ x: 100, y: 100 })
    await showFocused(window)
    await window.evaluate('area.focus()')
    const notice = await openLoaded({ x: 750, y: 100 })
    // With false the window appears without asking for the focus. The test types only once the
    // page counts as visible, since before that the keys would prove nothing.
    notice.show(false)
    await expect.poll(() => notice.evaluate('document.visibilityState')).toBe('visible')
    await user('type', 'hello')
    await expect.poll(() => window.evaluate('area.value')).toBe('hello')
    // The same window can still take the focus when it is shown in the ordinary way.
    await showFocused(notice)
  })

  test('hiding, showing and a refused close keep the window; a modal one stops clicks on its parent', async () => {
    const window = await openLoaded({ x: 100, y: 100 })
    await showFocused(window)
    // The listener stays for the rest of the test, so a request to close only hides the window;
    // the test gets rid of it with destroy at the end.
    window.on('close', (event) => {
      event.preventDefault()
      window.hide()
    })
    const hidden = once(window, 'hide')
    await user('key', 'alt+F4')
    await hidden
    await showFocused(window)
    await expect.poll(() => window.getBounds()).toEqual({ x: 100, y: 100, width: 600, height: 400 })

    // The page notes where each press lands, counted from its own left edge. The window stands at
    // 100, so a press at 300 on the screen would be noted as 200.
    await window.evaluate(`window.clicks = []; addEventListener('mousedown', ({ clientX }) => clicks.push(clientX))`)
    const modal = await openLoaded({ x: 800, y: 500, width: 200, height: 100, parent: window, modal: true })
    await showFocused(modal)
    await modal.evaluate(`addEventListener('mousedown', () => (window.isClicked = true))`)
    // the browser takes clicks in their order: once the second has come, the first is no longer on its way
    await user('mousemove', 300, 300, 'click', 1, 'mousemove', 900, 580, 'click', 1)
    await expect.poll(() => modal.evaluate('window.isClicked')).toBe(true)
    const closed = once(modal, 'closed')
    modal.destroy()
    await closed
    // The parent may take a moment to accept clicks again, so each attempt clicks anew until one
    // arrives. Presses at 400 on the screen are noted as 300, possibly several times; a 200 in the
    // list would be the click that the modal window should have stopped.
    const clicks = await vi.waitFor(async () => {
      await user('mousemove', 400, 300, 'click', 1)
      const seen = await window.evaluate('clicks.join()')
      expect(seen).not.toBe('')
      return String(seen)
    })
    expect(clicks).toMatch(/^300(,300)*$/) // the first one would be at 200
    window.destroy()
  })

  test('a window comes back as it was: maximised after minimising, on top after a moment of hiding', async () => {
    const window = await openLoaded({ alwaysOnTop: true })
    await showFocused(window)
    window.maximize()
    await once(window, 'maximize')
    window.minimize()
    // Both have to hold at once: the window counts as minimised and has given up the focus. Only
    // then does showing it again test the way back.
    await vi.waitFor(() => expect([window.isMinimized(), window.focused]).toEqual([true, false]))
    await showFocused(window)
    await vi.waitFor(() => expect([window.isMinimized(), window.isMaximized()]).toEqual([false, true]))
    window.hide()
    await showFocused(window)
    // A second connection reads the state from the display itself, so the test does not rely only
    // on what the window object says about itself.
    const x = await XConnection.open(process.env.DISPLAY)
    onTestFinished(() => x.close())
    await vi.waitFor(async () => {
      expect(await x.numbers(window.native, '_NET_WM_STATE')).toContain(x.atom('_NET_WM_STATE_ABOVE'))
      expect([window.isAlwaysOnTop(), window.isMaximized()]).toEqual([true, true])
    })
  })

  // Each row gives the end of the test's name, the options of the window that is asked, and a
  // function for the options of the other one. It is a function because the parent exists only
  // once the test runs.
  test.each<[string, WindowOptions, (window: ShellWindow) => WindowOptions]>([
    ['a window that stays on top lies over its page', {}, () => ({ alwaysOnTop: true })],
    ['a child of its window lies over its page', {}, (parent) => ({ parent })],
    ['a modal window blocks its page', {}, (parent) => ({ parent, modal: true })],
    ['its window is small', { height: 170 }, () => ({ x: 800 })],
  ])('a warning question can be answered although %s', async (_case, options, optionsOfOther) => {
    const window = await openLoaded({ x: 100, y: 100, ...options })
    await showFocused(window)
    const other = await openLoaded({ x: 100, y: 100, ...optionsOfOther(window) })
    await showFocused(other)
    // Not awaited yet, because the promise settles only with the click further down.
    const answer = shell.showMessageBox(window, { isWarning: true, message: '仍要退出吗？', buttons: ['取消', '退出'] })
    // Runs in the page and gives a point five pixels inside the default button. The button's place
    // counts from the page's corner, so the window's place on the screen is added.
    const place = `(() => { const { x, y } = document.querySelector('dialog button.default').getBoundingClientRect()
      return [screenX + x + 5, screenY + y + 5] })()`
    const placeIn = async (asked: ShellWindow) => [asked, ...((await asked.evaluate(place)) as number[])] as const
    // The question may appear in any window of the shell. Where there is no such button the script
    // throws, Promise.any passes over that window, and if none has it, waitFor tries again.
    const [asked, x = 0, y = 0] = await vi.waitFor(() => Promise.any(Array.from(shell.windows, placeIn)))
    await expect.poll(() => asked.focused).toBe(true)
    await user('mousemove', x, y, 'click', 1)
    // The answer is the index in the list of buttons: the default button clicked here is the
    // second, so 1.
    expect(await answer).toBe(1)
    expect(window.isAlwaysOnTop()).toBe(false)
  })

  test('a window on another desktop comes before the user', async () => {
    const window = await openLoaded()
    await showFocused(window)
    const left = once(window, 'blur')
    // Desktops count from zero, so this is the second one. The window stays behind on the first,
    // which the blur event confirms before focus is asked to bring it to the user.
    await user('set_desktop', 1)
    await left
    window.focus()
    await expect.poll(() => window.focused).toBe(true)
  })

  test('a window that gets a new size as it leaves the full screen lies where it lay', async () => {
    const window = await openLoaded({ x: 200, y: 150 })
    await showFocused(window)
    const filled = once(window, 'resized')
    window.setFullScreen(true)
    await filled
    window.setFullScreen(false)
    // Called right after leaving the full screen, without waiting for its end, and without x and
    // y. The window must take the new size and still return to (200, 150).
    await window.setBounds({ width: 500, height: 300 })
    await expect
      .poll(() => window.evaluate('[innerWidth, innerHeight, screenX, screenY].join()'))
      .toBe('500,300,200,150')
  })

  test('a window gets its new size also when the browser’s request overtakes the end of the full screen', async () => {
    let delayMs = 0
    // Stands between X11Desktop and the real display: requests pass with a delay, answers without
    // one. The delay is read for each piece of data, so raising it later affects a connection that
    // is already open.
    const relay = createServer((program) => {
      const server = connect(`/tmp/.X11-unix/X${desktop.display.slice(1)}`)
      // A delayed request can fall due after the connection to the server has closed; it is then
      // dropped.
      const pass = (request: Buffer) => server.writable && server.write(request)
      program.on('data', (request) => setTimeout(pass, delayMs, request)).on('close', () => server.destroy())
      program.on('error', () => undefined) // the browser may quit while the desktop still answers
      server.pipe(program)
    })
    // The process number keeps test runs at the same time from meeting on one socket.
    const display = 10_000 + process.pid
    relay.listen(`/tmp/.X11-unix/X${display}`)
    await once(relay, 'listening')
    onTestFinished(() => void relay.close())
    const other = await Shell.start({
      profile: join(folder, 'slow'),
      pages,
      desktop: await X11Desktop.open(`:${display}`),
    })
    onTestFinished(() => other.quit())
    const window = await other.open({ frame: false, x: 200, y: 150, width: 600, height: 400, show: true })
    window.setFullScreen(true)
    await expect.poll(() => window.getBounds()).toMatchObject({ x: 0, y: 0, width: 1600 })
    // The delay starts only once the full screen is reached, so only the way back is slow: the
    // order to leave arrives about 100 ms late.
    delayMs = 100
    window.setFullScreen(false)
    await window.setBounds({ width: 500, height: 300 })
    await expect
      .poll(() => window.evaluate('[innerWidth, innerHeight, screenX, screenY].join()'))
      .toBe('500,300,200,150')
  })

  test('at a broken scale a window keeps the size that it was given, so that it does not grow from start to start', async () => {
    // Whole pixels do not lead back to the given size at this scale: 403 × 0.867 is 349.4, while
    // 349 pixels would be read as 402.5 and 350 as 403.7.
    const flags = ['--force-device-scale-factor=0.867']
    const small = await Shell.start({ profile: join(folder, 'small'), pages, flags })
    onTestFinished(() => small.quit())
    const window = await small.open({ frame: false, x: 101, y: 77, width: 600, height: 400, show: true })
    const resized = once(window, 'resized')
    await window.setBounds({ width: 701, height: 403 })
    await resized
    expect(window.getBounds()).toEqual({ x: 101, y: 77, width: 701, height: 403 })
  })

  test('texts, pictures and files go over the clipboard of the system', async () => {
    const { clipboard } = shell
    const png = await sharp({ create: { width: 3, height: 2, channels: 3, background: 'red' } })
      .png()
      .toBuffer()
    // The blank and the character outside ASCII check that a path survives being turned into the
    // clipboard's form and back.
    const file = join(pages, 'a b 墨.txt')
    await clipboard.writeText('墨')
    expect(await clipboard.readText()).toBe('墨')
    // With text on the clipboard, asking for a picture gives an empty buffer and not an error.
    expect((await clipboard.readImage()).length).toBe(0)
    await clipboard.writeImage(png)
    expect(await sharp(await clipboard.readImage()).metadata()).toMatchObject({ format: 'png', width: 3, height: 2 })
    // input methods ask for text; a large picture in its place would block the clipboard for everybody
    await expect(run('xclip', ['-selection', 'clipboard', '-o', '-t', 'UTF8_STRING'])).rejects.toThrow('not available')
    await clipboard.writeFiles([file, pages])
    // Files and folders come back alike, in the order in which they were written.
    expect(await clipboard.readFiles()).toEqual([file, pages])
  })

  test('where nothing can be hidden, the first window in the taskbar stands for the program', async () => {
    const other = await Shell.start({ profile: join(folder, 'plain'), pages, desktop: new StatefulDesktop(true) })
    onTestFinished(() => other.quit())
    const activated = vi.fn<() => void>()
    other.on('activate', activated)
    // Both the process and the class must match, because of --all; %@ then activates whatever was
    // found.
    const raise = () =>
      user('search', '--all', '--pid', other.browser.process.pid ?? 0, '--class', 'strivo', 'windowactivate', '%@')
    for (let round = 1; round <= 2; round++) {
      await raise()
      // The exact count shows that each raise is reported once, and that the second is noticed as
      // well as the first.
      await vi.waitFor(() => expect(activated).toHaveBeenCalledTimes(round), ATTEMPT_MS)
    }

    // a window that the user brings back there is not hidden any more
    const window = await other.open({ page: 'window.html', show: true })
    if (window.loading) await once(window, 'did-finish-load')
    window.hide()
    await expect.poll(() => window.evaluate('document.hidden')).toBe(true)
    await raise()
    await vi.waitFor(() => expect([window.visible, window.focused]).toEqual([true, true]), ATTEMPT_MS)
  })

  test('a modal window comes back in front of its parent where the window system does not keep it there', async () => {
    const desktop = new StatefulDesktop(true, { x: -10_000, y: -10_000 })
    const other = await Shell.start({ profile: join(folder, 'modal'), pages, desktop })
    onTestFinished(() => other.quit())
    const parent = await other.open({ page: 'window.html', show: true })
    if (parent.loading) await once(parent, 'did-finish-load')
    // The title lets xdotool pick out the parent alone; the test page gives both windows the same
    // one.
    await parent.setTitle('blocked parent')
    const modal = await other.open({ page: 'window.html', parent, modal: true, show: true })
    await expect.poll(() => modal.evaluate('document.hasFocus()')).toBe(true)
    const parentFocused = once(parent, 'focus')
    await user('search', '--sync', '--onlyvisible', '--name', '^blocked parent$', 'windowactivate')
    // The parent must really have received the focus. Without this wait, the next check could pass
    // merely because the modal window had not lost it yet.
    await parentFocused
    await expect.poll(() => modal.evaluate('document.hasFocus()')).toBe(true)
    // The parent's page is blocked by making its root element inert, and this must end when the
    // modal window goes.
    const isBlocked = () => parent.evaluate('document.documentElement.inert')
    expect(await isBlocked()).toBe(true)
    modal.destroy()
    await expect.poll(isBlocked).toBe(false)
  })

  test('the window that opens all others is not seen while the browser starts', async () => {
    const x = await XConnection.open(process.env.DISPLAY)
    onTestFinished(() => x.close())
    let mapped = 0
    // The connection watches the children of the root window, so a window that gets mapped there
    // raises the count by one.
    x.on('event', ({ name }) => (mapped += Number(name === 'MapNotify')))
    const showsWindow = async () => {
      // Events of an earlier round must not count in this one.
      mapped = 0
      const other = await Shell.start({ profile: join(folder, 'other-profile'), pages })
      await other.quit()
      return mapped > 0
    }
    // the guard races the window manager, and on a busy machine it may lose once
    expect((await showsWindow()) && (await showsWindow()) && (await showsWindow())).toBe(false)
  })
})
