import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type LastSave, LAST_SAVE_EVENT } from '../../base/last_save.ts'
import type { BridgeConstants } from '../../base/bridge_calls.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { saveWindows } from '../lifecycle/last_save.ts'
import { buildMenu, tray } from '../lifecycle/tray.ts'
import { showInFolderOrTell } from '../links/reveal_item.ts'
import { type MainContext, provideContext } from '../main_context.ts'
import { Shell } from '../shell/shell.ts'
import { INLINE_SCRIPTS } from '../shell/test_programs.ts'
import type { ShellWindow } from '../shell/window.ts'
import { articleWindows } from './article_window.ts'
import { desktopNoteManager, desktopNotes } from './desktop_notes.ts'
import { closeAllWindow, loginWindow, mainWindow } from './first_windows.ts'
import { reminderNotices } from './msg_manager.ts'
import { secondaryWindows } from './open_new_window.ts'
import { readerWindows } from './reader_manager.ts'
import { nameOfWindow } from './window.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'windows-'))
const pages = join(folder, 'pages')
const PAGES =
  'main login export custom-prev transfer-list personal-center add-article desktop-note reader pdf-viewer article msg nimble-star'.split(
    ' ',
  )
const quit = vi.fn<() => void>()
let shell: Shell

beforeAll(async () => {
  process.env.APPDATA = folder
  mkdirSync(pages)
  for (const name of PAGES) {
    const script = `heard = []; for (const channel of [
      'get_data', 'notify_main', 'notify_person', 'close-person-window', 'show-add-article-mask', 'hide-add-article-mask', 'keydown', 'token-outdate', 'notify_msg', 'notify_reader',
    ]) shell.on(channel, (_event, message) => heard.push([channel, message].filter((part) => part !== undefined)))`
    writeFileSync(join(pages, `${name}.html`), `<!doctype html><title>${name}</title><script>${script}</script>`)
  }
  shell = await Shell.start({ profile: join(folder, 'profile'), pages, policies: INLINE_SCRIPTS, headless: true })
  shell.channels.handle('bridge:start', () => ({ flags: {}, paths: {} }) as BridgeConstants)
  shell.channels.handle('bridge:sessionUser', () => undefined)
  const context: MainContext = { shell, folders: appFolders(), args: [], isQuitting: false, quit, restart() {} }
  await secondaryWindows.register(context)
  await desktopNotes.register(context)
  await reminderNotices.register(context)
  await readerWindows.register(context)
  await articleWindows.register(context)
  await tray.register(context)
  provideContext(context)
})

beforeEach(async () => {
  closeAllWindow()
  await vi.waitUntil(() => shell.windows.size === 0)
  await mainWindow.show()
})

afterAll(async () => {
  await shell?.quit()
  await removeFolder(folder)
})

const find = (name: string): ShellWindow | undefined =>
  [...shell.windows].findLast((window) => nameOfWindow(window) === name && !window.loading)
const heard = (name: string) => find(name)?.evaluate('heard')
const ask = (name: string, record = {}) =>
  find('main')?.evaluate(`shell.send('new_window', ${JSON.stringify({ name, ...record })})`)
const shown = () => [...shell.windows].filter(({ visible }) => visible).map(nameOfWindow)

test('each export has a window of its own, which waits for its page to show it', async () => {
  await ask('export', { noteId: '1' })
  await expect.poll(() => heard('export')).toMatchObject([['get_data', { noteId: '1' }]])
  const first = find('export')
  await ask('export', { noteId: '2' })
  await expect.poll(() => heard('export')).toMatchObject([['get_data', { noteId: '2', parentId: find('main')?.id }]])
  expect(first?.destroyed).toBe(true)
  expect(shown()).toEqual(['main'])
})

test('the picture preview takes the next picture into the same window', async () => {
  await ask('customPrev', { id: 'a' })
  await expect.poll(() => heard('custom-prev')).toHaveLength(1)
  await expect.poll(shown).toEqual(['main', 'custom-prev'])
  const window = find('custom-prev')
  await expect.poll(() => window?.title).toBe('图片预览')
  await ask('customPrev', { id: 'b' })
  await expect
    .poll(() => heard('custom-prev'))
    .toMatchObject([
      ['get_data', { id: 'a' }],
      ['get_data', { id: 'b' }],
    ])
  window?.close()
  await expect.poll(() => window?.destroyed).toBe(true)
})

test('what is being written in the window of the marks is stored before it closes or the program ends', async () => {
  await ask('nimble-star')
  await expect.poll(shown).toEqual(['main', 'nimble-star'])
  const window = find('nimble-star')
  const hold = `({ detail }) => detail.push(new Promise((done) => (store = done)))`
  await window?.evaluate(`store = undefined; addEventListener('${LAST_SAVE_EVENT}', ${hold})`)
  const answerWhenAsked = async (answer: LastSave) => {
    await expect.poll(() => window?.evaluate('!!store')).toBe(true)
    await window?.evaluate(`store = void store(${JSON.stringify(answer)})`)
  }
  for (const answer of [true, 'kept', false] as const) {
    const ending = saveWindows()
    await answerWhenAsked(answer)
    expect(await ending).toBe(answer)
  }
  window?.close()
  await answerWhenAsked(false)
  await expect.poll(() => find('window')?.evaluate('document.body.innerText')).toContain('还没有保存')
  find('window')?.destroy()
  window?.close()
  await answerWhenAsked('kept')
  await expect.poll(shown).toEqual(['main'])
})

test('the transfer list works unseen until somebody wants to see it', async () => {
  await ask('transfer-list', { type: 1 })
  await expect.poll(() => find('transfer-list')).toBeDefined()
  await ask('transfer-list', { type: 1 })
  await find('main')?.evaluate('1') // the request is through
  expect(shown()).toEqual(['main'])
  await ask('transfer-list', { type: 0 })
  await expect.poll(shown).toEqual(['main', 'transfer-list'])
})

test('a reminder shows without taking the keys from the window in which the user writes', async () => {
  await expect.poll(() => find('main')?.focused).toBe(true)
  await find('main')?.evaluate(`shell.send('show-msg', { type: 'schedule', needNoticeItem: '{}' })`)
  await expect.poll(shown).toEqual(['main', 'msg'])
  expect(find('main')?.focused).toBe(true)
})

test('each book has one window, which hears what is meant for that book', async () => {
  const readers = () => [...shell.windows].filter((window) => nameOfWindow(window) === 'reader' && !window.loading)
  await ask('reader', { localId: 'b1', file: '/a.epub', type: 'epub' })
  await expect.poll(() => heard('reader')).toMatchObject([['get_data', { localId: 'b1', file: '/a.epub' }]])
  await ask('reader', { localId: 'b2', file: '/b.PDF', type: 'PDF' })
  await expect.poll(() => readers().map(({ title }) => title)).toEqual(['reader', 'pdf-viewer'])
  await ask('reader', { localId: 'b1', file: '/a.epub', type: 'epub' })
  await expect.poll(() => readers().map(({ focused }) => focused)).toEqual([true, false])

  const notice = { event: 'res_deleteBookNote', localId: 'b1' }
  await find('main')?.evaluate(`shell.send('notify_reader', ${JSON.stringify(notice)})`)
  await expect.poll(() => readers()[0]?.evaluate('heard')).toContainEqual(['notify_reader', notice])
  expect(await readers()[1]?.evaluate('heard')).toHaveLength(1)

  readers()[0]?.close()
  await expect.poll(() => readers()).toHaveLength(1)
  await ask('reader', { localId: 'b1', file: '/a.epub', type: 'epub' })
  await expect.poll(() => readers()).toHaveLength(2)
})

test.skipIf(process.platform !== 'linux')(
  'without a tray the main window stays in the taskbar when it is closed, and closing it there ends the program',
  async () => {
    const window = find('main')
    window?.close()
    await expect.poll(() => window?.isMinimized()).toBe(true)
    expect(shown()).toEqual(['main'])
    expect(quit).not.toHaveBeenCalled()
    window?.close()
    await expect.poll(() => quit.mock.calls).toHaveLength(1)
  },
)

test('a collected page shows in its window, hides for what lies over it, and asks before a link opens outside', async () => {
  const site = createServer(
    (_request, answer) => void answer.end(`<title>page</title><script>location = '/next'</script>`),
  )
  await once(site.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void site.close())
  const url = `http://127.0.0.1:${(site.address() as AddressInfo).port}/`
  await ask('article')
  await expect.poll(shown).toEqual(['main', 'article'])
  const page = <T>(script: string) => find('article')?.evaluate(script) as Promise<T>
  const choose = (article: object) => page(`shell.send('set-article-badge', ${JSON.stringify(article)})`)
  const picture = () => page<string>(`shell.invoke('capture-article-browserview')`)

  await choose({ url: `file://${pages}/main.html`, type: 1 })
  await page(`shell.send('show-article-browserview')`)
  expect(await picture()).toBe('')
  expect(await page('frames.length')).toBe(0)

  await choose({ url, type: 1 })
  await expect.poll(() => page(`document.querySelector('dialog')?.ariaLabel`)).toContain(`即将打开链接，${url}next`)
  await page(`document.querySelector('dialog button').click()`)
  expect(await picture()).toMatch(/^data:image\/png;base64,./)
  await page(`shell.send('hide-article-browserview')`)
  await expect.poll(picture).toBe('')
  await page(`shell.send('show-article-browserview')`)
  await expect.poll(picture).not.toBe('')
  await choose({ url: '', type: 4 })
  await expect.poll(() => page('frames.length')).toBe(0)
})

test('the personal centre survives its closing; the add-article dialog dims its parent meanwhile', async () => {
  await ask('personalCenter')
  await expect.poll(shown).toEqual(['main', 'personal-center'])
  find('personal-center')?.close()
  await expect.poll(shown).toEqual(['main'])
  const told = [['notify_person', { event: 'refresh-user-info' }], ['close-person-window']]
  await expect.poll(() => heard('personal-center')).toEqual(told)

  await ask('addArticle')
  await expect.poll(() => heard('main')).toEqual([['show-add-article-mask']])
  find('add-article')?.close()
  await expect.poll(() => heard('main')).toEqual([['show-add-article-mask'], ['hide-add-article-mask']])
})

test('a list pinned to the desktop comes back to its place with the next login', async () => {
  const ask = (event: string) =>
    find('main')?.evaluate(`shell.send('notify_desktop_note', { event: '${event}', localId: 'a' })`)
  const labels = () => buildMenu().flatMap((item) => ('label' in item ? [item.label] : []))
  const plain = labels()
  await desktopNoteManager.login('7')
  await ask('add')
  await expect.poll(() => heard('desktop-note')).toEqual([['notify_msg', { event: 'update', dirId: 'a', top: true }]])
  expect(labels()).toHaveLength(plain.length + 2)
  const place = { x: 0, y: 40, width: 300, height: 260 }
  await find('desktop-note')?.setBounds(place)
  find('desktop-note')?.setAlwaysOnTop(false)
  const file = join(appFolders().cacheRoot, 'data', '7', 'desktop.json')
  await expect.poll(() => readFileSync(file, 'utf8')).toContain('"w":300')
  desktopNoteManager.logout()
  await expect.poll(shown).toEqual(['main'])
  expect(labels()).toEqual(plain)

  await desktopNoteManager.login('7')
  expect(find('desktop-note')?.getBounds()).toEqual(place)
  expect(find('desktop-note')?.isAlwaysOnTop()).toBe(false)
  expect(find('main')?.focused).toBe(true)
  desktopNoteManager.showAll()
  await expect.poll(() => find('desktop-note')?.focused).toBe(true)

  find('desktop-note')?.close()
  await expect.poll(shown).toEqual(['main'])
  expect(labels()).toEqual(plain)
  await ask('add')
  await expect.poll(shown).toEqual(['main', 'desktop-note'])
  await ask('remove')
  await expect.poll(shown).toEqual(['main'])
  await desktopNoteManager.login('7')
  expect(shown()).toEqual(['main'])
})

test('a link into the program opens its item in the main window; for a mail address the user is asked', async () => {
  await ask('customPrev')
  await expect.poll(() => find('custom-prev')?.visible).toBe(true)
  await find('custom-prev')?.evaluate(`open('strivo://thing/42?x=1'); 1`)
  const data = { id: '42', url: 'strivo://thing/42?x=1' }
  await expect.poll(() => heard('main')).toEqual([['notify_main', { event: 'open-thing__detail', data }]])
  await find('custom-prev')?.evaluate(`location.href = 'mailto:me@example.org'; 1`)
  const question = () => find('custom-prev')?.evaluate(`document.querySelector('dialog')?.innerText`)
  await expect.poll(question).toContain('即将打开链接，mailto:me@example.org')
  await find('custom-prev')?.evaluate(`document.querySelector('dialog button').click()`)
})

test.skipIf(process.platform !== 'linux')(
  'where no program takes a link or a folder, the user gets its address once',
  async () => {
    writeFileSync(join(folder, 'xdg-open'), '#!/bin/sh\nexit 3\n', { mode: 0o755 })
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
    onTestFinished(() => void vi.unstubAllEnvs())
    await find('main')?.evaluate(`location.href = 'https://example.org/help'; 1`)
    const notice = () => find('main')?.evaluate(`document.querySelector('dialog')?.innerText`)
    await expect.poll(notice).toContain('https://example.org/help')
    await find('main')?.evaluate(`document.querySelector('dialog button').click()`)

    // and no program shows a folder: two clicks bring one notice
    const clicks = [1, 2].map(() => showInFolderOrTell('/notes/a.pdf', find('main')))
    await Promise.race(clicks)
    await expect.poll(notice).toContain('/notes/a.pdf')
    expect(await find('main')?.evaluate(`document.querySelectorAll('dialog').length`)).toBe(1)
    await find('main')?.evaluate(`document.querySelector('dialog button').click()`)
    await Promise.all(clicks)
  },
)

test('the login window says when a login has run out, and stays when all others go', async () => {
  await loginWindow.show(1)
  expect(await heard('login')).toEqual([['token-outdate']])
  await loginWindow.show(1) // the next one runs out before the window has gone
  await expect.poll(() => heard('login')).toEqual([['token-outdate'], ['token-outdate']])
  closeAllWindow(true)
  await expect.poll(shown).toEqual(['login'])
})

test('only the assistant in the main window may ask for the microphone', async () => {
  const ask = `navigator.mediaDevices.getUserMedia({ audio: true }).then(() => 'granted', ({ name }) => name)`
  expect(await find('main')?.evaluate(ask)).toBe('NotAllowedError')
  await find('main')?.evaluate(`location.hash = '#/layout/mentra?x=1'`)
  expect(await find('main')?.evaluate(ask)).not.toBe('NotAllowedError')
})

test('the main window tells its page of shortcuts, and comes back as it was, but never too small or out of reach', async () => {
  const [main] = shell.windows
  await main?.input.press('s', ['control'])
  await expect.poll(() => heard('main')).toEqual([['keydown', { key: 'S' }]])
  expect(main?.getBounds()).toMatchObject({ width: 1180, height: 700 })
  await main?.setBounds({ x: 40, y: 60, width: 1500, height: 800 })
  main?.setFullScreen(true)
  await expect.poll(() => main?.getBounds().x).not.toBe(40)
  mainWindow.destroy()
  await expect.poll(() => mainWindow.exist()).toBe(false)
  const info = join(folder, 'strivo', 'window_info')
  expect(JSON.parse(readFileSync(info, 'utf8'))).toEqual({ maxed: false, w: 1500, h: 800, x: 40, y: 60 })
  await mainWindow.show()
  expect(find('main')?.getBounds()).toEqual({ x: 40, y: 60, width: 1500, height: 800 })
  mainWindow.destroy()
  await expect.poll(() => mainWindow.exist()).toBe(false)
  writeFileSync(info, JSON.stringify({ maxed: false, w: 2500, h: 100, x: 40, y: 60 }))
  await mainWindow.show()
  expect(find('main')?.getBounds()).toEqual({ x: 0, y: 190, width: 1920, height: 700 })
})
