import type { NoteHistoryReason } from '../../../base/model/note_history_model.ts'

/** One opening of one note. */
export interface NoteHistorySession {
  readonly noteId: string
  readonly epoch: number
  readonly sessionId: string
}

export interface NoteHistoryCaptureDependencies<P> {
  /** The page holds edits that it has not reported yet. */
  isDirty(): boolean
  /** The note as it is now; nothing while it is not shown. */
  getPayload(): P | undefined
  /** True when the core has it. Never rejects. */
  submitCapture(reason: NoteHistoryReason, payload: P, isBaseline: boolean): Promise<boolean>
}

/** When a version is made: `idleCaptureMs` after the last change, at most `maxActiveCaptureMs` after the first. */
const TIMING = { idleCaptureMs: 120_000, maxActiveCaptureMs: 600_000, timerReason: 'timer' } as const

type Timer = ReturnType<typeof setTimeout> | undefined

/** Turns the changes of one session into versions. The state before the first change is stored ahead of them. */
export class NoteHistoryCaptureCoordinator<P> {
  private readonly page: NoteHistoryCaptureDependencies<P>
  private initialBaseline: (() => P) | undefined
  private activityRevision = 0
  private capturedRevision = 0
  private idleTimer: Timer
  private maxActiveTimer: Timer
  private lastCapture: Promise<unknown> = Promise.resolve()

  constructor(page: NoteHistoryCaptureDependencies<P>) {
    this.page = page
  }

  /** Read only when a version is due, so that opening a long note costs nothing. */
  setInitialBaseline(read: () => P): void {
    this.initialBaseline = read
  }

  markContentChanged(): void {
    this.activityRevision += 1
    const flush = () => void this.flushActivityCapture()
    clearTimeout(this.idleTimer)
    this.idleTimer = setTimeout(flush, TIMING.idleCaptureMs)
    this.maxActiveTimer ??= setTimeout(flush, TIMING.maxActiveCaptureMs)
  }

  hasPendingActivity(): boolean {
    return this.activityRevision > this.capturedRevision || this.page.isDirty()
  }

  /** Takes the note's state before it first waits. Captures reach the core in the order of their calls. */
  capture(reason: NoteHistoryReason, force = false): Promise<boolean> {
    const payload = force || this.hasPendingActivity() ? this.page.getPayload() : undefined
    if (payload === undefined) return Promise.resolve(false)
    const revision = this.activityRevision
    const result = this.lastCapture.then(() => this.submit(reason, payload, revision, force))
    this.lastCapture = result
    return result
  }

  /** Keeps a state that the page held a moment ago. What it holds now is still due. */
  captureFormer(payload: P): Promise<boolean> {
    const result = this.lastCapture.then(() => this.submit(TIMING.timerReason, payload, this.capturedRevision, false))
    this.lastCapture = result
    return result
  }

  clearActivityTimers(): void {
    clearTimeout(this.idleTimer)
    clearTimeout(this.maxActiveTimer)
    this.idleTimer = undefined
    this.maxActiveTimer = undefined
  }

  private flushActivityCapture(): Promise<boolean> {
    this.clearActivityTimers()
    return this.capture(TIMING.timerReason)
  }

  private async submit(reason: NoteHistoryReason, payload: P, revision: number, force: boolean): Promise<boolean> {
    const baseline = this.initialBaseline?.()
    // Editors also report what changes nothing, such as marking the words of a search.
    const isUntouched = baseline !== undefined && JSON.stringify(baseline) === JSON.stringify(payload)
    if (isUntouched && !force) return false
    // A baseline that the core refuses, say for a lost picture, must not block every later version.
    if (baseline !== undefined && !isUntouched) await this.page.submitCapture('switch', baseline, true)
    if (!(await this.page.submitCapture(reason, payload, false))) return false
    this.initialBaseline = undefined
    this.capturedRevision = revision
    if (revision === this.activityRevision) this.clearActivityTimers()
    return true
  }
}
