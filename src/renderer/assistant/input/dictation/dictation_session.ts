import { errorMessage } from '../../../../base/error_message.ts'
import { DictationAudioCapture } from './audio_capture.ts'
import {
  DictationSocketClient,
  type DictationSocketOptions,
  type DictationStopPlan,
  type PerformanceReport,
} from './dictation_socket.ts'
import type { DictationTranscript } from './transcript.ts'

export type DictationState = 'idle' | 'requesting-permission' | 'connecting' | 'recording' | 'stopping' | 'error'
export type DictationStopReason = keyof typeof dictationStopPlan

export interface DictationSessionOptions {
  readonly onStatus: (state: DictationState) => void
  /** Seconds until it stops by itself; 0 while there is time. */
  readonly onCountdown: (seconds: number) => void
  readonly onTranscript: (transcript: DictationTranscript) => void
  readonly onError: (text: string, detail?: unknown) => void
  readonly onPerformance?: (report: PerformanceReport) => void
  readonly mediaDevices?: Pick<MediaDevices, 'getUserMedia'>
  readonly adapterFactory?: (
    options: DictationSocketOptions,
  ) => Pick<DictationSocketClient, 'start' | 'stop' | 'cleanup' | 'appendAudioChunk'>
  readonly longestMs?: number
}

const plan = (sendFinalFrame: boolean, drainTimeoutMs = 0, flushTimeoutMs = 0): DictationStopPlan => ({
  sendFinalFrame,
  drainTimeoutMs,
  flushTimeoutMs,
})
/** How much the last words may still cost when it stops. */
export const dictationStopPlan = {
  send: plan(true, 300, 500),
  timeout: plan(true, 0, 250),
  manual: plan(true, 700, 900),
  'server-final': plan(true, 700, 900),
  error: plan(false),
  unmount: plan(false),
  disabled: plan(false),
} as const

const LONGEST_MS = 60_000
const COUNTDOWN_S = 5
const TICK_MS = 250
const MICROPHONE = { channelCount: 1, echoCancellation: true, noiseSuppression: true, autoGainControl: true }

type Client = ReturnType<NonNullable<DictationSessionOptions['adapterFactory']>>

/** All that one dictation holds open. Whatever arrives for it after its end is closed at once. */
interface Run {
  isOver: boolean
  stream?: MediaStream
  client?: Client
  timer?: ReturnType<typeof setInterval>
  readonly capture: DictationAudioCapture
}

/** Turns speech into text, one dictation at a time. */
export class VoiceDictationSession {
  private readonly options: DictationSessionOptions
  private status: DictationState = 'idle'
  private run: Run | undefined
  private stopping: Promise<void> | undefined

  constructor(options: DictationSessionOptions) {
    this.options = options
  }

  getStatus(): DictationState {
    return this.status
  }

  async start(): Promise<void> {
    if (this.status !== 'idle' && this.status !== 'error') return
    const run: Run = { isOver: false, capture: new DictationAudioCapture() }
    this.run = run
    this.setStatus('requesting-permission')
    try {
      const stream = await this.openMicrophone()
      run.stream = stream
      if (run.isOver) return closeMicrophone(run)
      this.setStatus('connecting')
      const client = this.connect(run)
      run.capture.start(stream, (samples) => client.appendAudioChunk(samples))
      this.startTimer(run)
      this.setStatus('recording')
    } catch (error) {
      if (!run.isOver) await this.fail(run, describeMicrophoneError(error), error)
    }
  }

  /** Several at once end together. */
  stop(reason: DictationStopReason = 'manual'): Promise<void> {
    const { run } = this
    if (this.stopping) return this.stopping
    if (!run) {
      this.setStatus('idle')
      return Promise.resolve()
    }
    this.setStatus('stopping')
    closeMicrophone(run)
    this.stopping = (run.client?.stop(dictationStopPlan[reason]) ?? Promise.resolve())
      .catch((error: unknown) => this.options.onError(errorMessage(error)))
      .finally(() => {
        run.client?.cleanup()
        this.run = undefined
        this.stopping = undefined
        this.options.onCountdown(0)
        this.setStatus('idle')
      })
    return this.stopping
  }

  private async openMicrophone(): Promise<MediaStream> {
    const devices = this.options.mediaDevices ?? (navigator.mediaDevices as MediaDevices | undefined)
    if (!devices) throw new Error('当前环境不支持麦克风')
    return devices.getUserMedia({ audio: MICROPHONE })
  }

  /** Nobody waits for the service: what is said meanwhile is kept. */
  private connect(run: Run): Client {
    const { onTranscript, onPerformance, adapterFactory } = this.options
    const create = adapterFactory ?? ((options: DictationSocketOptions) => new DictationSocketClient(options))
    const client = create({
      onTranscript,
      onFinal: () => void (run === this.run && this.stop('server-final')),
      onError: (text, detail) => {
        // an answer that cannot be read is no end
        if (text === '听写结果解析失败') this.options.onError(text, detail)
        else void this.fail(run, text, detail)
      },
      ...(onPerformance && { onPerformance }),
    })
    run.client = client
    client.start().catch((error: unknown) => {
      const text = errorMessage(error) || '麦克风已启动，但听写服务连接失败，请重试'
      void this.fail(run, text, error)
    })
    return client
  }

  private startTimer(run: Run): void {
    const { longestMs = LONGEST_MS, onCountdown } = this.options
    const end = Date.now() + longestMs
    run.timer = setInterval(() => {
      const seconds = Math.ceil(Math.max(0, end - Date.now()) / 1000)
      if (seconds === 0) void this.stop('timeout')
      else onCountdown(seconds <= COUNTDOWN_S ? seconds : 0)
    }, TICK_MS)
  }

  private async fail(run: Run, text: string, detail: unknown): Promise<void> {
    if (run !== this.run || run.isOver) return
    this.options.onError(text, detail)
    await this.stop('error')
    if (!this.run) this.setStatus('error')
  }

  private setStatus(status: DictationState): void {
    if (this.status === status) return
    this.status = status
    this.options.onStatus(status)
  }
}

export const createVoiceDictationSession = (options: DictationSessionOptions): VoiceDictationSession =>
  new VoiceDictationSession(options)

function closeMicrophone(run: Run): void {
  run.isOver = true
  clearInterval(run.timer)
  run.capture.cleanup()
  for (const track of run.stream?.getTracks() ?? []) track.stop()
}

export function describeMicrophoneError(error: unknown): string {
  const [name, message] = error instanceof Error ? [error.name, error.message] : ['', errorMessage(error)]
  const isMissing =
    /^(?:notfounderror|devicesnotfounderror)$/i.test(name) || /device not found|no input devices found/i.test(message)
  return isMissing ? '未检测到录音设备，请检查麦克风是否连接' : message || '语音输入启动失败'
}
