import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createVoiceDictationSession, type DictationSessionOptions, type DictationState } from './dictation_session.ts'
import type { DictationSocketOptions } from './dictation_socket.ts'

/** A microphone in which somebody whistles. */
const rooms: AudioContext[] = []
function whistle(): MediaStream {
  const room = new AudioContext()
  rooms.push(room)
  const end = room.createMediaStreamDestination()
  const tone = room.createOscillator()
  tone.connect(end)
  tone.start()
  return end.stream
}
// a page makes no sound before the user has touched it
beforeAll(() => userEvent.click(document.body))
afterEach(async () => {
  for (const room of rooms.splice(0)) await room.close()
})

function dictate(getUserMedia: () => Promise<MediaStream>, more: Partial<DictationSessionOptions> = {}) {
  const states: DictationState[] = []
  const countdowns = new Set<number>()
  const errors: string[] = []
  const stops: object[] = []
  let frames = 0
  let service: DictationSocketOptions | undefined
  const session = createVoiceDictationSession({
    onStatus: (state) => states.push(state),
    onCountdown: (seconds) => countdowns.add(seconds),
    onTranscript: () => {},
    onError: (text) => errors.push(text),
    mediaDevices: { getUserMedia },
    adapterFactory(options) {
      service = options
      return {
        start: async () => {},
        appendAudioChunk: (samples) => void (frames += Number(samples.some((sample) => Math.abs(sample) > 1000))),
        stop: async (plan) => void stops.push(plan),
        cleanup: () => {},
      }
    },
    ...more,
  })
  return { session, states, countdowns, errors, stops, frames: () => frames, service: () => service }
}

test('sound flows until the time is up, which is told; then the microphone is closed', async () => {
  const stream = whistle()
  const { session, states, countdowns, stops, frames } = dictate(async () => stream, { longestMs: 2000 })
  await session.start()
  await vi.waitFor(() => expect(frames()).toBeGreaterThan(5))
  await vi.waitFor(() => expect(session.getStatus()).toBe('idle'))
  expect(countdowns.size).toBeGreaterThan(1)
  expect(stops).toEqual([{ sendFinalFrame: true, drainTimeoutMs: 0, flushTimeoutMs: 250 }])
  expect(states).toEqual(['requesting-permission', 'connecting', 'recording', 'stopping', 'idle'])
  expect(stream.getTracks().map(({ readyState }) => readyState)).toEqual(['ended'])
})

test('a microphone that is allowed only after the stop is closed at once, and disturbs no later dictation', async () => {
  const [late, next] = [whistle(), whistle()]
  const allowed = Promise.withResolvers<MediaStream>()
  const streams = [allowed.promise, Promise.resolve(next)]
  const { session } = dictate(() => streams.shift() ?? allowed.promise)
  const first = session.start()
  await session.stop()
  await session.start()
  allowed.resolve(late)
  await first
  expect([late, next].map((stream) => stream.getTracks()[0]?.readyState)).toEqual(['ended', 'live'])
  expect(session.getStatus()).toBe('recording')
  await session.stop('unmount')
  expect(next.getTracks()[0]?.readyState).toBe('ended')
})

test('a failing service ends it with one message; without a microphone the message says so', async () => {
  const stream = whistle()
  const { session, errors, service } = dictate(async () => stream)
  await session.start()
  service()?.onError('听写连接已断开')
  service()?.onError('听写连接已断开')
  await vi.waitFor(() => expect(session.getStatus()).toBe('error'))
  expect([errors, stream.getTracks()[0]?.readyState]).toEqual([['听写连接已断开'], 'ended'])

  const missing = dictate(async () => Promise.reject(new DOMException('Requested device not found', 'NotFoundError')))
  await missing.session.start()
  expect([missing.errors, missing.session.getStatus()]).toEqual([['未检测到录音设备，请检查麦克风是否连接'], 'error'])
})
