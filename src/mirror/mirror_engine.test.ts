/** On addresses of this computer's own network only: nothing that a cast sends may leave it. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { frame, Notebook } from '../../dev/notebook/notebook.ts'
import { UsbPrograms } from '../../dev/notebook/usb_programs.ts'
import { ATTEMPT_MS } from '../../dev/time_limits.ts'
import type { MirrorEvent } from '../base/mirror.ts'
import { isFrom } from './same_address.ts'
import { MirrorEngine, type MirrorEngineOptions } from './mirror_engine.ts'

/** The ports are fixed, so each run takes addresses of its own. */
const network = `127.${1 + (process.pid % 250)}.${Math.floor(Math.random() * 250)}`
const COMPUTER = `${network}.1`
const NOTEBOOK = `${network}.2`
const STRANGER = `${network}.3`

const picture = (mark: number) => {
  const bytes = Buffer.alloc(5000, mark)
  bytes.set([0xff, 0xd8, 0xff, 0xda, 0, 2])
  bytes.set([0xff, 0xd9], 4998)
  return bytes
}

let folder: string
let engine: MirrorEngine
let events: MirrorEvent[]
const notebooks: Notebook[] = []

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'mirror-'))
})
afterEach(async () => {
  await engine?.stop()
  for (const one of notebooks.splice(0)) one.close()
  rmSync(folder, { recursive: true })
})

async function startEngine(options: Partial<MirrorEngineOptions> = {}): Promise<void> {
  engine = new MirrorEngine({ usbFolder: folder, host: COMPUTER, broadcast: NOTEBOOK, ...options })
  events = []
  engine.on('event', (event) => events.push(event))
  await engine.start()
}

async function startNotebook(address = NOTEBOOK): Promise<Notebook> {
  const notebook = await Notebook.start(address, COMPUTER)
  notebooks.push(notebook)
  return notebook
}

const state = () => events.findLast((event) => event.kind === 'state')
const cast = () => state()?.cast ?? 0

/** What the page would show; undefined when the cast it belongs to is over. */
async function shown(after = 0, of = cast()): Promise<{ mark: number | undefined; number: number } | undefined> {
  const response = await fetch(`${state()?.stream}/${of}/picture/${after}`)
  if (!response.ok) return undefined
  return { mark: (await response.bytes())[100], number: Number(response.headers.get('x-picture')) }
}

test('a notebook finds the computer, casts, is drawn on, and ends', async () => {
  await startEngine()
  const notebook = await startNotebook()
  for (const junk of ['no JSON', '[]', 'null', '{"req":"startcast"}', '{"req":"magnify","data":null}'])
    notebook.send(junk)
  const versions = await Promise.all(
    [{ clientVersion: 1 }, { clientVersion: 5 }, {}].map((data) => notebook.ask('findsink', data, 42001)),
  )
  expect(versions.map(({ data }) => data?.['server_version'])).toEqual([1, 2, 2])
  expect(versions[0]?.data).toMatchObject({
    find_port: 40001,
    cmd_port: 42001,
    data_port_tcp: 43001,
    audio_port_tcp: 43003,
  })
  expect(cast()).toBe(0)

  expect((await notebook.ask('startcast', { clientVersion: 2 })).data).toMatchObject({
    data_port_ready: true,
    data_port: 43001,
  })
  const frames = await notebook.openFrames()
  frames.write(frame(2, picture(1)))
  expect(await shown()).toMatchObject({ mark: 1 })
  engine.touch({ x: 10.5, y: 20, evt: 0 })
  await vi.waitFor(() =>
    expect(notebook.heard.at(-1)).toEqual({ id: 1000, req: 'touch', data: { x: 10.5, y: 20, evt: 0 } }),
  )
  notebook.send({ req: 'magnify', data: { y: 300, action: 1 } })
  await vi.waitFor(() => expect(events.at(-1)).toEqual({ kind: 'pen', y: 300, action: 1 }))

  const before = cast()
  await notebook.ask('stopcast')
  expect(cast()).toBe(0)
  expect(notebook.heard).toContainEqual({ id: '500000067', rsp: 'kickout' })
  await vi.waitFor(() => expect(frames.destroyed).toBe(true))
  expect(await shown(0, before)).toBeUndefined()
})

test('a slow page gets the newest picture, and only whole ones that show something', async () => {
  await startEngine()
  const notebook = await startNotebook()
  await notebook.ask('startcast', {})
  const frames = await notebook.openFrames()
  const first = shown()
  frames.write(picture(1))
  const { number = 0 } = (await first) ?? {}
  frames.write(Buffer.concat([picture(2), picture(3), picture(0x8a), picture(4).subarray(0, 4000)]))
  await vi.waitFor(async () => expect(await shown(number)).toMatchObject({ mark: 3 }))
})

test.each([
  ['10.0.0.5', 'IPv4', true],
  ['::ffff:10.0.0.5', 'IPv6', true],
  ['::ffff:a00:5', 'IPv6', true],
  ['10.0.0.55', 'IPv4', false],
  ['fe80::5', 'IPv6', false],
  [undefined, undefined, false],
])('a connection from %s is from 10.0.0.5: %s %s', (remoteAddress, remoteFamily, isSame) => {
  expect(isFrom({ remoteAddress, remoteFamily }, '10.0.0.5')).toBe(isSame)
})

test('nobody but the notebook that casts can draw, speak or end it', async () => {
  await startEngine()
  const [notebook, stranger] = [await startNotebook(), await startNotebook(STRANGER)]
  const tooEarly = await notebook.openFrames()
  await vi.waitFor(() => expect(tooEarly.destroyed).toBe(true))
  await notebook.ask('startcast', {})
  const connections = [await stranger.openFrames(), await stranger.openSound()]
  await vi.waitFor(() => expect(connections.every((one) => one.destroyed)).toBe(true))
  stranger.send({ id: 1, req: 'stopcast' })
  const frames = await notebook.openFrames()
  frames.write(picture(5))
  expect(await shown()).toMatchObject({ mark: 5 })

  // another one may take over, and then the first has no say
  await stranger.ask('startcast', {})
  await vi.waitFor(() => expect(frames.destroyed).toBe(true))
  notebook.send({ id: 1, req: 'stopcast' })
  await stranger.ask('keepalive')
  expect(cast()).toBe(2)
})

test('a notebook that says nothing for half a minute is given up', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await startEngine()
  const notebook = await startNotebook()
  await notebook.ask('startcast', {})
  vi.advanceTimersByTime(29_000)
  await notebook.ask('keepalive')
  vi.advanceTimersByTime(29_000)
  expect(cast()).toBe(1)
  vi.advanceTimersByTime(1000)
  expect(cast()).toBe(0)
  vi.useRealTimers()
  await vi.waitFor(() => expect(notebook.heard).toContainEqual({ id: '500000067', rsp: 'kickout' }))
})

test('a notebook that is plugged in casts at once, and unplugging it ends that', async () => {
  const usb = UsbPrograms.install(folder)
  await startEngine()
  await vi.waitFor(() => expect(usb.calls).toContain('-P 43301 devices'))
  await vi.waitFor(() => {
    usb.plug('PHONE7', 'KMRB1')
    return vi.waitFor(() => expect(usb.calls).toContain('START_CAST'), { timeout: ATTEMPT_MS })
  })
  expect(usb.calls).toContain(`-P 43301 -s KMRB1 reverse tcp:43002 tcp:43002
-P 43301 -s KMRB1 shell proxy am start-service -n com.corvane.slatebeam/.service.CastService -a com.corvane.Slatebeam.ADB.Remote.START_CAST
`)
  const notebook = await startNotebook()
  const cable = await notebook.openFrames(COMPUTER, 'usb')
  cable.write(picture(6))
  await vi.waitFor(() => expect(cast()).toBe(1))
  expect(await shown()).toMatchObject({ mark: 6 })
  cable.destroy()
  await vi.waitFor(() => expect(cast()).toBe(0))
})
