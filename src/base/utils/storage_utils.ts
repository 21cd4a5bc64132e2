import type { UserRecord } from '../bridge_types.ts'
import { pageStorage } from '../page_storage.ts'
import { textOrNumberOf } from '../read_values.ts'

/** The entry that holds how each user reads. */
export const READER_STYLES = 'rendererInfo'

interface RendererEntry {
  userId: string | number
  data: object
}

/**
 * The small values that pages keep between starts. Nothing here throws. A damaged value reads as missing, and is
 * overwritten only where the comment says so.
 */
const storag = {
  getUserId(): string {
    return textOrNumberOf(storag.getUserInfo()?.detail?.userId)
  },

  getUserInfo(): UserRecord | undefined {
    return pageStorage.getJson('userInfo') as UserRecord | undefined
  },

  getReaderUserId(): string {
    const reader = pageStorage.getJson('reader_user_info') as { userId?: unknown } | undefined
    return textOrNumberOf(reader?.userId)
  },

  /** One object of page settings for each user. */
  getRendererStorage(userId: string | number): Record<string, unknown> {
    const list = pageStorage.getJson(READER_STYLES)
    if (!userId || !Array.isArray(list)) return {}
    const entry = (list as RendererEntry[]).find((one) => one?.userId === userId)
    return (entry?.data ?? {}) as Record<string, unknown>
  },

  setRendererStorage(userId: string | number, data: object): void {
    guarded('setRendererStorage:', () => {
      const stored = pageStorage.getText(READER_STYLES)
      const list: unknown = stored ? JSON.parse(stored) : []
      if (!Array.isArray(list)) throw new TypeError('rendererInfo is not a list')
      const index = (list as RendererEntry[]).findIndex((one) => one?.userId === userId)
      const others: unknown[] = index < 0 ? list : list.toSpliced(index, 1)
      pageStorage.setJson(READER_STYLES, [...others, { userId, data }])
    })
  },

  /** The current user's reading password, as a digest. */
  getStorageNotePwd(): string | undefined {
    const userId = storag.getUserId()
    const digests = pageStorage.getJson('notePwd') as Record<string, string> | undefined
    return userId ? digests?.[userId] : undefined
  },

  setStorageNotePwd(digest: string): void {
    const userId = storag.getUserId()
    if (!userId || !digest) return
    guarded('setNotePwd:', () => pageStorage.setJson('notePwd', { ...readDigests(), [userId]: digest }))
  },

  removeStorageNotePwd(): void {
    const userId = storag.getUserId()
    if (!userId || !pageStorage.getText('notePwd')) return
    guarded('removeStorageNotePwd:', () => {
      const { [userId]: _removed, ...others } = readDigests()
      pageStorage.setJson('notePwd', others)
    })
  },

  setStrivoPrivacy(version = 'v1'): void {
    pageStorage.setText('strivoPrivacy', version)
  },

  getStrivoPrivacy(): boolean {
    return pageStorage.getText('strivoPrivacy') === 'v1'
  },

  setVidiModelAutoCycle(value: unknown): void {
    pageStorage.setText('vidi_model_auto_cycle', typeof value === 'string' ? value : JSON.stringify(value))
  },

  getVidiModelAutoCycle(): string {
    return pageStorage.getText('vidi_model_auto_cycle') ?? ''
  },

  /** Remembers that the current user accepted this version of the agreement; a damaged list is started afresh. */
  setMixAigcAgree(version: string): void {
    const userId = storag.getUserId()
    if (!userId) return
    guarded('setMixAigcAgree:', () => {
      const entry = `${userId}_${version}`
      const list = readConsents('Parse mixAigcAgree failed, reset to empty array:')
      if (!list.includes(entry)) pageStorage.setJson('mixAigcAgree', [...list, entry])
    })
  },

  getMixAigcAgree(version: string): boolean {
    const userId = storag.getUserId()
    return !!userId && readConsents('Parse mixAigcAgree failed:').includes(`${userId}_${version}`)
  },
}

export default storag

function readDigests(): Record<string, string> {
  return (JSON.parse(pageStorage.getText('notePwd') || '{}') ?? {}) as Record<string, string>
}

function readConsents(complaint: string): unknown[] {
  try {
    const list: unknown = JSON.parse(pageStorage.getText('mixAigcAgree') || '[]')
    if (Array.isArray(list)) return list
    throw new TypeError('not a list')
  } catch (error) {
    console.warn(complaint, error)
    return []
  }
}

function guarded(where: string, action: () => void): void {
  try {
    action()
  } catch (error) {
    console.error(where, error)
  }
}
