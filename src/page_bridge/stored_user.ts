import type { UserRecord } from '../base/bridge_types.ts'
import { pageStorage } from '../base/page_storage.ts'
import { fieldsOfJson } from '../base/read_values.ts'
import storag, { READER_STYLES } from '../base/utils/storage_utils.ts'
import type { MainProcess } from './main_process.ts'

/** Makes this the pages' user. Until it signs in to the reading service, it must not read as the user before it. */
export function storeUser(record: UserRecord): void {
  if (storag.getUserId() !== String(record.detail.userId)) pageStorage.remove('reader_user_info')
  pageStorage.setJson('userInfo', record)
}

/**
 * The browser writes page storage some seconds late. After a crash in that time it names nobody, or the login before,
 * while the core runs with the saved session. The session holds; name and picture come from the cloud again. What the
 * user has typed and not sent, and how he reads, comes with it for the same reason.
 */
export function followSession(main: MainProcess): void {
  const session = main.askNow('bridge:sessionUser')
  if (!session) return
  const { unsavedTexts, ...user } = session
  const stored = storag.getUserId() === user.userId ? storag.getUserInfo() : undefined
  if (!stored || String(stored.detail.sn) !== user.sn) storeUser({ ...stored, detail: { ...stored?.detail, ...user } })
  restoreTexts(user.userId, unsavedTexts)
}

function restoreTexts(userId: string, texts: Readonly<Record<string, string>>): void {
  for (const [key, text] of Object.entries(texts)) {
    if (key === READER_STYLES) storag.setRendererStorage(userId, fieldsOfJson(text))
    else if (text) pageStorage.setText(key, text)
    else pageStorage.remove(key)
  }
}
