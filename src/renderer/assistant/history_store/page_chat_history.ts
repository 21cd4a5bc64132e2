/** The page's one chat history, joined to the core, the cloud and page storage. */
import rendererConfig from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { textOf } from '../../../base/read_values.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { cloudHttpClient } from '../../shared/clients/cloud_http_client.ts'
import { coreHttpClient } from '../../shared/clients/core_client.ts'
import { ChatList } from './chat_list.ts'
import type { ChatStorePorts, CloudChatAnswer, CloudChatCall, LocalCall, LocalRoute } from './chat_ports.ts'
import { ChatStore } from './chat_store.ts'
import { firstText } from './loose_values.ts'

const READ_REPORT = { timeoutMs: 8000 }

const ports: ChatStorePorts = {
  userId: () => storag.getUserId(),
  isOnline: () => navigator.onLine,
  local: requestChatLocalStore,
  saveMessage,
  cloud: requestCloudChat,
  storage: pageStorage,
  warn: (event, data) => shell.logger.warn(`[mentra][wechat-chat] ${event} ${JSON.stringify(data)}`),
}

export const chatList = new ChatList(ports)
export const chatStore = new ChatStore(ports, chatList)

type Message = LocalCall<'/save-message'>['params']

/** A question has left the composer, so the queue keeps it until the core has stored it. */
const messageDrafts = defineOtherDrafts<Message>({
  type: 'chat-message',
  async store(_key, message) {
    const chatId = chatStore.currentId(message.chatId)
    const isDone = chatList.isDeleted(chatId) || (await requestChatLocalStore('/save-message', { ...message, chatId }))
    return isDone ? { code: 200, msg: '' } : { code: 500, msg: '消息没有保存' }
  },
})

async function saveMessage(message: Message): Promise<true | undefined> {
  const { code } = await messageDrafts.save(`message:${textOf(fieldsOf(message.message)['sid'])}`, message)
  return code === 200 || undefined
}

async function requestChatLocalStore<R extends LocalRoute>(
  route: R,
  fields: LocalCall<R>['params'],
): Promise<LocalCall<R>['data'] | undefined> {
  const form = Object.entries<unknown>({ ...fields, userId: ports.userId() }).map(([name, value]) => [
    name,
    typeof value === 'object' ? JSON.stringify(value) : value,
  ])
  try {
    const answer = await coreHttpClient.post(`/mentra-chat-local${route}`, Object.fromEntries(form))
    return answer.code === 200 ? answer.data : undefined
  } catch (error) {
    ports.warn('local-store-failed', { route, message: errorMessage(error) })
    return undefined
  }
}

async function requestCloudChat(call: CloudChatCall, fields: object): Promise<CloudChatAnswer> {
  const options = call === 'updateReadFlag' ? READ_REPORT : {}
  try {
    const url = rendererConfig.URL_MENTRA_CHAT[call]
    const reply = await cloudHttpClient.post(url, { userId: ports.userId(), ...fields }, options)
    const { code, msg, message, data } = fieldsOf(reply.data)
    return {
      code: Number(code) || 0,
      message: firstText(msg, message, fieldsOf(data).msg, fieldsOf(data).message),
      data,
    }
  } catch (error) {
    return { code: 0, message: errorMessage(error), data: undefined }
  }
}
