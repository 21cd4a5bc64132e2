/** WeChat's bot service, and the people who write to its bots. */
import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { json } from 'node:stream/consumers'
import { delay } from '../../../src/base/async.ts'
import { fieldsOf } from '../../../src/base/is_record.ts'
import { Refusal } from '../server/call.ts'
import type { Fault } from '../server/faults.ts'
import type { Store, Table } from '../server/store.ts'

export const WECHAT_BOT_PATH = '/ilink/bot/'

/** Who scans when nobody is named. */
const SOMEBODY = 'wx-demo'
/** All bots lie below one name: they belong to WeChat's people, not to the cloud's. */
const OWNER = 'wechat'
const POLL_MS = 20_000

type Part =
  | { readonly type: 'text'; readonly text: string }
  | { readonly type: 'image'; readonly data: string; readonly mimeType: string; readonly name: string }

interface Message {
  readonly message_id: string
  readonly from_user_id: string
  readonly context_token: string
  readonly items: readonly Part[]
}

interface Bot {
  readonly token: string
  readonly botId: string
  /** Who has bound it. */
  readonly userId: string
  readonly inbox: readonly Message[]
}

interface Code {
  status: 'wait' | 'scaned' | 'confirmed' | 'expired'
  bot?: Bot
}

export interface WechatLetter {
  /** Left out, the person who has bound the bot that was bound last. */
  readonly from?: string
  readonly text?: string
  /** A PNG in Base64. */
  readonly picture?: string
}

export interface SentToWechat {
  readonly time: number
  readonly to: string
  readonly text: string
  readonly contextToken: string
}

export class WechatBots {
  private readonly bots: Table<Bot>
  private readonly codes = new Map<string, Code>()
  private readonly sent: SentToWechat[] = []
  private readonly waiting = new Set<() => void>()

  constructor(store: Store) {
    this.bots = store.table('wechatBots')
  }

  /** Acts on the QR code that was made last. Binding ends what the same person has bound before. */
  scan({ by = SOMEBODY, state = 'confirmed' }: { by?: string; state?: Code['status'] } = {}): void {
    const code = [...this.codes.values()].at(-1)
    if (!code) throw new Refusal(500, '没有二维码')
    if (state === 'confirmed') {
      this.unbind(by)
      const bot = { token: `bot.${randomUUID()}`, botId: `bot-${randomUUID().slice(0, 8)}`, userId: by, inbox: [] }
      code.bot = this.bots.set(OWNER, bot.token, bot)
    }
    code.status = state
  }

  /** As when the person binds another computer. */
  unbind(userId = this.latest().userId): void {
    for (const bot of this.bots.all(OWNER)) if (bot.userId === userId) this.bots.delete(OWNER, bot.token)
    this.wake()
  }

  write({ from, text, picture }: WechatLetter): { messageId: string } {
    const bot = this.latest()
    const messageId = randomUUID()
    const items: Part[] = [
      ...(text ? [{ type: 'text', text } as const] : []),
      ...(picture ? [{ type: 'image', data: picture, mimeType: 'image/png', name: '照片.png' } as const] : []),
    ]
    const message = {
      message_id: messageId,
      from_user_id: from ?? bot.userId,
      context_token: `ctx-${messageId}`,
      items,
    }
    this.bots.set(OWNER, bot.token, { ...bot, inbox: [...bot.inbox, message] })
    this.wake()
    return { messageId }
  }

  /** What WeChat's people have got, oldest first. */
  received = (): readonly SentToWechat[] => this.sent

  async serve(request: IncomingMessage, response: ServerResponse, url: URL, fault?: Fault): Promise<void> {
    const answer = (body: object, status = 200) =>
      void response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body))
    if (fault?.delay) await delay(fault.delay)
    if (fault?.silent) return
    if (fault?.cut) return void request.socket.destroy()
    if (fault?.status || fault?.body !== undefined)
      return void response.writeHead(fault.status ?? 200).end(fault.body ?? '')
    if (fault?.code) return answer(fault.code === -2 ? { ret: -2 } : { errcode: fault.code })

    const name = url.pathname.slice(WECHAT_BOT_PATH.length)
    if (name === 'get_bot_qrcode') {
      const qrcode = randomUUID()
      this.codes.set(qrcode, { status: 'wait' })
      return answer({ qrcode, qrcode_img_content: `${url.origin}/wechat-bot?qrcode=${qrcode}` })
    }
    if (name === 'get_qrcode_status') {
      const { status, bot } = this.codes.get(url.searchParams.get('qrcode') ?? '') ?? { status: 'expired' }
      const login = bot && {
        bot_token: bot.token,
        ilink_bot_id: bot.botId,
        ilink_user_id: bot.userId,
        baseurl: url.origin,
      }
      return answer({ status, ...login })
    }
    const token = request.headers.authorization?.replace('Bearer ', '') ?? ''
    const body = fieldsOf(await json(request))
    if (!this.bots.get(OWNER, token)) return answer({ errcode: -14, errmsg: 'session timeout' })
    if (name === 'getupdates') return this.deliver(token, Number(body.cursor) || 0, answer, response)
    if (name === 'sendmessage') this.keep(fieldsOf(body.msg))
    answer(name === 'sendmessage' || name === 'getconfig' ? { ret: 0 } : { errcode: 404 })
  }

  /** Answers when there is something new, or after a while. */
  private async deliver(token: string, cursor: number, answer: (body: object) => void, response: ServerResponse) {
    const end = Date.now() + POLL_MS
    for (;;) {
      const bot = this.bots.get(OWNER, token)
      if (!bot) return answer({ errcode: -14, errmsg: 'session timeout' })
      if (bot.inbox.length > cursor || Date.now() >= end || response.destroyed)
        return answer({ ret: 0, messages: bot.inbox.slice(cursor), cursor: String(bot.inbox.length) })
      const { promise, resolve } = Promise.withResolvers<void>()
      this.waiting.add(resolve)
      const timer = setTimeout(resolve, end - Date.now()).unref()
      response.once('close', resolve)
      await promise
      clearTimeout(timer)
      this.waiting.delete(resolve)
    }
  }

  private wake(): void {
    for (const resolve of this.waiting) resolve()
  }

  private keep({ to_user_id: to, context_token: contextToken = '', item_list: items }: Record<string, unknown>): void {
    const [item] = Array.isArray(items) ? items : []
    const { text } = fieldsOf(fieldsOf(item).text_item)
    this.sent.push({ time: Date.now(), to: String(to), text: String(text), contextToken: String(contextToken) })
  }

  private latest(): Bot {
    const bot = this.bots.all(OWNER).at(-1)
    if (!bot) throw new Refusal(500, '没有绑定微信')
    return bot
  }
}
