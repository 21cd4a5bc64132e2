import type { StoredNote } from '../../../base/model/note_model.ts'
import { type CliNoteQuerySettings, loadCliNoteQuerySettings } from '../../../base/node/cli_settings.ts'
import type { SessionScope } from '../../../base/node/session_store.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { OpenModelError } from '../handler.ts'
import { type OpenModelNoteCliAccessContext, isOpenModelNoteOutOfCliRange } from './range.ts'

export const CLI_NOTE_OUT_OF_RANGE_QUERY_MESSAGE = '当前笔记已超出可处理时间范围，无法查询'
const CLI_NOTE_OUT_OF_RANGE_OPERATION_MESSAGE = '当前笔记已超出可处理时间范围，无法操作'

const DAY_MS = 86_400_000

class CliNoteAccessDeniedError extends OpenModelError {
  override readonly name = 'CliNoteAccessDeniedError'

  constructor() {
    super(403, CLI_NOTE_OUT_OF_RANGE_OPERATION_MESSAGE)
  }
}

interface Overrides {
  readonly sessionScope?: SessionScope
  readonly userId?: string
  readonly now?: number
  readonly loadSettings?: (userId: string) => CliNoteQuerySettings
}

/** Made for each operation, so that a changed setting holds from the next request on. */
export function createOpenModelNoteCliAccessContext({
  sessionScope = UserContext.getInstance().sessionScope,
  userId: given = UserContext.getInstance().userId,
  now = Date.now(),
  loadSettings = loadCliNoteQuerySettings,
}: Overrides = {}): OpenModelNoteCliAccessContext {
  const userId = given.trim()
  if (sessionScope !== 'cli') return { enabled: false, userId, now }
  const rangeDays = loadSettings(userId).noteQueryRangeDays
  return { enabled: true, userId, now, rangeDays, ...(rangeDays ? { cutoff: now - rangeDays * DAY_MS } : {}) }
}

export function assertOpenModelNoteOperationAllowed(note: StoredNote, context: OpenModelNoteCliAccessContext): void {
  if (isOpenModelNoteOutOfCliRange(note.createTime, context)) throw new CliNoteAccessDeniedError()
}
