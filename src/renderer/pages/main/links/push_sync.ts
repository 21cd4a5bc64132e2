import { ipcClient } from '../../../../base/ipc/ipc_client.ts'
import { isRecord } from '../../../../base/is_record.ts'
import { parseJsonOrText } from '../../../../base/read_values.ts'
import type { SyncCall } from '../../../shared/sync/sync_action.ts'

/** A change elsewhere, as a push tells it. */
interface DAdozBusinessPayload {
  readonly type?: unknown
  readonly userId?: unknown
  readonly params?: unknown
}

interface PushContext {
  readonly currentUserId: string
  /** The serial number of this device; its own changes come back as pushes too. */
  readonly currentSn: string
  readonly inSync: boolean
  readonly requestSync: (call: SyncCall) => void
}

/** What kind of change asks for which part of a sync. */
const TYPE_TO_SYNC_EVENT: Readonly<Record<number, string>> = { 1: 'notes', 2: 'calendar' }
const DEEPEST = 6

/** Fetches what has changed elsewhere, without a word. Answers whether a sync has started. */
export function handleDAdozSilentSync(message: unknown, context: PushContext): boolean {
  const event = resolveDAdozSilentSyncEvent(message, context.currentUserId, context.currentSn)
  if (!event) return false
  if (context.inSync) {
    shell.logger.info('[dadoz] silent-sync waits because sync is running')
    // the core runs it afterwards; the page goes on following its own sync
    ipcClient.send('sync_all', { event, source: 'silent', isAnnounced: true })
    return false
  }
  shell.logger.info('[dadoz] silent-sync start', event)
  context.requestSync({ event, force: false, source: 'silent', isAnnounced: true })
  return true
}

function resolveDAdozSilentSyncEvent(message: unknown, userId: string, sn: string): string | undefined {
  if (!isRecord(message) || message['event'] !== 'dadoz-message' || !isRecord(message['data'])) return undefined
  const payload = findBusinessPayload(message['data']['content'], 0)
  if (!payload) return undefined
  if (isOther(payload.userId, userId)) {
    shell.logger.info('[dadoz] silent-sync ignored by userId mismatch', payload.userId, userId)
    return undefined
  }
  const source = isRecord(payload.params) ? payload.params['sourceSn'] : undefined
  if (typeof source === 'string' && source && source === sn) {
    shell.logger.info('[dadoz] silent-sync ignored by same sourceSn')
    return undefined
  }
  return TYPE_TO_SYNC_EVENT[Number(payload.type)]
}

const isOther = (named: unknown, own: string): boolean =>
  typeof named === 'string' && named !== '' && own !== '' && named !== own

/** Services on the way wrap the payload in contents of their own, some as JSON text. */
function findBusinessPayload(wrapped: unknown, depth: number): DAdozBusinessPayload | undefined {
  if (depth > DEEPEST) return undefined
  const value = parseMaybeJson(wrapped)
  if (!isRecord(value)) return undefined
  if (isKind(value['type'])) return value
  return 'content' in value ? findBusinessPayload(value['content'], depth + 1) : undefined
}

const isKind = (type: unknown): boolean =>
  typeof type === 'number' || (typeof type === 'string' && type.trim() !== '') ? Number.isFinite(Number(type)) : false

const parseMaybeJson = (value: unknown): unknown => (typeof value === 'string' ? parseJsonOrText(value) : value)
