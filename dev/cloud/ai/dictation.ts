/*
 * Hands out a WebSocket address over HTTP and then plays a fixed transcript over that socket. The
 * pace depends on how many audio frames have come in, not on what they contain. A message with
 * status 0 opens the dictation, status 1 carries sound and may earn the next segment, and anything
 * else ends it with a closing answer. Along the way the handler fills in the fields it gave to the
 * request log, so a reader of the log can tell whether real sound was sent.
 */
import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { fieldsOf } from '../../../src/base/is_record.ts'
import type { Routes } from '../server/call.ts'
import type { Faults } from '../server/faults.ts'
import type { RequestLog } from '../server/request_log.ts'

export const DICTATION_PATH = '/tavik-dictation/v2/iat'

const APP_ID = 'dev-dictation'
const PARAMS = { language: 'zh_cn', domain: 'iat', accent: 'mandarin' }
/** How much sound, in frames of 80 ms, each answer stands for. */
const FRAMES_PER_ANSWER = 6

/** What it hears in whatever is said. It corrects itself as the real service does: `replaces` names earlier segments. */
const HEARD: readonly { readonly sn: number; readonly text: string; readonly replaces?: readonly [number, number] }[] =
  [
    { sn: 1, text: '明天上五' },
    { sn: 2, text: '明天上午', replaces: [1, 1] },
    { sn: 3, text: '去济川桥，' },
    { sn: 4, text: '给守桥的阿公' },
    { sn: 5, text: '带两张照片。' },
  ]

/** Turns speech into text, without listening. */
export class Dictation {
  private readonly requests: RequestLog
  private readonly faults: Faults

  constructor(requests: RequestLog, faults: Faults) {
    this.requests = requests
    this.faults = faults
  }

  routes(): Routes {
    return {
      '/tavik-api/common/common/getDtvV2Url': ({ origin }) => ({
        appId: APP_ID,
        url: `${origin.replace(/^http/, 'ws')}${DICTATION_PATH}?authorization=${Date.now()}`,
        params: PARAMS,
      }),
    }
  }

  /** The fault `code` refuses, `cut` breaks off after the first words, `body` is sent in place of an answer. */
  connect(socket: WebSocket, { url: path = '' }: IncomingMessage): void {
    // Taken once, when the socket connects, so one fault governs the whole dictation.
    const fault = this.faults.take(DICTATION_PATH)
    const entry = { time: Date.now(), method: 'WS', path: path.split('?')[0] ?? '', userId: '', status: 101, code: 0 }
    // The message handler goes on writing to this same object after it is handed to the log.
    // Counts are kept as strings and parsed back for every frame.
    const heard = { business: '', frames: '0', loudest: '0', ended: '' }
    this.requests.add({ ...entry, fields: heard })
    const answer = (data: object) => socket.send(JSON.stringify({ code: 0, message: 'success', data }))
    socket.on('error', () => socket.terminate())
    socket.on('message', (message) => {
      const { common, business, data } = fieldsOf(JSON.parse(String(message as Buffer)))
      const { status, audio } = fieldsOf(data)
      if (status === 0) {
        heard.business = JSON.stringify(business)
        const isWrong = fieldsOf(common).app_id !== APP_ID
        if (fault?.body) socket.send(fault.body)
        if (fault?.code || isWrong)
          socket.send(
            JSON.stringify({ code: fault?.code ?? 10313, message: isWrong ? '应用不存在' : '听写额度已用完' }),
          )
      } else if (status === 1) {
        const frames = Number(heard.frames) + 1
        heard.frames = String(frames)
        heard.loudest = String(Math.max(Number(heard.loudest), loudnessOf(String(audio))))
        // Only whole multiples of six hit an index: frame 6 gives 0 and frame 12 gives 1, while
        // frame 7 gives about 0.17 and finds nothing. After frame 30 the list is used up and
        // further frames go unanswered.
        const next = HEARD[frames / FRAMES_PER_ANSWER - 1]
        if (next) answer({ status: 1, result: resultOf(next) })
        if (next && fault?.cut) socket.terminate()
      } else {
        heard.ended = 'true'
        answer({ status: 2, result: { sn: HEARD.length + 1, ls: true, ws: [] } })
      }
    })
  }
}

/**
 * Segment 2 becomes "rpl" with rg [1, 1], segment 3 becomes "apd" without rg. Each character is a
 * word of its own.
 */
const resultOf = ({ sn, text, replaces }: (typeof HEARD)[number]) => ({
  sn,
  pgs: replaces ? 'rpl' : 'apd',
  ...(replaces && { rg: replaces }),
  ls: false,
  ws: Array.from(text, (w) => ({ cw: [{ w }] })),
})

/** The largest sample, to tell silence from speech. */
function loudnessOf(audio: string): number {
  // Samples are read as signed 16-bit little-endian. The loop stops short of an odd last byte, on
  // which the read would throw, and empty audio yields 0.
  const bytes = Buffer.from(audio, 'base64')
  let loudest = 0
  for (let at = 0; at + 1 < bytes.length; at += 2) loudest = Math.max(loudest, Math.abs(bytes.readInt16LE(at)))
  return loudest
}
