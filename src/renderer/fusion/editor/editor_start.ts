import type { NoteEditor } from '../../editor/types.ts'

interface StartTimes {
  readonly maxInitRetryCount: number
  readonly initRetryDelayMs: number
  readonly initCallbackTimeoutMs: number
}

const START_TIMES: StartTimes = { maxInitRetryCount: 2, initRetryDelayMs: 300, initCallbackTimeoutMs: 1500 }

/** Asks the editor core for an editor. Calls `onSetup` with it, and `onStart` once it can be used. */
export type Launch = (onSetup: (editor: NoteEditor) => void, onStart: (editor: NoteEditor) => void) => Promise<unknown>

interface Steps {
  readonly selector: string
  /** Fetches the editor's code; the time limit begins afterwards. */
  readonly load: () => Promise<Launch>
  readonly prepare: (editor: NoteEditor) => void
  readonly log: (action: string, data?: string) => void
}

const normalizeInitError = (error: unknown): string =>
  error instanceof Error ? `${error.name}: ${error.message}` : String(error)

/** Starts an editor with a time limit and retries. What an attempt reports after it was given up is ignored. */
export class EditorStart {
  /** All attempts failed. */
  initFailed = false
  private initSequence = 0
  private timer: ReturnType<typeof setTimeout> | undefined
  private editor: NoteEditor | undefined
  private readonly steps: Steps
  private readonly times: StartTimes

  constructor(steps: Steps, times = START_TIMES) {
    this.steps = steps
    this.times = times
  }

  async initEditor(attempt = 0): Promise<void> {
    const { selector, load, prepare, log } = this.steps
    this.stop()
    const sequence = this.initSequence
    let isStarted = false
    const isCurrent = () => sequence === this.initSequence
    const fail = (action: string, data: string, reason = data) => {
      if (!isCurrent()) return
      log(action, data)
      this.scheduleInitRetry(attempt, reason)
    }
    const onStart = (editor: NoteEditor) => {
      if (!isCurrent()) return
      isStarted = true
      clearTimeout(this.timer)
      try {
        prepare(editor)
        log('editor_init_success', `attempt=${attempt}`)
      } catch (error) {
        fail('editor_init_callback_error', normalizeInitError(error))
      }
    }
    log('editor_init_start', `attempt=${attempt},selector=${selector}`)
    if (!document.querySelector(selector)) return this.scheduleInitRetry(attempt, `selector_not_found:${selector}`)
    try {
      const launch = await load()
      if (!isCurrent()) return
      this.timer = setTimeout(
        () => fail('editor_init_callback_timeout', `attempt=${attempt}`, 'init_instance_callback_timeout'),
        this.times.initCallbackTimeoutMs,
      )
      await launch((editor) => void (this.editor = editor), onStart)
      if (isCurrent() && !isStarted && !this.editor?.initialized)
        this.scheduleInitRetry(attempt, 'activeEditor_not_initialized')
    } catch (error) {
      fail('editor_init_error', normalizeInitError(error))
    }
  }

  /** Ends the present attempt and removes its editor. */
  stop(): void {
    this.initSequence++
    clearTimeout(this.timer)
    try {
      this.editor?.remove()
    } catch (error) {
      this.steps.log('editor_cleanup_error', normalizeInitError(error))
    }
    this.editor = undefined
  }

  private scheduleInitRetry(attempt: number, reason: string): void {
    clearTimeout(this.timer)
    if (attempt >= this.times.maxInitRetryCount) {
      this.initFailed = true
      return this.steps.log('editor_init_failed', reason)
    }
    this.steps.log('editor_init_retry', `attempt=${attempt + 1},reason=${reason}`)
    this.timer = setTimeout(() => void this.initEditor(attempt + 1), this.times.initRetryDelayMs)
  }
}
