import { delay } from '../../../../base/async.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { FRAME_SAMPLES, SAMPLE_RATE } from './audio_capture.ts'
import { type DictationConfig, fetchDictationConfig } from './dictation_config.ts'
import { assembleDictationTranscript, type DictationTranscript } from './transcript.ts'

export interface DictationStopPlan {
  readonly sendFinalFrame: boolean
  /** How long the sound that still waits may take to leave. */
  readonly drainTimeoutMs: number
  /** How long to wait for the last words. */
  readonly flushTimeoutMs: number
}

export interface PerformanceReport {
  readonly stage: string
  readonly durationMs: number
  readonly detail?: object
}

export interface DictationSocketOptions {
  readonly onTranscript: (transcript: DictationTranscript) => void
  /** The service has heard the end. */
  readonly onFinal: () => void
  readonly onError: (text: string, detail?: unknown) => void
  readonly onPerformance?: (report: PerformanceReport) => void
  readonly fetchConfig?: () => Promise<DictationConfig>
}

/** What is sent, in this order: one start, the sound, one end. */
export interface DictationFrame {
  readonly common?: { readonly app_id: string }
  readonly business?: Readonly<Record<string, unknown>>
  readonly data: {
    readonly status: 0 | 1 | 2
    readonly format: string
    readonly encoding: 'raw'
    readonly audio?: string
  }
}

const FORMAT = { format: `audio/L16;rate=${SAMPLE_RATE}`, encoding: 'raw' } as const
const CONNECTION_FAILED = '听写 WebSocket 连接失败'
const SEND_INTERVAL_MS = 80
const PENDING_AUDIO_MS = 5000
const MAX_PENDING_FRAMES = Math.floor((PENDING_AUDIO_MS * SAMPLE_RATE) / 1000 / FRAME_SAMPLES)
/** Silence after which the service ends the speech. */
const END_OF_SPEECH_MS = 3000

/** One dictation's connection. Sound that comes before it is open waits, but never longer than some seconds. */
export class DictationSocketClient {
  private readonly options: DictationSocketOptions
  private readonly segments = new Map<number, string>()
  private readonly startedAt = performance.now()
  /** Settles when nothing more comes from the service. */
  private readonly ended = Promise.withResolvers<void>()
  private socket: WebSocket | undefined
  private queue: Int16Array[] = []
  private sending: Promise<void> | undefined
  private lastText = ''
  private isStopped = false
  private isEnded = false
  private hasSentAudio = false

  constructor(options: DictationSocketOptions) {
    this.options = options
  }

  async start(): Promise<void> {
    const { appId, url, params } = await (this.options.fetchConfig ?? fetchDictationConfig)()
    this.report('dtv-config')
    if (this.isStopped) return
    const socket = connect(url)
    this.socket = socket
    const opened = Promise.withResolvers<void>()
    socket.onopen = () => {
      this.report('dtv-ws-open')
      const business = { ...params, eos: END_OF_SPEECH_MS, dwa: 'wpgs' }
      this.send({ common: { app_id: appId }, business, data: { status: 0, ...FORMAT } })
      this.ensureSendLoop()
      socket.onclose = () => this.isStopped || this.fail('听写连接已断开')
      opened.resolve()
    }
    socket.onmessage = ({ data }) => typeof data === 'string' && this.handleMessage(data)
    socket.onclose = () => (this.isStopped ? opened.resolve() : opened.reject(new Error(CONNECTION_FAILED)))
    await opened.promise
  }

  appendAudioChunk(samples: Int16Array): void {
    if (!samples.length || this.isStopped || this.isEnded) return
    this.queue.push(samples)
    this.trimPendingAudioQueue()
    this.ensureSendLoop()
  }

  async stop({ sendFinalFrame, drainTimeoutMs, flushTimeoutMs }: DictationStopPlan): Promise<void> {
    if (this.isStopped) return this.cleanup()
    this.isStopped = true
    if (drainTimeoutMs) await Promise.race([this.sending, delay(drainTimeoutMs)])
    this.queue = []
    if (sendFinalFrame && this.isOpen()) {
      this.send({ data: { status: 2, ...FORMAT, audio: '' } })
      const since = performance.now()
      await Promise.race([this.ended.promise, delay(flushTimeoutMs)])
      this.report('dtv-final-wait', since)
    }
    this.cleanup()
  }

  cleanup(): void {
    this.isStopped = true
    this.queue = []
    this.socket?.close()
  }

  private isOpen(): boolean {
    return this.socket?.readyState === WebSocket.OPEN && !this.isEnded
  }

  private trimPendingAudioQueue(): void {
    const dropped = this.queue.length - MAX_PENDING_FRAMES
    if (dropped <= 0) return
    this.queue = this.queue.slice(dropped)
    const detail = { droppedSamples: dropped * FRAME_SAMPLES, queuedSamples: this.queue.length * FRAME_SAMPLES }
    this.report('dtv-buffer-trim', undefined, detail)
  }

  private ensureSendLoop(): void {
    if (!this.isOpen()) return
    this.sending ??= this.runSendLoop().finally(() => (this.sending = undefined))
  }

  /** The service wants the sound as fast as it was spoken, also what has waited. */
  private async runSendLoop(): Promise<void> {
    let due = performance.now()
    for (let frame = this.queue.shift(); frame && this.isOpen(); frame = this.queue.shift()) {
      this.send({ data: { status: 1, ...FORMAT, audio: toBase64(frame) } })
      if (!this.hasSentAudio) this.report('dtv-first-audio')
      this.hasSentAudio = true
      // timers are late, each by a little; together they would put the words off by seconds
      due = Math.max(due, performance.now() - SEND_INTERVAL_MS) + SEND_INTERVAL_MS
      await delay(due - performance.now())
    }
  }

  private send(frame: DictationFrame): void {
    this.socket?.send(JSON.stringify(frame))
  }

  private handleMessage(text: string): void {
    let message: Readonly<Record<string, unknown>>
    try {
      message = fieldsOf(JSON.parse(text))
    } catch (error) {
      return this.options.onError('听写结果解析失败', errorMessage(error))
    }
    if (this.isEnded) return
    if (Number(message.code ?? 0) !== 0) {
      const { message: reason } = message
      return this.fail(typeof reason === 'string' && reason ? reason : '语音转写失败', message.code)
    }
    const { status, result } = fieldsOf(message.data)
    const isFinal = status === 2 || fieldsOf(result).ls === true
    const said = result ? assembleDictationTranscript(this.segments, result) : ''
    if (said && said !== this.lastText) {
      if (!this.lastText) this.report('dtv-first-transcript')
      this.lastText = said
      this.options.onTranscript({ text: said, isFinal })
    }
    if (status !== 2) return
    this.end()
    this.options.onFinal()
  }

  private fail(text: string, detail?: unknown): void {
    if (this.isEnded) return
    this.end()
    this.options.onError(text, detail)
  }

  private end(): void {
    this.isEnded = true
    this.queue = []
    this.ended.resolve()
    this.socket?.close()
  }

  private report(stage: string, since = this.startedAt, detail?: object): void {
    this.options.onPerformance?.({
      stage,
      durationMs: Math.round(performance.now() - since),
      ...(detail && { detail }),
    })
  }
}

function connect(url: string): WebSocket {
  try {
    return new WebSocket(url)
  } catch (error) {
    throw new Error(CONNECTION_FAILED, { cause: error })
  }
}

function toBase64(samples: Int16Array): string {
  // the processors that the program runs on are little-endian, as the service wants it
  return btoa(String.fromCharCode(...new Uint8Array(samples.buffer, samples.byteOffset, samples.byteLength)))
}
