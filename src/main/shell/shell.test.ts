import { once } from 'node:events'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { Shell } from './shell.ts'
import { StatefulDesktop } from './stateful_desktop.ts'
import type { ShellWindow } from './window.ts'
import type { WindowEvents, WindowOptions } from './window_options.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'shell-'))
const pages = join(folder, 'pages')
const BRIDGE = `host.publish('shell', {
  invoke: host.invoke, sendSync: host.sendSync, send: host.send, on: host.on, pathForFile: host.pathForFile,
})`
/** Addresses of the program's own schemes that pages have asked for. */
const asked: string[] = []
let shell: Shell

beforeAll(async () => {
  mkdirSync(pages)
  writeFileSync(join(pages, 'plain.js'), 'window.bridgeAtStart = typeof shell')
  page('plain', '<title>Plain</title><script src=plain.js></script><p>text</p>')
  page(
    'frames',
    `<iframe id=same srcdoc="<p>own</p>"></iframe>
     <iframe id=preview sandbox srcdoc="<img src='strivo-current-note-resource://image?noteId=1&objectName=a.png'>"></iframe>
     <img id=picture src="strivo-history-resource://blob/1.blob">`,
  )
  shell = await Shell.start({ profile: join(folder, 'profile'), pages, headless: true })
  for (const scheme of ['strivo-history-resource', 'strivo-current-note-resource']) {
    shell.serve(`${scheme}:`, async ({ url }) => {
      asked.push(url)
      return { type: 'image/svg+xml', body: '<svg xmlns="http://www.w3.org/2000/svg" width="24" height="7"/>' }
    })
  }
  shell.channels.handle('echo', (_event, ...args) => args)
  shell.channels.handle('fail', () => {
    throw new Error('坏了')
  })
})

afterEach(async () => {
  for (const window of shell.windows) {
    const closed = once(window, 'closed')
    window.destroy()
    await closed
  }
})

afterAll(async () => {
  await shell?.quit()
  await removeFolder(folder)
})

function page(name: string, html: string): void {
  writeFileSync(join(pages, `${name}.html`), `<!doctype html><meta charset=utf-8>${html}`)
}

async function openLoaded(options: WindowOptions = {}): Promise<ShellWindow> {
  const window = await shell.open({ page: 'plain.html', bridge: BRIDGE, width: 700, height: 500, ...options })
  if (window.loading) await once(window, 'did-finish-load')
  return window
}

function record(window: ShellWindow, ...events: (keyof WindowEvents)[]): string[] {
  const seen: string[] = []
  for (const event of events) {
    window.on(event, (...args: unknown[]) =>
      seen.push([event, ...args.filter((arg) => typeof arg !== 'object')].join(' ')),
    )
  }
  return seen
}

test('a page and the main process exchange messages of every kind', async () => {
  const window = await openLoaded()
  expect(await window.evaluate('bridgeAtStart')).toBe('object')
  const answer = await window.evaluate(`(async () => {
    const bytes = new Uint8Array(5e6).fill(7)
    const [text, number, absent, back] = await shell.invoke('echo', '墨'.repeat(2e6), 1.5, undefined, bytes)
    return [text.length, number, absent === undefined, back.length, back[4999999]].join()
  })()`)
  expect(answer).toBe('2000000,1.5,true,5000000,7')
  expect(await window.evaluate(`shell.sendSync('echo', { a: [1] })[0].a[0]`)).toBe(1)
  expect(await window.evaluate(`shell.invoke('fail').catch((error) => error.message)`)).toBe('坏了')
  expect(await window.evaluate(`shell.invoke('none').catch((error) => error.message)`)).toContain("'none'")

  const told = new Promise((resolve) => {
    shell.channels.on('tell', (event, ...args) => resolve([event.sender.id, ...args]))
  })
  await window.evaluate(`shell.on('news', (value) => shell.send('tell', value, 'back'))`)
  window.send('news', 4)
  expect(await told).toEqual([window.id, 4, 'back'])
})

test('a maximised window stands still when it is to be maximised once more', async () => {
  const window = await openLoaded({ show: true })
  const maximized = once(window, 'maximize')
  window.maximize()
  await maximized
  const toldBrowser = vi.spyOn(shell.browser.root, 'tell')
  onTestFinished(() => toldBrowser.mockRestore())
  window.maximize()
  expect(toldBrowser).not.toHaveBeenCalled()
})

test('a window without a screen keeps every state and tells every change', async () => {
  const window = await openLoaded()
  const seen = record(window, 'show', 'hide', 'focus', 'blur', 'minimize', 'restore', 'maximize', 'unmaximize')
  const changes: [() => void, keyof WindowEvents][] = [
    [() => window.show(), 'focus'],
    [() => window.maximize(), 'maximize'],
    [() => window.minimize(), 'minimize'],
    [() => window.restore(), 'restore'],
    [() => window.unmaximize(), 'unmaximize'],
    [() => window.hide(), 'blur'],
  ]
  for (const [change, event] of changes) {
    const told = once(window, event)
    change()
    await told
  }
  shell.desktop.emit('active', window.native) // a late notice about the time before
  expect(window.focused).toBe(false)
  expect(seen).toEqual(['show', 'focus', 'maximize', 'minimize', 'restore', 'unmaximize', 'hide', 'blur'])

  const resized = once(window, 'resized')
  await window.setBounds({ x: 20, y: 30, width: 600 })
  await resized
  expect(window.getBounds()).toEqual({ x: 20, y: 30, width: 600, height: 500 })
  await vi.waitFor(async () => expect(await window.evaluate('innerWidth')).toBe(600))
})

test('only the bridge speaks to the main process, not the page itself and no frame in it', async () => {
  const heard: unknown[] = []
  shell.channels.on('forged', (...args) => heard.push(args))
  shell.channels.handle('forged', (...args) => heard.push(args))
  const window = await openLoaded({ page: 'frames.html' })
  const found = await window.evaluate(`(async () => {
    const call = JSON.stringify(['send', 0, 'forged', []])
    const frame = document.body.appendChild(document.createElement('iframe')).contentWindow
    const bindings = [window, same.contentWindow, frame].map((one) => one.__shell)
    for (const binding of bindings) binding?.(call)
    // what a page could replace to read what the bridge sends
    let leaked = ''
    const { send } = XMLHttpRequest.prototype
    XMLHttpRequest.prototype.send = function (text) { leaked += text; return send.call(this, text) }
    Array.prototype.toJSON = function () { leaked += this.length; return this.slice() }
    shell.sendSync('echo', 1)
    delete Array.prototype.toJSON
    shell.on('news', () => (leaked += 'forged'))
    __shell_receive('', '["event","news",[]]')
    const sync = await fetch('http://shell.invalid/', { method: 'POST', body: 'x\\n["forged",[]]' }).catch(() => 'refused')
    return [bindings[0], leaked.length < 5, typeof same.contentWindow.shell, typeof frame.shell, sync].join()
  })()`)
  expect(found).toBe(',true,undefined,undefined,refused')
  expect(heard).toEqual([])
})

test('pictures of the own schemes show in pages and in sandboxed previews', async () => {
  asked.length = 0
  const window = await openLoaded({ page: 'frames.html' })
  expect(await window.evaluate('picture.naturalWidth')).toBe(24)
  expect(asked.toSorted()).toEqual([
    'strivo-current-note-resource://image?noteId=1&objectName=a.png',
    'strivo-history-resource://blob/1.blob',
  ])
})

test.each([
  ['a link', 'link.click()', 'will-navigate https://example.org/a'],
  ['a link for a new window', `link.target = '_blank'; link.click()`, 'new-window https://example.org/a'],
  [
    'a script that changes the address',
    `location.href = 'https://example.org/b'`,
    'will-navigate https://example.org/b',
  ],
  ['a link into the program', `location.href = 'strivo://note/1'`, 'will-navigate strivo://note/1'],
  ['a script that opens a window', `open('https://example.org/c')`, 'new-window https://example.org/c'],
])('%s leaves the page where it is and is reported once', async (_case, script, report) => {
  const window = await openLoaded()
  const seen = record(window, 'will-navigate', 'new-window', 'close')
  await window.evaluate(`{
    const link = document.body.appendChild(document.createElement('a'))
    link.href = 'https://example.org/a'
    ${script}; 0 }`)
  await vi.waitFor(() => expect(seen).toEqual([report]))
  expect(await window.evaluate('location.pathname.split("/").pop()')).toBe('plain.html')
  expect(seen).toEqual([report])
})

test('a refused close keeps the window, whoever asks; a crashed page comes back with its bridge', async () => {
  const window = await openLoaded()
  let isRefused = true
  window.on('close', (event) => isRefused && event.preventDefault())
  window.close()
  const asksAgain = once(window, 'close')
  await window.evaluate('void close()')
  await asksAgain
  expect(await window.evaluate('1 + 1')).toBe(2)

  const gone = once(window, 'render-process-gone')
  const session = await shell.browser.attach(window.targetId)
  session.tell('Page.crash')
  expect((await gone)[0]).toMatchObject({ reason: 'crashed' })
  const loaded = once(window, 'did-finish-load')
  await window.reload()
  await loaded
  expect(await window.evaluate('bridgeAtStart')).toBe('object')

  isRefused = false
  const closed = once(window, 'closed')
  window.close()
  await closed
  expect(shell.windows.size).toBe(0)
})

test('the mouse and the keys can be used from outside', async () => {
  const window = await openLoaded()
  await window.evaluate(`{
    document.body.innerHTML = '<input style="position:fixed;left:0;top:0;width:99px"><p style="height:5000px">'
    window.seen = []
    for (const type of ['dblclick', 'keydown']) addEventListener(type, (event) => seen.push(type + (event.code ?? '')))
  }`)
  await window.input.click(20, 10, 'left', 2)
  await window.input.insertText('墨笺')
  await window.input.press('Backspace')
  const pressed = once(window, 'key')
  await window.input.press('a', ['ctrl'])
  expect(await pressed).toEqual([{ key: 'a', control: true, shift: false, alt: false, meta: false }])
  expect(await window.evaluate(`[document.querySelector('input').value, ...seen].join()`)).toBe(
    '墨,dblclick,keydownBackspace,keydownKeyA',
  )
  await window.input.scroll(300, 300, 0, 600)
  await vi.waitFor(async () => expect(await window.evaluate('scrollY')).toBe(600))

  // an editor has a document of its own
  await window.evaluate(`new Promise((loaded) => {
    const frame = document.createElement('iframe')
    Object.assign(frame, { srcdoc: '<input>', onload: loaded })
    document.body.prepend(frame)
  }).then(() => frames[0].document.querySelector('input').focus())`)
  const pressedInFrame = once(window, 'key')
  await window.input.press('F', ['ctrl', 'shift'])
  expect(await pressedInFrame).toMatchObject([{ key: 'F', control: true, shift: true }])
})

test('Control and the wheel enlarge no window, not even over a frame without scripts', async () => {
  const { session } = await openLoaded({ page: 'frames.html' })
  const { frameTree } = await session.send('Page.getFrameTree')
  const frames = [frameTree, ...(frameTree.childFrames ?? [])].map(({ frame }) => frame.id)
  expect(frames).toHaveLength(3)
  const expression = `dispatchEvent(new WheelEvent('wheel', { ctrlKey: true, cancelable: true }))`
  for (const frameId of frames) {
    const { executionContextId: contextId } = await session.send('Page.createIsolatedWorld', { frameId })
    expect((await session.send('Runtime.evaluate', { contextId, expression })).result.value).toBe(false)
  }
})

test('shortcuts of the browser do nothing, also where the page stops the key on its way', async () => {
  const window = await openLoaded()
  await window.evaluate(`{
    document.body.innerHTML = '<input>'
    document.querySelector('input').onkeydown = (event) => { event.stopPropagation(); keys.push(event) }
    window.keys = []
    document.querySelector('input').focus()
  }`)
  await window.input.press('F12')
  await window.input.press('Escape', ['shift'])
  await window.input.press('BrowserBack')
  await window.input.press('-', ['control'])
  await window.input.press('Backspace')
  await window.input.press('0', ['control'])
  const kept = await window.evaluate('keys.filter((key) => !key.defaultPrevented).map(({ key }) => key)')
  expect(kept).toEqual(['Backspace', '0'])
})

test('a window has no page to go back to', async () => {
  const window = await openLoaded()
  // the browser's answer to the page comes a moment later
  await expect.poll(() => window.evaluate('history.length')).toBe(1)
})

test('dropped files tell their paths', async () => {
  const file = join(folder, '拖 放.txt')
  writeFileSync(file, 'x')
  const window = await openLoaded()
  await window.evaluate(`{
    addEventListener('dragover', (event) => event.preventDefault())
    addEventListener('drop', (event) => {
      event.preventDefault()
      window.dropped = [...event.dataTransfer.files].map((one) => shell.pathForFile(one))
    })
  }`)
  await window.input.drop(30, 30, [file, pages])
  await vi.waitFor(async () => expect(await window.evaluate('window.dropped')).toEqual([file, pages]))
})

test.each([
  ['the page', 'document.body'],
  ['a frame', `document.body.appendChild(document.createElement('iframe'))`],
])('a menu runs what the user chooses and is told before it shows; the keys were in %s', async (_case, focused) => {
  const window = await openLoaded()
  await window.evaluate(`${focused}.focus()`)
  const chosen: string[] = []
  const shown = once(shell, 'menu')
  const menu = shell.popUpMenu(
    window,
    [
      { label: 'one', click: () => chosen.push('one') },
      { type: 'separator' },
      { label: 'off', enabled: false },
      { label: 'more', submenu: [{ label: 'inner', click: () => chosen.push('inner') }] },
    ],
    { x: 10, y: 10 },
  )
  expect((await shown)[0]).toMatchObject({ source: 'menu-popup', window: { id: window.id } })
  await vi.waitFor(async () => expect(await window.evaluate(`!!document.querySelector(':popover-open')`)).toBe(true))
  for (const key of ['Up', 'Right', 'Down', 'Enter']) await window.input.press(key)
  await menu
  expect(chosen).toEqual(['inner'])
})

test.each<[string, (window: ShellWindow) => Promise<unknown>]>([
  ['menu', (window) => shell.popUpMenu(window, [{ label: 'one' }], { x: 10, y: 10 })],
  ['question', (window) => shell.showMessageBox(window, { message: '是否继续？', buttons: ['取消', '确定'] })],
])('whoever closes a %s over a frame writes on in it', async (_case, open) => {
  const window = await openLoaded()
  await window.evaluate(`{
    const frame = document.body.appendChild(document.createElement('iframe'))
    frame.style = 'position: fixed; inset: 0'
    frame.contentDocument.body.contentEditable = true
  }`)
  await window.input.click(100, 20)
  await window.input.insertText('a')
  const closed = open(window)
  await vi.waitFor(async () =>
    expect(await window.evaluate(`!!document.querySelector(':popover-open, :modal')`)).toBe(true),
  )
  await window.input.press('Escape')
  await closed
  await window.input.press('Enter')
  await expect.poll(() => window.evaluate('frames[0].document.body.children.length')).toBeGreaterThan(0)
})

test('after a right click and Escape, the focus is where it was', async () => {
  const window = await openLoaded()
  await window.evaluate(`{
    document.body.innerHTML = '<input><p tabindex=0 style="position: fixed; inset: 100px 0 0; margin: 0">row</p>'
    document.querySelector('input').focus()
  }`)
  const focused = () => window.evaluate('document.activeElement.tagName')
  await window.input.click(50, 150, 'right')
  expect(await focused()).toBe('P')
  const closed = shell.popUpMenu(window, [{ label: 'one' }], { x: 50, y: 150 })
  await vi.waitFor(async () => expect(await window.evaluate(`!!document.querySelector(':popover-open')`)).toBe(true))
  await window.input.press('Escape')
  await closed
  expect(await focused()).toBe('INPUT')
})

test.each([
  ['a line runs it', [[40, 30]], ['one']],
  [
    'a line of the submenu that the pointer has opened runs that',
    [
      [40, 62],
      [200, 62],
    ],
    ['inner'],
  ],
  ['the page only closes the menu', [[300, 200]], []],
])('a click on %s', async (_case, clicks, expected) => {
  const window = await openLoaded()
  const chosen: string[] = []
  const item = (label: string) => ({ label, click: () => chosen.push(label) })
  const menu = shell.popUpMenu(window, [item('one'), { label: 'more', submenu: [item('inner')] }], { x: 10, y: 10 })
  await vi.waitFor(async () => expect(await window.evaluate(`!!document.querySelector(':popover-open')`)).toBe(true))
  for (const [x = 0, y = 0] of clicks) await window.input.click(x, y)
  await menu
  expect(chosen).toEqual(expected)
})

test('a question gives the pressed button, and the cancelling one when its window goes', async () => {
  const window = await openLoaded()
  const question = { title: '警告', message: '是否继续？', buttons: ['取消', '确定'] }
  const answer = shell.showMessageBox(window, question)
  await vi.waitFor(() => window.evaluate(`document.querySelector('dialog button.default').click()`))
  expect(await answer).toBe(1)
  const unanswered = shell.showMessageBox(window, question)
  await vi.waitFor(async () => expect(await window.evaluate(`!!document.querySelector('dialog')`)).toBe(true))
  window.destroy()
  expect(await unanswered).toBe(0)
})

test('a question stands on its own while the page of its window hangs', async () => {
  const window = await openLoaded()
  await window.evaluate('void setTimeout(() => { for (const end = Date.now() + 5000; Date.now() < end; ); })')
  const answer = shell.showMessageBox(window, { message: '是否退出？', buttons: ['取消', '确定'] })
  const own = await vi.waitUntil(() => [...shell.windows].find((one) => one !== window), 4000)
  await vi.waitFor(() => own.evaluate(`document.querySelector('dialog button.default').click()`))
  expect(await answer).toBe(1)
})

test('the program’s theme reaches open and new pages and is told', async () => {
  const isDark = `matchMedia('(prefers-color-scheme: dark)').matches`
  const window = await openLoaded()
  for (const source of ['dark', 'light'] as const) {
    const changed = once(shell, 'theme-changed')
    await shell.theme.setSource(source)
    await changed
    const next = await openLoaded()
    expect([shell.theme.isDark, await window.evaluate(isDark), await next.evaluate(isDark)]).toEqual(
      Array.from({ length: 3 }, () => source === 'dark'),
    )
  }
  await shell.theme.setSource('system')
})

test('where nothing can be hidden, a window is drawn out of sight until it shows, and no other one stays', async () => {
  const away = { x: -10_000, y: -10_000 }
  const desktop = new StatefulDesktop(true, away)
  const other = await Shell.start({ profile: join(folder, 'away'), pages, headless: true, desktop })
  onTestFinished(() => other.quit())
  const { root } = other.browser
  const placeOf = async ({ targetId }: { targetId: string }) => {
    const { bounds } = await root.send('Browser.getWindowForTarget', { targetId })
    return { x: bounds.left, y: bounds.top }
  }
  const window = await other.open({ page: 'plain.html', bridge: BRIDGE, x: 30, y: 40, width: 700, height: 500 })
  if (window.loading) await once(window, 'did-finish-load')
  await window.setBounds({ width: 600 })
  expect([await placeOf(window), window.visible]).toEqual([away, false])
  expect((await window.capture()).length).toBeGreaterThan(0)
  window.show()
  await expect.poll(() => placeOf(window)).toEqual({ x: 30, y: 40 })

  const second = await other.open({ page: 'plain.html', bridge: BRIDGE, alwaysOnTop: true })
  expect(await placeOf(second)).toEqual(away)
  second.show(false)
  await expect.poll(() => second.focused).toBe(true)
  window.destroy()
  await once(window, 'closed')
  const third = await other.open({ page: 'plain.html' })
  const { targetInfos } = await root.send('Target.getTargets', { filter: [{ type: 'page' }] })
  expect(targetInfos.map(({ targetId }) => targetId).toSorted()).toEqual([second.targetId, third.targetId].toSorted())
  for (const one of [second, third]) {
    const gone = once(one, 'render-process-gone')
    one.session.tell('Page.crash')
    await gone
  }
  const own = other['root']
  const isBack = new Promise<void>((resolve) => own?.on('Page.frameNavigated', () => resolve()))
  own?.tell('Page.crash')
  await isBack
  expect((await other.open({ page: 'plain.html' })).destroyed).toBe(false)
  expect((await other.display()).workArea.width).toBeGreaterThan(0)
})
