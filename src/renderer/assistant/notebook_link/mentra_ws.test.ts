import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MentraWsMessage } from '../../../base/assistant/notebook_link.ts'
import { createOfficeBookWsAutostart } from './mentra_office_book_ws_autostart.ts'
import { MentraWsClient, MentraWsCloseCode } from './mentra_ws.ts'

/** A socket whose other end is this test. */
class Line extends EventTarget {
  readyState: number = WebSocket.CONNECTING
  readonly sent: string[] = []
  closedWith: unknown[] = []

  open(): void {
    this.readyState = WebSocket.OPEN
    this.dispatchEvent(new Event('open'))
  }
  say(frame: unknown): void {
    this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(frame) }))
  }
  send(text: string): void {
    if (this.readyState !== WebSocket.OPEN) throw new Error('not open')
    this.sent.push(text)
  }
  close(...reason: unknown[]): void {
    this.readyState = WebSocket.CLOSING
    this.closedWith = reason
  }
  end(code = 1006): void {
    this.readyState = WebSocket.CLOSED
    this.dispatchEvent(new CloseEvent('close', { code }))
  }
}

const IDENTITY = { userId: 'u1', sn: '' }
let lines: Line[]
let isSwitchedOn: boolean
let client: MentraWsClient

beforeEach(() => {
  vi.useFakeTimers()
  lines = []
  isSwitchedOn = true
  client = new MentraWsClient({
    buildUrl: () => 'ws://gateway',
    openSocket() {
      const line = new Line()
      lines.push(line)
      return line as unknown as WebSocket
    },
    isSwitchedOn: () => isSwitchedOn,
    log: () => undefined,
  })
})
afterEach(() => vi.useRealTimers())

const answer = (chatId: string): MentraWsMessage => ({
  code: '0',
  type: '2',
  data: { chatId },
  status: '2',
  message: '',
})
const chats = (line: Line | undefined) => line?.sent.map((text) => (JSON.parse(text) as MentraWsMessage).data?.chatId)

test('what is written while the link is down goes out in order, the newest 80 at most, over one socket', () => {
  expect(client.send(answer('early'))).toBe(false)
  client.connect(IDENTITY)
  lines[0]?.open()
  lines[0]?.end()
  for (let count = 0; count < 81; count++) expect(client.send(answer(`c${count}`))).toBe(true)
  client.connect(IDENTITY)
  expect(lines).toHaveLength(2)
  lines[1]?.open()
  expect(chats(lines[0])).toEqual(['early'])
  expect(chats(lines[1])).toEqual(Array.from({ length: 80 }, (_none, place) => `c${place + 1}`))
})

test('a socket that does not open is replaced, and its late end leaves the new one alone', () => {
  client.connect(IDENTITY)
  vi.advanceTimersByTime(10_000)
  expect(lines).toHaveLength(2)
  lines[1]?.open()
  lines[0]?.end()
  expect(client.getStatus()).toBe('open')
  vi.advanceTimersByTime(30_000)
  expect(lines[1]?.sent).toEqual(['{"code":"0","type":"5","status":"2","message":"心跳"}'])
  expect(lines).toHaveLength(2)
})

test.each(['-7', -7])('code %j puts the link offline, until it is forced', (code) => {
  client.connect(IDENTITY)
  lines[0]?.open()
  lines[0]?.say({ code: '' })
  expect(client.getStatus()).toBe('open')
  lines[0]?.say({ code })
  lines[0]?.end()
  vi.advanceTimersByTime(60_000)
  expect([lines[0]?.closedWith, client.getStatus()]).toEqual([MentraWsCloseCode.kicked, 'kicked'])
  expect([client.send(answer('c')), client.connect(IDENTITY), lines.length]).toEqual([false, false, 1])
  expect([client.connect(IDENTITY, { force: true }), lines.length]).toEqual([true, 2])
})

test('switched off in another window, the link ends with its next heartbeat', () => {
  client.connect(IDENTITY)
  lines[0]?.open()
  isSwitchedOn = false
  vi.advanceTimersByTime(30_000)
  expect(lines[0]?.closedWith).toEqual(MentraWsCloseCode.switchedOff)
  vi.advanceTimersByTime(60_000)
  expect(lines).toHaveLength(1)
})

test('the link follows notebook, switch and network, and drops the answer of an older check', async () => {
  const checks: PromiseWithResolvers<boolean>[] = []
  let isOnline = true
  let isFeatureOn = true
  let changeSwitch = (_change: { enabled: boolean }) => {}
  let changeFeature = changeSwitch
  const link = createOfficeBookWsAutostart({
    client,
    identity: () => IDENTITY,
    isOnline: () => isOnline,
    isFeatureOn: () => isFeatureOn,
    watchFeature(listener) {
      changeFeature = listener
      return () => undefined
    },
    isSwitchedOn: () => isSwitchedOn,
    watchSwitch(listener) {
      changeSwitch = listener
      return () => undefined
    },
    needsLink() {
      const check = Promise.withResolvers<boolean>()
      checks.push(check)
      return check.promise
    },
  })
  const answerCheck = async (place: number, needsLink: boolean) => {
    checks[place]?.resolve(needsLink)
    await vi.advanceTimersByTimeAsync(0)
    return [link.getOfficeBookWsState().deviceState, lines.length]
  }
  link.startOfficeBookWsAutostart()
  expect(await answerCheck(0, false)).toEqual(['unavailable', 0])
  link.startOfficeBookWsAutostart()
  dispatchEvent(new Event('online'))
  expect(await answerCheck(2, true)).toEqual(['available', 1])
  expect(await answerCheck(1, false)).toEqual(['available', 1])
  lines[0]?.open()

  isSwitchedOn = false
  changeSwitch({ enabled: false })
  expect([lines[0]?.closedWith, link.getOfficeBookWsState().deviceState]).toEqual([
    MentraWsCloseCode.switchedOff,
    'unavailable',
  ])
  isSwitchedOn = true
  changeSwitch({ enabled: true })
  expect(await answerCheck(3, true)).toEqual(['available', 2])
  lines[1]?.open()

  isOnline = false
  dispatchEvent(new Event('offline'))
  expect(lines[1]?.closedWith).toEqual(MentraWsCloseCode.networkOffline)
  client.send(answer('kept'))
  isOnline = true
  dispatchEvent(new Event('online'))
  await answerCheck(4, true)
  lines.at(-1)?.open()
  expect(chats(lines.at(-1))).toEqual(['kept'])

  isFeatureOn = false
  changeFeature({ enabled: false })
  expect(lines.at(-1)?.closedWith).toEqual(MentraWsCloseCode.featureOff)
  isFeatureOn = true
  changeFeature({ enabled: true })
  await answerCheck(5, true)
  lines.at(-1)?.open()
  link.stopOfficeBookWsAutostart()
  expect(lines.at(-1)?.closedWith).toEqual(MentraWsCloseCode.autostartStop)
})
