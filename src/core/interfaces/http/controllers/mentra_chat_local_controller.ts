import { parseIfJson } from '../../../../base/assistant/chat_store.ts'
import type { CoreRoute, CoreRoutes } from '../../../../base/core_routes.ts'
import { isRecord } from '../../../../base/is_record.ts'
import { cutUserId } from '../../../capabilities/chat_store/chat_records.ts'
import { MentraChatLocalDao } from '../../../capabilities/chat_store/mentra_chat_local_dao.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { type RouteHandler, requestFields } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import type { HandlersBelow } from '../routes/core_router.ts'

type Fields = Record<string, unknown> & { readonly userId: string }

const store = () => MentraChatLocalDao.getInstance()

export const MentraChatLocalController: HandlersBelow<'/mentra-chat-local'> = {
  'current-user': answer(async ({ userId }) => ({ userId })),
  'list-summaries': answer(({ userId }) => store().listChatSummaries(userId)),
  'list-summaries-page': answer((fields) => store().listChatSummariesPage(fields)),
  'list-pending-delete': answer(({ userId }) => store().listPendingDeleteChatSummaries(userId)),
  'get-detail': answer(async ({ userId, chatId }) => (await store().getChatDetail(userId, chatId)) ?? null),
  'replace-summaries': answer(({ userId, sessions }) =>
    done(store().replaceChatSummaries({ userId, sessions: list(sessions) })),
  ),
  'save-message': answer(({ userId, chatId, chatName, syncTime, message }) =>
    done(store().saveChatMessage({ userId, chatId, chatName, syncTime, message: parseIfJson(message) })),
  ),
  'update-message-attachments': answer((fields) =>
    store().updateMessageAttachments({ ...fields, attachments: list(fields.attachments) }),
  ),
  'replace-detail': answer((fields) =>
    done(
      store().replaceChatDetail({ ...fields, localAction: fields.localAction ?? 0, messages: list(fields.messages) }),
    ),
  ),
  'save-meta': answer((fields) => done(store().upsertChatMeta(fields))),
  'mark-delete-status': answer((fields) =>
    done(store().markChatsDeleteStatus({ ...fields, chatIds: list(fields.chatIds) })),
  ),
  'remove-chats': answer(({ userId, chatIds }) => done(store().removeChats({ userId, chatIds: list(chatIds) }))),
}

/** Unlike `Required`, this traces no request: the bodies hold the user's words. */
function answer<R extends CoreRoute>(operation: (fields: Fields) => Promise<CoreRoutes[R]['data']>): RouteHandler<R> {
  return async (request, response) => {
    // Forms cannot leave a value out: it comes empty.
    const fields = Object.fromEntries(
      Object.entries(requestFields(request)).filter(([, value]) => (value ?? '') !== ''),
    )
    const userId = cutUserId(UserContext.getInstance().userId) || cutUserId(fields.userId)
    response.send(ResponseUtils.success(await operation({ ...fields, userId })))
  }
}

const done = (change: Promise<void>): Promise<true> => change.then(() => true)

/** A list comes as itself, as JSON, as text with commas, or as a form's record with numbered keys. */
function list(given: unknown): readonly unknown[] {
  const value = parseIfJson(given)
  if (Array.isArray(value)) return value
  if (isRecord(value)) return Object.keys(value).every((key) => /^\d+$/.test(key)) ? Object.values(value) : []
  // an id made of digits reads as a JSON number
  const text = typeof value === 'string' ? value : typeof value === 'number' && typeof given === 'string' ? given : ''
  return text.split(',').flatMap((piece) => piece.trim() || [])
}
