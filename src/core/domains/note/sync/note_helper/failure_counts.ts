import { LOG_ERR } from '../../../../platform/logging/core_log.ts'

/** Failed uploads and downloads by note. A note that fails too often is skipped until a forced sync. */
export class FailureCounts {
  /** Notes that failed too often are tried all the same. */
  force = false
  readonly maxError = 5
  private readonly syncUpMaps = new Map<string, number>()
  private readonly syncDownMaps = new Map<string, number>()

  uploadFailures(noteId: string): number {
    return this.syncUpMaps.get(noteId) ?? 0
  }

  verifyUpNote(noteId: string) {
    return this.verify(this.syncUpMaps, noteId, '同步上传笔记超出失败限制次数')
  }

  setUpNote(noteId: string, count?: number): void {
    setCount(this.syncUpMaps, noteId, count)
  }

  verifyDownNote(noteId: string) {
    return this.verify(this.syncDownMaps, noteId, '同步下载笔记超出失败限制次数')
  }

  setDownNote(noteId: string, count?: number): void {
    setCount(this.syncDownMaps, noteId, count)
  }

  private verify(counts: Map<string, number>, noteId: string, text: string): { isExceeded: boolean; count: number } {
    const count = counts.get(noteId) ?? 0
    const isExceeded = !this.force && count >= this.maxError
    if (isExceeded) LOG_ERR(text, noteId, count)
    return { isExceeded, count }
  }
}

function setCount(counts: Map<string, number>, noteId: string, count = 0): void {
  if (count) counts.set(noteId, count)
  else counts.delete(noteId)
}
