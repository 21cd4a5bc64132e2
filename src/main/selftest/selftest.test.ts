/*
 * Runs the selftest bridge end to end: a headless shell shows one small page, the bridge server
 * answers for it, and a driver sends requests as an outside program would. Shell, server, driver
 * and registry are shared by the tests, while each test gets a fresh window named main. The page
 * notes its events in a global list, which log() empties on reading, so an expectation covers what
 * happened since the last reading. The later tests send raw requests over a channel of their own,
 * stop and restart the shared server, and call the value readers directly.
 */
import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest'
import { connect, type Driver, type DrivenWindow } from '../../../dev/drive/driver.ts'
import { NamedPipeClientChannel } from '../../base/node/message_channels/client_channel.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { Shell } from '../shell/shell.ts'
import { INLINE_SCRIPTS } from '../shell/test_programs.ts'
import type { ShellWindow } from '../shell/window.ts'
import { SelftestBridgeServer } from './bridge_server.ts'
import { installSelftestContextMenuHooks } from './context_menus.ts'
import { isExplicitSelftestEnabled } from './index.ts'
import { buildPathInfo } from './paths.ts'
import { MainSelftestService } from './selftest_service.ts'
import { normalizeKeyModifiers, normalizePositiveInteger } from './values.ts'
import { SelftestWindowRegistry } from './window_registry.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

/**
 * The page, the shell's profile and the bridge's files share one temporary folder. The driver gets
 * nothing but this folder to find the bridge, so paths must be built from the same one.
 */
const folder = mkdtempSync(join(tmpdir(), 'selftest-'))
const paths = buildPathInfo(appFolders({ APPDATA: folder, STRIVO_TEMP: folder }))
const registry = new SelftestWindowRegistry()
/**
 * The tests depend on the order and details of these elements. The inner button stops its click
 * from reaching the card, so a click logs either save or card. The empty h2 must not appear among
 * the headings, and the quote in data-testid must survive in a selector. The script assigns log
 * without declaring it, which makes it a global that evaluate can reach.
 */
const PAGE = `<!DOCTYPE html><meta charset=utf-8><title>Notes</title>
<style>body { margin: 0; font: 14px sans-serif } .card { width: 600px; height: 200px } .far { margin-top: 3000px }</style>
<h1>书桌</h1><h2></h2>
<div class="card" onclick="log.push('card')">方案 <button class="a b c d" onclick="log.push('save'); event.stopPropagation()">保存</button></div>
<button data-testid="go&quot;" id="go" aria-label="Go">走</button>
<input id="name" placeholder="姓名" value="旧"><input id="empty">
<div id="rich" contenteditable="true"><b>旧</b>文</div>
<button style="opacity: 0">幽灵</button>
<button class="far">远处</button>
<script>log = []; addEventListener('input', ({ target, inputType }) => log.push(target.id + ':' + inputType))
addEventListener('mousedown', ({ button, detail, clientX }) => log.push('mouse ' + [button, detail, clientX]))
addEventListener('keydown', ({ key, shiftKey }) => log.push(key + shiftKey))
addEventListener('wheel', ({ deltaX, deltaY }) => log.push('wheel ' + [deltaX, deltaY]))</script>`

let shell: Shell
let server: SelftestBridgeServer
let driver: Driver
let window: ShellWindow
let page: DrivenWindow
let windowId: number

// The order matters: the page has to exist before a window loads it, the menu hooks have to be in
// place before a menu pops up, and the server has to be started before the driver connects.
beforeAll(async () => {
  writeFileSync(join(folder, 'page.html'), PAGE)
  shell = await Shell.start({
    profile: join(folder, 'profile'),
    pages: folder,
    policies: INLINE_SCRIPTS,
    headless: true,
  })
  installSelftestContextMenuHooks(shell)
  server = new SelftestBridgeServer(new MainSelftestService(shell, registry, paths), paths)
  server.start()
  driver = await connect(folder)
})

beforeEach(async () => {
  window = await open('main')
  page = await driver.window('main')
  windowId = page.windowId
  // Vitest runs a returned function after the test. Waiting for closed matters, because the
  // registry forgets a window on that event; otherwise the next test could still find an old one.
  return async () => {
    for (const one of shell.windows) {
      one.destroy()
      await once(one, 'closed')
    }
  }
})

// The optional calls cover a setup that failed halfway and left some of these unset. The folder
// goes last, since the shell keeps its profile there until it has quit.
afterAll(async () => {
  driver?.close()
  server?.stop()
  await shell?.quit()
  await removeFolder(folder)
})

async function open(name: string, show = true): Promise<ShellWindow> {
  const opened = await shell.open({ page: 'page.html', width: 800, height: 600, show })
  registry.register(name, opened)
  // Waits only while the page is still loading. Once loading is over the event has passed, and
  // waiting for it would never end.
  if (opened.loading) await once(opened, 'did-finish-load')
  return opened
}

/** What the page has noted since the last call. */
const log = () => window.evaluate('log.splice(0)') as Promise<string[]>

test('a driver reads a page: its text, markup and elements', async () => {
  const text = await driver.ask('captureText', { windowId })
  expect(text).toMatchObject({
    pageTitle: 'Notes',
    headings: ['书桌'],
    buttons: ['保存', '走', '幽灵', '远处'],
    target: { id: windowId, name: 'main', title: 'Notes', visible: true, focused: true },
  })
  expect(text.inputs.map(({ value }) => value)).toEqual(['旧', ''])

  const { html, htmlLength } = await driver.ask('captureHtml', { windowId })
  expect(html).toMatch(/^<!DOCTYPE html>\n<html><head>[^]*<\/html>$/)
  expect(htmlLength).toBe(html.length)

  // The limit shortens the list but not the count: six elements are counted, two are returned, and
  // so truncated is true.
  const shown = await driver.ask('captureElements', { windowId, limit: 2 })
  expect(shown).toMatchObject({ count: 6, truncated: true, elements: [{ tag: 'div' }, { selector: 'button.a.b.c' }] })
  // A limit of 0 is not positive and falls back to the maximum of 1000, so all eight elements come
  // back, the hidden ones included.
  const all = await driver.ask('captureElements', { windowId, includeHidden: true, limit: 0 })
  expect(all).toMatchObject({ count: 8, truncated: false })
  const go = all.elements.find(({ id }) => id === 'go')
  expect(go).toMatchObject({ selector: String.raw`button[data-testid="go\""]`, clickable: true, ariaLabel: 'Go' })
  // Feeds the selector back to the page, which proves that its escaped quote is valid CSS.
  // JSON.stringify turns it into a string literal for the evaluated script.
  expect(await window.evaluate(`document.querySelector(${JSON.stringify(go?.selector)}).id`)).toBe('go')

  // Four elements match, and index 2 passes over the first two, so the two inputs remain. The page
  // holds six buttons and inputs in all; the other two are not counted.
  const found = await driver.ask('inspectElement', { windowId, selector: 'button, input', index: 2 })
  expect(found).toMatchObject({ matchCount: 4, elements: [{ tag: 'input' }, { styles: { display: 'inline-block' } }] })
})

test('a driver clicks, types, deletes, scrolls and presses keys', async () => {
  await page.click('text=保存')
  expect(await log()).toEqual([expect.stringMatching(/^mouse 0,1,/), 'save'])
  await page.click('text=方案')
  expect((await log())[1]).toBe('card')
  // Button names are compared with their case, so 'Right' falls back to the left button, which the
  // page notes as 0. Without x and y the click lands at the default coordinate 10, hence 'mouse
  // 0,2,10'.
  await driver.ask('click', { windowId, button: 'Right' as 'right', clickCount: 2 })
  expect((await log())[0]).toBe('mouse 0,2,10')

  await driver.ask('clearElement', { windowId, placeholder: '姓名' })
  await page.insert('王文 🖌')
  // The whole text arrives as one input event, the emoji included, and not as one event for each
  // character.
  expect(await log()).toEqual(['name:deleteContentBackward', 'name:insertText'])
  await driver.ask('clearElement', { windowId, selector: '#rich' })
  await page.insert('新')
  expect(await log()).toEqual(['rich:deleteContentBackward', 'rich:insertText'])
  expect(await window.evaluate('[document.querySelector("#name").value, rich.textContent]')).toEqual(['王文 🖌', '新'])

  await page.type('#name', '李')
  // Typing into a field replaces what it held: after the click come the key a, a Backspace that
  // deletes the old text, and a single insertion. The suffix false is the state of the shift key.
  const keys = ['afalse', 'Backspacefalse', 'name:deleteContentBackward', 'name:insertText']
  expect(await log()).toEqual([expect.stringMatching(/^mouse 0,1,/), ...keys])
  expect(await window.evaluate('document.querySelector("#name").value')).toBe('李')

  // The unknown modifier hyper is dropped without an error, while Shift is kept and shows as true
  // in the page's note.
  await page.press('F5', 'Shift, hyper')
  expect(await log()).toEqual(['F5true'])
  // Without deltas the scroll uses 0 and 600. The position is polled, because the page may move
  // only after the request was answered.
  await driver.ask('scroll', { windowId })
  await expect.poll(() => window.evaluate('scrollY')).toBeGreaterThan(0)
  expect(await log()).toEqual(['wheel 0,600'])
})

test('a picture of a window is written only into the folder of screenshots', async () => {
  // Only the last part of this path is used, so the picture is saved as shot.png in the folder of
  // screenshots.
  const fileName = '../../outside/shot.png'
  const shot = await driver.ask('captureScreenshot', { windowId, persist: true, fileName, includeDataUrl: true })
  expect(shot).toMatchObject({ width: 800, height: 600, filePath: join(paths.screenshotDir, 'shot.png') })
  const picture = readFileSync(shot.filePath ?? '')
  expect(picture.length).toBe(shot.byteLength)
  expect(shot.dataUrl).toBe(`data:image/png;base64,${picture.toString('base64')}`)
  const snapshot = await driver.ask('captureSnapshot', { windowId, includeScreenshot: true, persistScreenshot: true })
  // A snapshot passes no file name on, so the name is built from the time, the window's name and
  // its number, as in 1700000000000-main-3.png.
  expect(snapshot.screenshot?.filePath).toMatch(new RegExp(`/\\d+-main-${windowId}\\.png$`))
  expect(snapshot.text.headings).toEqual(['书桌'])
})

test('a driver chooses from the menu that popped up, which then goes away', async () => {
  const chosen: unknown[] = []
  const click = (event: object) => chosen.push(event)
  const closed = shell.popUpMenu(window, [
    { label: '移动', submenu: [{ label: '到 / 书架', click }] },
    { type: 'separator' },
    { role: 'copy' },
    { label: '移动不了', enabled: false },
  ])
  const { items } = await driver.ask('captureContextMenu')
  // An id is made from the labels on the way to the item, joined by slashes. A slash inside a
  // label becomes a hyphen with the spaces around it, so '到 / 书架' gives '到-书架'. Separators and
  // roles serve as ids themselves.
  expect(items.map(({ id }) => id)).toEqual(['移动', '移动/到-书架', 'separator', 'copy', '移动不了'])
  // The exact label exists, but on an item that only holds a submenu, and it counts as no match.
  // Neither of these two refusals closes the menu, since the next request still finds it open.
  await expect(driver.ask('clickContextMenuItem', { text: '移动', exact: true })).rejects.toThrow('"matchedCount":0')
  await expect(driver.ask('clickContextMenuItem', { text: 'COPY' })).rejects.toThrow('native edit role "copy"')
  await driver.ask('clickContextMenuItem', { itemId: '移动/到-书架' })
  await closed
  expect(chosen).toEqual([{ triggeredBySelftest: true }])
})

test('windows are found by number, by name, or as the one in use', async () => {
  const older = await open('note', false)
  const newer = await open('note', false)
  expect((await driver.windows()).map(({ id }) => id)).toEqual([newer.id, older.id, windowId])
  const target = async (params: object) => (await driver.ask('captureText', params)).target.id
  // Both notes are hidden and neither has the focus, so the one registered first is taken.
  expect(await target({ windowName: 'note' })).toBe(older.id)
  // An unknown name does not fail but falls back to the window in use. A number sent as text is
  // ignored and ends there too.
  expect(await target({ windowName: 'none' })).toBe(windowId)
  expect(await target({ windowId: String(newer.id) })).toBe(windowId)
  // With focus set to false the click leaves the hidden window hidden. The same click without it
  // shows the window, which then becomes the preferred one of its name.
  await driver.ask('click', { windowId: newer.id, focus: false })
  expect(newer.visible).toBe(false)
  await driver.ask('click', { windowId: newer.id })
  await expect.poll(() => target({ windowName: 'note' })).toBe(newer.id)

  const { after } = await driver.ask('resizeWindow', { windowId, width: 900, height: 700, x: 5, waitMs: 1 })
  expect(after.bounds).toMatchObject({ x: 5, width: 900, height: 700 })

  newer.destroy()
  await once(newer, 'closed')
  // A number that no longer exists is an error and does not fall back to another window.
  await expect(target({ windowId: newer.id })).rejects.toThrow('selftest target window not found')
})

// All three methods get the same parameters, and each reads just those it needs. The reply still
// describes a visible window, because the summary is taken before the input closes it.
test.each(['clickElement', 'click', 'pressKey'] as const)('%s may close its window', async (method) => {
  const note = await open('note')
  await note.evaluate(`onmousedown = onkeydown = () => close()`)
  const { target } = await driver.ask(method, { windowId: note.id, selector: 'h1', key: 'Escape' })
  expect(target).toMatchObject({ id: note.id, name: 'note', visible: true })
  await expect.poll(() => driver.windows()).toHaveLength(1)
})

test('a driver opens a window as the main page would', async () => {
  // Has to run before the handler below is added: the refusal depends on nobody listening on the
  // channel.
  await expect(driver.ask('openWindow', { name: 'cloud' })).rejects.toThrow('handler is not registered: cloud')
  const asked: unknown[] = []
  shell.channels.on('new_window', ({ sender }, record) => asked.push(sender.id, record))
  await driver.ask('openWindow', { name: ' cloud ', payload: { type: 1 }, waitMs: -1 })
  expect(asked).toEqual([windowId, { type: 1, name: 'cloud' }])
})

// Whatever arrives gets an answer, even if it is no JSON. A request without a usable id gets a
// made-up one with the time in it, and toString shows that names inherited from Object are not
// taken for methods.
test.each([
  ['{"id":"abc","method":"ping"}', { id: 'abc', ok: true, result: { ok: true, pid: process.pid } }],
  [
    '{"id":"abc","method":"toString"}',
    { id: 'abc', ok: false, error: { message: expect.stringMatching(/method: toString$/) } },
  ],
  ['{"id":"","method":"ping"}', { id: expect.stringMatching(/^req-\d{13}$/), ok: true }],
  ['null', { id: expect.stringMatching(/^req-/), ok: false, error: { message: expect.stringMatching(/null/) } }],
  ['{"id":', { id: expect.stringMatching(/^req-/), ok: false, error: { message: expect.stringMatching(/JSON/) } }],
  [
    '{"id":"a","method":"clickElement"}',
    { id: 'a', error: { message: expect.stringMatching(/requires --selector, --text/) } },
  ],
  [
    '{"id":"a","method":"inspectElement","params":{"selector":"<"}}',
    { error: { message: expect.stringMatching(/^invalid selector: <$/) } },
  ],
])('%s is answered', async (request, reply) => {
  // Uses a bare channel in place of the driver, so that malformed text can be sent exactly as
  // written.
  const channel = new NamedPipeClientChannel(paths.bridgeSocketPath)
  const answer = new Promise<string>((resolve) => channel.on('data', resolve))
  channel.start()
  channel.on('connect', () => channel.send(request))
  expect(JSON.parse(await answer)).toMatchObject(reply)
  channel.stop()
})

test('the bridge is there only when asked for, and leaves no files', () => {
  const isOn = (value: string, ...args: string[]) => isExplicitSelftestEnabled(args, value)
  // The accepted spellings are compared as they stand: YES and On count, but TRUE and a 1 with a
  // space after it do not. The command line switch is enough by itself.
  expect(['1', 'true', 'YES', 'On'].every((value) => isOn(value))).toBe(true)
  expect(['', '0', 'TRUE', '1 '].some((value) => isOn(value))).toBe(false)
  expect(isOn('', '--enable-selftest-bridge')).toBe(true)

  expect(existsSync(paths.bridgeManifestPath)).toBe(true)
  server.stop()
  // Later tests and the final cleanup share the server and driver, so both are replaced even when
  // an expectation here fails.
  onTestFinished(async () => {
    driver.close()
    server = new SelftestBridgeServer(new MainSelftestService(shell, registry, paths), paths)
    server.start()
    driver = await connect(folder)
  })
  expect([paths.bridgeManifestPath, paths.bridgeSocketPath].some((file) => existsSync(file))).toBe(false)
})

test('numbers and modifiers are read as people write them', () => {
  // 0, -3 and the empty text are not positive and give the fallback 1; 2.5 is rounded to 3, and
  // the text '7' is read as a number.
  expect([0, -3, '', 2.5, '7'].map((value) => normalizePositiveInteger(value, 1))).toEqual([1, 1, 1, 3, 7])
  expect(normalizeKeyModifiers('Shift, CMD,hyper')).toEqual(['shift', 'cmd'])
})
