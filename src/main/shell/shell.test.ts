import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { Shell } from './shell.ts'
import type { ShellWindow } from './window.ts'
import type { WindowEvents, WindowOptions } from './window_options.ts'

const folder = mkdtempSync(join(tmpdir(), 'shell-'))
const pages = join(folder, 'pages')
const BRIDGE = `host.publish('shell', {
  invoke: host.invoke, sendSync: host.sendSync, send: host.send, on: host.on, pathForFile: host.pathForFile,
})`
let shell: Shell

beforeAll(async () => {
  mkdirSync(pages)
  page('plain', '<title>Plain</title><script>window.bridgeAtStart = typeof shell</script><p>text</p>')
  shell = await Shell.start({ profile: join(folder, 'profile'), pages, headless: true })
  shell.channels.handle('echo', (_event, ...args) => args)
  shell.channels.handle('fail', () => {
    throw new Error('坏了')
  })
}, 30_000)

afterEach(async () => {
  for (const window of shell.windows) {
    const closed = once(window, 'closed')
    window.destroy()
    await closed
  }
})

afterAll(async () => {
  await shell?.quit()
  rmSync(folder, { recursive: true, force: true })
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

test('a window without a screen keeps every state and tells every change', async () => {
  const window = await openLoaded()
  const seen = record(window, 'show', 'hide', 'focus', 'blur', 'minimize', 'restore', 'maximize', 'unmaximize')
  const changes: [() => void, keyof WindowEvents][] = [
    [() => window.show(), 'focus'],
    [() => window.maximize(), 'maximize'],
    [() => window.unmaximize(), 'unmaximize'],
    [() => window.minimize(), 'minimize'],
    [() => window.restore(), 'restore'],
    [() => window.hide(), 'blur'],
  ]
  for (const [change, event] of changes) {
    const told = once(window, event)
    change()
    await told
  }
  expect(seen).toEqual(['show', 'focus', 'maximize', 'unmaximize', 'minimize', 'restore', 'hide', 'blur'])

  const resized = once(window, 'resized')
  await window.setBounds({ x: 20, y: 30, width: 600 })
  await resized
  expect(window.getBounds()).toEqual({ x: 20, y: 30, width: 600, height: 500 })
  expect(await window.evaluate('innerWidth')).toBe(600)
})
