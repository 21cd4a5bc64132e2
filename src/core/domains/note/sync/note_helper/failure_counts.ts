import { LOG_ERR } from '../../../../platform/logging/core_log.ts'

/** The program runs for weeks, and the cloud may have been out of order: after this long, one more attempt is made. */
const PAUSE_MS = 60 * 60_000

interface Failures {
  readonly count: number
  readonly lastAt: number
}

/** Failed uploads and downloads by note. A note that fails too often is skipped for a while, except by a forced sync. */
export class FailureCounts {
  /** Notes that failed too often are tried all the same. */
  force = false
  readonly maxError = 5
  private readonly syncUpMaps = new Map<string, Failures>()
  private readonly syncDownMaps = new Map<string, Failures>()
  private readonly now: () => number

  constructor(now = () => performance.now()) {
    this.now = now
  }

  verifyUpNote(noteId: string) {
    return this.verify(this.syncUpMaps, noteId, '同步上传笔记超出失败限制次数')
  }

  setUpNote(noteId: string, count?: number): void {
    this.setCount(this.syncUpMaps, noteId, count)
  }

  verifyDownNote(noteId: string) {
    return this.verify(this.syncDownMaps, noteId, '同步下载笔记超出失败限制次数')
  }

  setDownNote(noteId: string, count?: number): void {
    this.setCount(this.syncDownMaps, noteId, count)
  }

  private verify(counts: Map<string, Failures>, noteId: string, text: string): { isExceeded: boolean; count: number } {
    const count = this.countOf(counts, noteId)
    const isExceeded = !this.force && count >= this.maxError
    if (isExceeded) LOG_ERR(text, noteId, count)
    return { isExceeded, count }
  }

  private countOf(counts: Map<string, Failures>, noteId: string): number {
    const failures = counts.get(noteId)
    if (!failures) return 0
    const hasPaused = this.now() - failures.lastAt >= PAUSE_MS
    return hasPaused ? Math.min(failures.count, this.maxError - 1) : failures.count
  }

  private setCount(counts: Map<string, Failures>, noteId: string, count = 0): void {
    if (count) counts.set(noteId, { count, lastAt: this.now() })
    else counts.delete(noteId)
  }
}
