import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { type AddressInfo, createServer as createPipe } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'rolldown'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { pageBridge } from '../../../rolldown.config.ts'
import type { BridgeName } from '../../base/bridge_types.ts'
import { saveSession } from '../../base/node/session_store.ts'
import { msgAddHeader } from '../../base/node/message_channels/message_frame.ts'
import { Shell } from '../shell/shell.ts'
import { INLINE_SCRIPTS } from '../shell/test_programs.ts'
import type { ShellWindow } from '../shell/window.ts'
import { announceToBridges, registerBridge } from './index.ts'
import { bridgeScript } from './script.ts'
import type { BridgeServices } from './services.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'page-bridge-'))
const script = join(folder, 'bridge.js')
const opened: string[] = []
let services: BridgeServices
let page: ShellWindow
let transferPort = 0

beforeAll(async () => {
  process.env.APPDATA = join(folder, 'data')
  process.env.STRIVO_TEMP = folder
  mkdirSync(join(folder, 'pages'))
  await build({ ...pageBridge, output: { ...pageBridge.output, file: script } })
  writeFileSync(
    join(folder, 'pages', 'page.html'),
    `<!doctype html><script>
      first = Object.fromEntries(['shell', 'main', 'docuTransfer', 'loginBridge', 'personalBridge', 'export']
        .filter((name) => globalThis[name]).map((name) => [name, Object.keys(globalThis[name])]))
    </script><p>text</p>`,
  )
  const shell = await Shell.start({
    profile: join(folder, 'profile'),
    pages: join(folder, 'pages'),
    policies: INLINE_SCRIPTS,
    headless: true,
  })
  services = {
    shell,
    programFolder: join(import.meta.dirname, '..', '..', 'page_bridge'),
    corePort: () => 46590,
    fontSize: () => 'large',
    isAssistantBlocked: () => true,
    openOutside: async (url) => void opened.push(url),
    showInFolder: async (path) => void opened.push(path),
    fetch,
    unsavedTexts: async (userId) => ({ [`unsent_question_${userId}`]: '还没问完', [`unsent_station_${userId}`]: '' }),
    transferAccess: () => ({ endpoint: { host: '127.0.0.1', port: transferPort }, token: 'transfer-token' }),
  }
  registerBridge(services)
  page = await open('main_api')
})

afterAll(async () => {
  await services?.shell.quit()
  await removeFolder(folder)
})

async function open(name: BridgeName): Promise<ShellWindow> {
  const window = await services.shell.open({ page: 'page.html', bridge: bridgeScript(script, name) })
  if (window.loading) await once(window, 'did-finish-load')
  return window
}

const COMMON = `logger qs encrypt networkInterfaces getDeviceName
  close hide show toggleMax maximize unmaximize minimize top untop setTitle setSize isMaximized getSize
  showItemInFolderKeepOpen send invoke on removeIPCListener removeAllIPCListeners signCoreRequest exitApp
  versions isMac isWin isWin7 isDev isMas isLinux isHar isMentraDistributionBlocked port updatePKGName appData
  cachePath opencodeDataPath logMkdirPath tempPath updaterInstallLogPath pkgPath allLogPath zipLogPath imagePath
  getPathForFile cacheJoin basename dirname extname parse getCachePath getDirname bookPath existsSync
  existsFolderSync statSync readFileSync readFile readTextFile saveTextFile readFileMd5 copyFile fileStatuses fileTimes writeThumbnail md5Encrypt fileToBase64 createReadStream writeFileSync
  writeImgSync writeImgBufferSync mkdirs renameSync copyFileSync unlinkSync deleteFile readonlySync getMatchingFiles
  getImageSize createBufferFromPath replaceImg downloadFile getZipCache yazlzip
  openExternal openPath showItemInFolder`
const DIALOGS = 'commonUploadFun commonDownLoadFun saveDialogSync showOpenDialog showMessageBox'
const ANALYTICS = 'idataInit setVexoCollector'
const SWITCH = 'getMentraVidiFeatureConfigSync getMentraVidiFeatureConfig saveMentraVidiFeatureConfig'
const CLIPBOARD = 'clipboard readImageToPNG readImageFromBase64 readImageToPNGPath getClipboardFile'
const BRIDGES: Record<BridgeName, Record<string, string>> = {
  common_api: { shell: 'contextMenu' },
  main_api: {
    shell: `${DIALOGS} ${ANALYTICS} ${CLIPBOARD} getLanguage getLocale transfer cancel`,
    main: `emitEvent onEvent offAllEvent getVersion chooseSaveFolder contextMenu previewImageRich previewImageMixture
      previewImageComplex ${SWITCH}`,
    docuTransfer: 'docuPath contextMenu decryption',
  },
  login_api: { shell: `${DIALOGS} ${ANALYTICS}`, loginBridge: 'saveUserInfo' },
  personal_api: { shell: `${DIALOGS} ${ANALYTICS}`, personalBridge: `autorun getFonts cleanCacheDocument ${SWITCH}` },
  export_api: { shell: `${DIALOGS} ${ANALYTICS}`, export: 'export exportCopy cancel' },
  preview_api: { shell: `${DIALOGS} docuPath contextMenu` },
  reader_api: { shell: 'getFonts contextMenu' },
  desktop_note_api: { shell: '' },
  canvas_api: { shell: '' },
}

test.each(Object.entries(BRIDGES))('%s is complete before the first page script', async (name, expected) => {
  const window = await open(name as BridgeName)
  const first = (await window.evaluate('first')) as Record<string, string[]>
  const wanted = { ...expected, shell: `${COMMON} ${expected.shell}` }
  expect(Object.keys(first).toSorted()).toEqual(Object.keys(wanted).toSorted())
  for (const [object, members] of Object.entries(wanted)) {
    expect(first[object]).toEqual(expect.arrayContaining(members.split(/\s+/).filter(Boolean)))
  }
  window.destroy()
})

test('a page knows its program: folders, flags, port, text size and fonts', async () => {
  const read = `[shell.cachePath, shell.bookPath(), shell.port(), shell.isWin && shell.isLinux, shell.getLocale(),
    document.documentElement.dataset.fontSize]`
  const cache = join(folder, 'data', 'strivo')
  expect(await page.evaluate(read)).toEqual([cache, join(cache, 'books'), 46590, true, 'zh', 'large'])
  announceToBridges(services, { port: 46601 })
  await expect.poll(() => page.evaluate('shell.port()')).toBe(46601)
  const reader = await open('reader_api')
  expect(await reader.evaluate('shell.getFonts()')).toEqual(expect.arrayContaining([expect.any(String)]))
})

test('a page works with files', async () => {
  const result = await page.evaluate(`(async () => {
    const at = (...names) => shell.cacheJoin([${JSON.stringify(folder)}, 'files', ...names])
    shell.writeFileSync(at('a', '墨.txt'), '墨笺 text')
    await shell.copyFile(at('a', '墨.txt'), at('c', '墨.txt'))
    shell.copyFileSync(at('c', '墨.txt'), at('b', 'copy.txt'))
    shell.renameSync(at('a', '墨.txt'), at('a', 'new.txt'))
    await shell.writeImgBufferSync(at('big.bin'), new Uint8Array(3e6).fill(7))
    let bytes = 0
    for await (const piece of shell.createReadStream(at('big.bin'))) bytes += piece.length
    const deleted = await new Promise((done) => shell.deleteFile(at('big.bin'), () => done('deleted'), done))
    const missing = await new Promise((done) => shell.deleteFile(at('big.bin'), done, (error) => done(error.message)))
    const raised = (() => { try { shell.statSync(at('none')) } catch (error) { return error.message } })()
    const unwritten = (() => { try { shell.writeFileSync(at('a', 'new.txt', 'in'), '') } catch { return true } })()
    return {
      unwritten, text: shell.readFileSync(at('b', 'copy.txt')), gone: shell.existsSync(at('a', '墨.txt')),
      isFile: shell.statSync(at('b', 'copy.txt')).isFile(), folder: shell.existsFolderSync(at('a')),
      kinds: (await shell.fileStatuses([at('b', 'copy.txt'), at('a'), at('none')])).map(({ kind }) => kind),
      md5: await shell.readFileMd5(at('a', 'new.txt')) === shell.md5Encrypt('墨笺 text'),
      names: await shell.getMatchingFiles(at('a'), /\\.TXT$/i), bytes, deleted, missing, raised,
      zipped: await shell.yazlzip([at('a', 'new.txt'), at('none')], at('log.zip')),
    }
  })()`)
  expect(result).toEqual({
    unwritten: true,
    text: '墨笺 text',
    gone: false,
    isFile: true,
    folder: true,
    kinds: ['file', 'folder', 'missing'],
    md5: true,
    names: ['new.txt'],
    bytes: 3e6,
    deleted: 'deleted',
    missing: expect.stringContaining('ENOENT') as string,
    raised: expect.stringContaining('ENOENT') as string,
    zipped: '压缩完成-----',
  })
  expect(
    readFileSync(join(folder, 'files', 'log.zip'))
      .subarray(0, 2)
      .toString(),
  ).toBe('PK')
})

test('only a good and whole answer becomes a downloaded file', async () => {
  const server = createServer((request, response) => {
    if (request.url === '/cut') {
      response.writeHead(200, { 'content-length': '100' }).write('half', () => response.destroy())
    } else response.writeHead(request.url === '/good' ? 200 : 404).end('body')
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const load = (address: string, name: string) =>
    page.evaluate(`shell.downloadFile({ download_url: ${JSON.stringify(address)}, id: 3,
      filepath: ${JSON.stringify(join(folder, name))} }).then((task) => task.id, (error) => error.message)`)
  const base = `http://127.0.0.1:${port}`
  expect(await load(`${base}/good`, 'good')).toBe(3)
  expect(await load(`${base}/missing`, 'missing')).toBe('下载失败: 404')
  expect(await load(`${base}/cut`, 'cut')).toEqual(expect.any(String))
  expect(await load('no address', 'none')).toMatch(/^错误: /)
  expect(['good', 'missing', 'cut', 'none'].filter((name) => existsSync(join(folder, name)))).toEqual(['good'])
  server.close()
})

test('secrets are protected at rest, and passwords travel in the form that the account service reads', async () => {
  const [stored, back, plain, lost, password] = (await page.evaluate(`[shell.protect('秘密'),
    shell.restore(shell.protect('秘密')), shell.restore('clear'), shell.restore(shell.protect('x').slice(0, -8)),
    shell.encrypt('')]`)) as string[]
  expect(stored).not.toContain('秘密')
  expect([back, plain, lost]).toEqual(['秘密', 'clear', ''])
  expect(password).toMatch(/^[0-9a-f]{16}$/)
})

test('an address leaves a page as it stands, but for the scheme that people leave out', async () => {
  await page.evaluate(`['mailto:a@b.c', 'example.com/a'].forEach((url) => shell.openExternal(url))`)
  await expect.poll(() => opened).toEqual(['mailto:a@b.c', 'http://example.com/a'])
})

test('a chosen item of a context menu runs its action in the page', async () => {
  const shown = once(services.shell, 'menu')
  await page.evaluate(`main.contextMenu([{ label: 'a', click() { chosen = 'a' } },
    { label: 'more', submenu: [{ type: 'separator' }, { label: 'b', click() { chosen = 'b' } }] }], { x: 5, y: 5 })`)
  const [{ items }] = (await shown) as [{ items: { submenu?: { click?: (event: object) => void }[] }[] }]
  items[1]?.submenu?.[1]?.click?.({})
  await expect.poll(() => page.evaluate('globalThis.chosen')).toBe('b')
})

test('replies of the transfer server reach the listeners of their own task', async () => {
  const commands: string[] = []
  const server = createPipe((socket) => {
    socket.on('data', (bytes) => {
      commands.push(bytes.toString())
      if (!bytes.toString().includes('removeTask')) return
      for (const id of [1, 2]) socket.write(msgAddHeader(JSON.stringify({ what: 'success', task: { id } })))
      socket.end()
    })
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  transferPort = (server.address() as AddressInfo).port
  await page.evaluate(`heard = []
    hear = (name) => [(text) => heard.push(name + JSON.parse(text).task.id), (error) => heard.push(name + ' end ' + error)]
    shell.transfer({ id: 1, type: 0 }, ...hear('a'))
    shell.transfer({ id: 2, type: 0 }, ...hear('b'))
    shell.transfer({ id: 3, type: 0 }, ...hear('c'))
    shell.cancel({ id: 1, removeTask: 1 }, ...hear('cancel'))`)
  await expect.poll(() => page.evaluate('heard')).toEqual(['a1', 'b2', 'c end undefined'])
  expect(commands.join('').match(/"token":"transfer-token"/g)).toHaveLength(4)
  server.close()
})

test('the login keeps the user, protected, and fetches the photo when it is missing or new', async () => {
  const photos: string[] = []
  const server = createServer((request, response) => {
    photos.push(request.url ?? '')
    response.end('photo')
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const login = await open('login_api')
  const photo = join(folder, 'data', 'strivo', 'users', '13800138000', 'header.png')
  const signIn = (path: string) =>
    login.evaluate(`loginBridge.saveUserInfo({ detail: { userId: 'u1', loginMobile: '13800138000', userToken: 'token-1',
      userPhoto: ${JSON.stringify(base + path)} } })`)
  await signIn('/a.png')
  await expect.poll(() => existsSync(photo)).toBe(true)
  await signIn('/a.png')
  await signIn('/b.png')
  await expect.poll(() => photos).toEqual(['/a.png', '/b.png'])
  expect(await login.evaluate('localStorage.userInfo')).not.toContain('token-1')
  server.close()
})

test('after a crash the main window finds who is signed in and what was typed, also where page storage is older', async () => {
  await page.evaluate(`localStorage.unsent_station_7 = 'sent meanwhile'`)
  await saveSession({ userId: '7', sn: 'sn-7', secret: '', token: '', userToken: 'token-7', refreshToken: 'refresh-7' })
  const main = await open('main_api')
  const found = `[JSON.parse(localStorage.userInfo).detail.userId, localStorage.unsent_question_7, localStorage.unsent_station_7]`
  expect(await main.evaluate(found)).toEqual(['7', '还没问完', null])
})
