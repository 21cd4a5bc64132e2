import { mkdir, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { MentraChatLocalDetail, MentraChatLocalSummary } from '../../../base/assistant/chat_store.ts'
import { limitConcurrency } from '../../../base/async.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { readStored, writeWholeFile } from '../../../base/node/whole_file.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { cutChatId, newestFirst, normalizeDetail, normalizeSummary, normalizeUserIndex } from './chat_records.ts'

const REBUILD_READERS = 8

/**
 * One user's view of the store's folder: an index, and a file for each chat. A damaged file is set aside and then
 * counts as missing; one that cannot be read fails the operation, so that nothing is ever written over it.
 */
export class ChatFiles {
  readonly userId: string
  private readonly root: string

  constructor(root: string, userId: string) {
    this.root = root
    this.userId = userId
  }

  async ensureBaseDirs(): Promise<void> {
    await mkdir(join(this.root, 'sessions'), { recursive: true })
  }

  /**
   * The user's chats, newest first. An index that is missing, damaged or another user's is taken from the older format,
   * else made anew. One without chats stays: the files may be those of chats that were deleted on another computer.
   */
  async readUserIndex(): Promise<readonly MentraChatLocalSummary[]> {
    const index = await readJson(join(this.root, 'list.json'))
    const listed = this.chatsIn(index)
    if (listed.length || fieldsOf(index).userId === this.userId) return listed
    const legacy = this.chatsIn(await readJson(join(this.root, 'users', fileName(this.userId))))
    const found = legacy.length ? legacy : await this.rebuildUserIndexFromSessionFiles()
    if (found.length) await this.writeUserIndex(found)
    if (legacy.length) await this.cleanupLegacyUserIndex()
    return found
  }

  writeUserIndex(chats: readonly MentraChatLocalSummary[]): Promise<void> {
    const index = { userId: this.userId, updatedAt: Date.now(), sessions: newestFirst(chats) }
    return writeWholeFile(join(this.root, 'list.json'), JSON.stringify(index))
  }

  /** Undefined also for the chat of another user. */
  async readSession(chatId: string): Promise<MentraChatLocalDetail | undefined> {
    const detail = normalizeDetail(chatId, await readJson(this.sessionPath(chatId)))
    return detail.userId === this.userId ? detail : undefined
  }

  writeSession(detail: MentraChatLocalDetail): Promise<void> {
    return writeWholeFile(this.sessionPath(detail.chatId), JSON.stringify(detail))
  }

  async removeSession(chatId: string): Promise<void> {
    await rm(this.sessionPath(chatId), { force: true }).catch((error: unknown) =>
      LOG_ERR(`[mentra-chat-local] remove failed chatId=${chatId}`, error),
    )
  }

  private sessionPath(chatId: string): string {
    return join(this.root, 'sessions', fileName(chatId))
  }

  private chatsIn(index: unknown): readonly MentraChatLocalSummary[] {
    return normalizeUserIndex(this.userId, index, Date.now()).sessions
  }

  private async rebuildUserIndexFromSessionFiles(): Promise<MentraChatLocalSummary[]> {
    const chatIds = (await readdir(join(this.root, 'sessions'))).flatMap((name) => chatIdOf(name) || [])
    const chats: MentraChatLocalSummary[] = []
    await limitConcurrency(chatIds, REBUILD_READERS, async (chatId) => {
      const chat = await this.readSession(chatId).catch((error: unknown) => {
        // Listed without its name: left out, it would stay out when the file is free again.
        LOG_ERR(`[mentra-chat-local] read json failed chatId=${chatId}`, error)
        return { chatId, userId: this.userId }
      })
      if (chat) chats.push(normalizeSummary(chat))
    })
    return newestFirst(chats)
  }

  private async cleanupLegacyUserIndex(): Promise<void> {
    // What stays is not read again, as the new index has chats.
    await rm(join(this.root, 'users'), { recursive: true, force: true }).catch(() => undefined)
  }
}

const fileName = (id: string): string => `${encodeURIComponent(id.toWellFormed())}.json`

function chatIdOf(name: string): string {
  try {
    return name.endsWith('.json') ? cutChatId(decodeURIComponent(name.slice(0, -'.json'.length))) : ''
  } catch {
    return '' // not a file of this store
  }
}

async function readJson(path: string): Promise<unknown> {
  const stored = await readStored(path, (bytes): unknown => JSON.parse(bytes.toString('utf8').trim() || 'null'))
  if (stored.kind === 'damaged') LOG_ERR(`[mentra-chat-local] read json failed, kept as ${stored.setAsidePath}`)
  return stored.kind === 'found' ? stored.value : undefined
}
