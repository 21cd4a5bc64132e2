import { isRecord } from '../../../base/is_record.ts'
import { parseJson } from '../../../base/read_values.ts'

/** Tells that another device has sent something. */
export interface FilePortPushMessage {
  readonly msgType: 'filePort'
  readonly fileId: string
  readonly title?: string
  readonly userId?: string
  /** "Windows" or "Mac"; without it every computer fetches the item. */
  readonly toDevice?: string
}

const DEEPEST = 6

/** The file station's message in a push that the main process relays, if it is for this user and computer. */
export function resolveFilePortPush(
  packet: unknown,
  currentUserId: string,
  currentDevice = '',
): FilePortPushMessage | undefined {
  if (!isRecord(packet) || packet['event'] !== 'dadoz-message' || !isRecord(packet['data'])) return undefined
  const message = parseFilePortPushContent(packet['data']['content'], 0)
  if (!message) return undefined
  const { userId, toDevice } = message
  if (userId && userId !== currentUserId) return undefined
  return toDevice && currentDevice && toDevice !== currentDevice ? undefined : message
}

/** Services on the way wrap it in contents of their own, some as JSON text. */
function parseFilePortPushContent(wrapped: unknown, depth: number): FilePortPushMessage | undefined {
  if (depth > DEEPEST) return undefined
  const content = typeof wrapped === 'string' ? parseJson(wrapped) : wrapped
  if (!isRecord(content)) return undefined
  const { msgType, fileId, title, userId, toDevice } = content
  if (msgType === 'filePort' && typeof fileId === 'string' && fileId)
    return {
      msgType,
      fileId,
      ...(typeof title === 'string' && { title }),
      ...(typeof userId === 'string' && { userId }),
      ...(typeof toDevice === 'string' && { toDevice }),
    }
  return 'content' in content ? parseFilePortPushContent(content['content'], depth + 1) : undefined
}
