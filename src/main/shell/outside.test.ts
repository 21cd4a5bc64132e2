/** What comes from the internet: pages that a window shows, and hosts that the program's pages speak to. */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import type { Session } from './cdp.ts'
import { Shell } from './shell.ts'
import type { ShellWindow } from './window.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'shell-'))
const secret = join(folder, 'secret.txt')
const pages = join(folder, 'pages')
let shell: Shell
let origin: string
let window: ShellWindow

/** An address at which nothing listens. */
const NOBODY = 'http://127.0.0.1:9'

/** A page that tries everything; its findings end up in `found`. */
const CURIOUS = `<!doctype html><title>article</title><a id=link href="/next">next</a>
<a id=blank href="/new" target=_blank>new</a><iframe src="/inner"></iframe><script>
const found = { bridge: typeof shell + typeof host + typeof __shell + typeof __shell_receive }
try { found.top = typeof top.shell } catch (error) { found.top = error.name }
try { found.popup = !!window.open('https://popup.invalid/') } catch (error) { found.popup = error.name }
const tries = {
  file: () => fetch('file://${secret}').then((answer) => answer.text()),
  scheme: () => new Promise((resolve, reject) => {
    Object.assign(new Image(), { onload: resolve, onerror: () => reject({ name: 'refused' }),
      src: 'strivo-current-note-resource://image?noteId=1&objectName=a.png' })
  }),
  main: () => fetch('http://shell.invalid/', { method: 'POST', body: 'x' }),
  relay: () => fetch('/api').then((answer) => answer.text()),
  camera: () => navigator.mediaDevices.getUserMedia({ video: true }),
  notices: () => Notification.requestPermission(),
  storage: () => navigator.storage.persist(),
  fonts: () => queryLocalFonts(),
  screens: () => getScreenDetails(),
}
for (const name in tries) {
  found[name] = 'waits'
  Promise.resolve().then(tries[name]).then((value) => found[name] = 'got ' + value, (error) => found[name] = error.name)
}
try { top.location = 'https://elsewhere.invalid/' } catch (error) { found.leave = error.name }
</script>`

const site = createServer((incoming, answer) => void serve(incoming).then((body) => answer.end(body)))
site.on('request', (incoming, answer) => {
  const type = incoming.url?.endsWith('.bin') ? 'application/octet-stream' : 'text/html'
  answer.setHeader('content-type', incoming.url === '/api' ? 'text/plain' : type)
  answer.setHeader('x-frame-options', 'DENY')
  answer.setHeader('content-security-policy', `frame-ancestors 'none'`)
  // the browser takes nothing less for the beginning of a file
  if (incoming.url === '/endless.bin') answer.write(' '.repeat(5000))
})

async function serve(incoming: IncomingMessage): Promise<string> {
  if (incoming.url === '/article') return CURIOUS
  if (incoming.url === '/inner') return '<p>inner</p>'
  if (incoming.url === '/endless.bin') return new Promise(() => {})
  return [incoming.method, incoming.headers['x-sign'], incoming.headers.origin, await text(incoming)].join()
}

beforeAll(async () => {
  mkdirSync(pages)
  writeFileSync(secret, 'secret')
  writeFileSync(join(pages, 'plain.html'), '<!doctype html><title>Plain</title><body>')
  site.listen(0, '127.0.0.1')
  await once(site, 'listening')
  origin = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
  shell = await Shell.start({
    profile: join(folder, 'profile'),
    pages,
    headless: true,
    async pickFiles({ kind, defaultPath = '' }) {
      if (kind !== 'save') throw new Error('需要安装 zenity')
      return [join(folder, basename(defaultPath))]
    },
    flags: ['--use-fake-device-for-media-stream'],
  })
  shell.serve('strivo-current-note-resource:', async () => ({ type: 'image/svg+xml', body: '<svg/>' }))
  shell.relay(origin)
  shell.relay(NOBODY)
  window = await shell.open({ page: 'plain.html', bridge: `host.publish('shell', { invoke: host.invoke })` })
  if (window.loading) await once(window, 'did-finish-load')
})

afterAll(async () => {
  await shell?.quit()
  site.close()
  await removeFolder(folder)
})

async function frameOf(url: string): Promise<Session> {
  return vi.waitFor(async () => {
    const { targetInfos } = await shell.browser.root.send('Target.getTargets', { filter: [{ type: 'iframe' }] })
    const frame = targetInfos.find((target) => target.url === url)
    if (!frame) throw new Error(`no frame of its own for ${url}`)
    return shell.browser.attach(frame.targetId)
  })
}

/** Closes it, too. */
async function readNotice(text: string): Promise<void> {
  const notice = await vi.waitFor(async () => {
    for (const one of shell.windows)
      if (String(await one.evaluate(`document.querySelector('dialog')?.textContent`)).includes(text)) return one
    throw new Error(`nobody heard: ${text}`)
  })
  await notice.evaluate(`document.querySelector('dialog button').click()`)
}

test('an outside page shows although it forbids frames, and reaches nothing of the program', async () => {
  const left: string[] = []
  for (const event of ['view-navigate', 'view-refused', 'will-navigate', 'new-window'] as const) {
    window.on(event, (...told: string[]) => left.push(`${event} ${told.join(' ')}`))
  }
  await window.setView(`${origin}/article`)
  const frame = await frameOf(`${origin}/article`)
  const read = async (expression: string) =>
    (await frame.send('Runtime.evaluate', { expression, returnByValue: true, userGesture: true })).result.value
  await vi.waitFor(async () => expect(await read('Object.values(found)')).not.toContain('waits'))
  expect(await read('found')).toEqual({
    bridge: 'undefined'.repeat(4),
    top: 'SecurityError',
    popup: false,
    file: 'TypeError',
    scheme: 'refused',
    main: 'TypeError',
    relay: 'got GET,,,',
    camera: 'NotAllowedError',
    notices: 'got denied',
    storage: 'got false',
    fonts: 'SecurityError',
    screens: 'NotAllowedError',
    leave: 'SecurityError',
  })
  await vi.waitFor(() => {
    expect(left.splice(0).toSorted()).toEqual(['view-navigate https://popup.invalid/', 'view-refused media camera'])
  })

  await read(`Object.assign(document.createElement('a'), { href: 'file:///etc/hostname', download: '' }).click()`)
  await vi.waitFor(() => expect(left.splice(0)).toEqual(['view-refused file file:///etc/hostname']))
  await read('link.click()')
  await vi.waitFor(() => expect(left).toEqual([`view-navigate ${origin}/next`]))
  // the browser drops a click that comes while it still gives the last one up
  await vi.waitFor(async () => {
    await read('blank.click()')
    expect(left).toContain(`view-navigate ${origin}/new`)
  })
  await read(`link.href = 'mailto:a@b.example'; link.click(); open('other-program://c')`)
  await vi.waitFor(() => expect(left).toContain('view-navigate mailto:a@b.example'))
  await vi.waitFor(() => expect(left).toContain('view-navigate other-program://c'))
  expect(await read('document.title')).toBe('article')
  expect(shell.windows.size).toBe(1)

  await read(`Object.assign(document.createElement('a'), { href: '/api', download: '文 章.txt' }).click()`)
  await vi.waitFor(() => expect(readFileSync(join(folder, '文 章.txt'), 'utf8')).toContain('GET'))
  // as good as a file that another program keeps open
  mkdirSync(join(folder, '占用.txt'))
  await read(`Object.assign(document.createElement('a'), { href: '/api', download: '占用.txt' }).click()`)
  await readNotice('“占用.txt”没有保存')

  expect((await window.captureView())?.subarray(1, 4).toString()).toBe('PNG')
  await window.setViewVisible(false)
  expect(await window.captureView()).toBeUndefined()
  await window.setView(null)
})

test('an outside page asks where to save a file only when somebody uses it, or when it is one', async () => {
  const refused = new Promise<void>((resolve) => {
    shell.browser.root.on('Browser.downloadProgress', ({ state }) => state === 'canceled' && resolve())
  })
  await window.setView(`${origin}/inner`)
  const frame = await frameOf(`${origin}/inner`)
  const save = async (href: string, userGesture: boolean) => {
    const expression = `Object.assign(document.createElement('a'), { href: '${href}', download: '' }).click()`
    await frame.send('Runtime.evaluate', { expression, userGesture })
  }
  await save('/endless.bin', false)
  await refused
  await save('/asked.bin', true)
  await vi.waitFor(() => expect(readdirSync(folder)).toContain('asked.bin'))
  await window.setView(`${origin}/ordered.bin`)
  await vi.waitFor(() => expect(readdirSync(folder)).toContain('ordered.bin'))
  await window.setView(null)
})

test('an outside page that may be left goes where its links lead, also those for new windows', async () => {
  const states: string[] = []
  const note = (state: string) => states.push(state)
  window.on('view-state', note)
  await window.setView(`${origin}/inner`, { follows: true })
  const frame = await frameOf(`${origin}/inner`)
  await vi.waitFor(() => expect(states.splice(0)).toEqual(['loading', 'shown']))
  await frame.send('Runtime.evaluate', { expression: `open('/new')` })
  await frameOf(`${origin}/new`)
  expect(states.splice(0)).toEqual(['loading', 'shown'])
  await window.setView(NOBODY, { follows: true })
  await vi.waitFor(() => expect(states).toEqual(['loading', 'failed']))
  window.off('view-state', note)
  await window.setView(null)
})

test.each([
  ['a script', 'javascript:void top.shell'],
  ['a file', `file://${pages}/plain.html`],
])('%s is not shown as an outside page: it would reach the bridge', async (_case, url) => {
  await expect(window.setView(url)).rejects.toThrow('Not a web page')
  expect(await window.evaluate('frames.length')).toBe(0)
})

test('the browser asks for nothing but what its pages ask for', async () => {
  const asked: string[] = []
  const proxy = createServer((incoming, answer) => void answer.end(String(asked.push(incoming.url ?? ''))))
  proxy.on('connect', (incoming, socket) => void socket.end(String(asked.push(incoming.url ?? ''))))
  await once(proxy.listen(0, '127.0.0.1'), 'listening')
  const flags = [`--proxy-server=127.0.0.1:${(proxy.address() as AddressInfo).port}`]
  const quiet = await Shell.start({ profile: join(folder, 'quiet'), pages, headless: true, flags })
  onTestFinished(async () => {
    await quiet.quit()
    proxy.close()
  })
  const page = await quiet.open({ page: 'plain.html' })
  if (page.loading) await once(page, 'did-finish-load')
  await page.evaluate(`fetch('http://site.invalid/', { mode: 'no-cors' }).then(() => 1)`)
  expect(asked).toEqual(['http://site.invalid/'])
})

test('own pages speak to a relayed host that sends no CORS headers', async () => {
  const answer = await window.evaluate(`fetch('${origin}/api', {
    method: 'PUT', headers: { 'x-sign': 's', 'content-type': 'application/json' }, body: '{"a":"墨"}',
  }).then((answer) => answer.text())`)
  expect(answer).toBe('PUT,s,,{"a":"墨"}')
  const upload = await window.evaluate(`{
    const form = new FormData()
    form.append('file', new Blob(['content']), 'a.txt')
    fetch('${origin}/api', { method: 'POST', body: form }).then((answer) => answer.text())
  }`)
  expect(upload).toContain('content')
  const failure = await window.evaluate(`fetch('${NOBODY}/api').catch((error) => error.name)`)
  expect(failure).toBe('TypeError')
})

test('a file dialog that cannot be shown counts as cancelled, and the user hears why', async () => {
  expect(await shell.pickFiles({ kind: 'folder', isMultiple: false })).toEqual([])
  await readNotice('需要安装 zenity')
})
