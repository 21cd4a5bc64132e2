import type { IncomingMessage, ServerResponse } from 'node:http'
import { errorMessage } from '../../src/base/error_message.ts'
import { isRecord } from '../../src/base/is_record.ts'
import type { Account, Login } from './account/accounts.ts'
import type { CliLinkAction } from './account/cli_links.ts'
import type { ChatBehaviour, ChatWrite, CloudChat } from './ai/chats.ts'
import type { LinkFrame, NotebookAsk } from './ai/notebook_gateway.ts'
import type { SentToWechat, WechatBots, WechatLetter } from './ai/wechat_bot.ts'
import { Refusal } from './server/call.ts'
import type { CloudParts } from './cloud.ts'
import type { StationParcel } from './drive/file_station.ts'
import type { Fault } from './server/faults.ts'
import type { CloudNote, NoteContent } from './notes/notes.ts'
import type { LoggedRequest } from './server/request_log.ts'
import { readBody } from './server/request_reader.ts'
import { seedLargeAccount, type LargeAccount } from './seed/large_account.ts'
import { growRecording } from './seed/recording_growth.ts'
import { seedSampleAccount } from './seed/sample_account.ts'
import type { Store } from './server/store.ts'
import type { NewRelease, Release } from './support/updates.ts'

/** A login as the core takes it from the main process. */
export interface Session extends Omit<Login, 'ended'> {
  readonly token: string
  readonly loginMobile: string
}

type Who = { readonly userId: string }
type Which = Who & { readonly noteId: string }

/** What tests and people may do to the cloud from outside; POST /control/NAME takes the same argument as JSON. */
export interface Control {
  createAccount(account: {
    mobile: string
    password: string
    userName?: string
    /** The notebooks that log in with it; mixture notes need one that knows them. */
    notebooks?: { pid: string; supportMixNote: boolean }[]
    /** The assistant's free points are still to be offered. */
    isNewUser?: boolean
  }): Account
  /** Logs a further device in, as the login window would. */
  logIn(who: Who): Session
  /** The code last sent to a phone number. */
  lastSms(to: { mobile: string }): { code: string }

  /** A person uses the page behind a link of the command-line tool. */
  useCliLink(action: CliLinkAction): void

  /** The notebook writes a new note. */
  createNote(note: Who & { note: Partial<CloudNote> & { type: string }; content: NoteContent }): CloudNote
  /** The notebook changes properties, or the content with them. */
  changeNote(change: Which & { note?: Partial<CloudNote>; content?: NoteContent }): CloudNote
  deleteNote(which: Which): CloudNote
  /** The notebook records on: the recording gets one more part, the transcript grows. */
  appendRecording(which: Which): Promise<CloudNote>

  /** Another client writes into a chat with the assistant, or starts one; unread unless it says otherwise. */
  writeChat(write: ChatWrite): CloudChat
  setChatBehaviour(behaviour: ChatBehaviour): void

  /** The notebook asks the assistant on the desktop. Here and below, `userId` may be left out when one is linked. */
  askFromNotebook(question: NotebookAsk): CloudChat
  stopFromNotebook(stop: Partial<Who> & { chatId: string }): void
  /** What the desktop has told the notebook. */
  linkFrames(who?: Partial<Who>): LinkFrame[]
  /** Breaks the link, as a bad network does. */
  dropNotebookLink(who?: Partial<Who>): void
  /** The gateway puts the desktop offline. */
  putLinkOffline(who?: Partial<Who>): void
  readChat(which: Partial<Who> & { chatId: string }): CloudChat

  /** A phone scans the latest QR code of the assistant's settings, and confirms it unless `state` says otherwise. */
  scanWechatCode(scan?: Parameters<WechatBots['scan']>[0]): void
  /** The person binds another computer, so this one's login ends. */
  unbindWechat(): void
  /** Somebody writes to the bot. */
  writeFromWechat(letter: WechatLetter): { messageId: string }
  /** What the bot has sent to WeChat, oldest first. */
  wechatMessages(): readonly SentToWechat[]

  /** Fills an account with a few dozen records of every kind, worth reading. */
  seedSample(who: Who): Promise<void>
  /** Fills an account with thousands of them. */
  seedLarge(account: Who & LargeAccount): Promise<void>

  /** Another device sends something to the file station; `content` is a file in Base64. */
  sendToStation(parcel: Who & Omit<StationParcel, 'bytes'> & { content?: string }): Promise<Record<string, unknown>>

  /** The service side answers a feedback. */
  replyFeedback(reply: Who & { feedbackId: number; msg: string; solved?: boolean }): void
  publishUpdate(release: NewRelease): Promise<Release>

  fault(fault: Fault): void
  clearFaults(): void
  /** Outdates tokens: every access token, or one device's user token or login. */
  outdate(what: { access?: boolean; userToken?: string; how?: 'token' | 'login' }): void
  kick(who: Who & { deviceId?: string }): void
  push(message: Who & { body: unknown }): void

  /** Requests received, oldest first; `path` is the end of an address. */
  requests(filter?: { path?: string }): LoggedRequest[]
  clearRequests(): void
  /** Everything stored for a user, by table. */
  state(who: Who): Record<string, unknown[]>
}

const NOTEBOOK = 'notebook'

export function createControl(parts: CloudParts): Control {
  const { accounts, notes, store, faults, requests, push, feedback, updates } = parts
  return {
    createAccount({ mobile, password, userName, notebooks = [{ pid: 'N10', supportMixNote: true }], isNewUser }) {
      const account = accounts.create(mobile, password, userName ? { userName } : {})
      if (!isNewUser) store.table('tokenGrants').set(account.userId, 'grant', { userId: account.userId })
      for (const notebook of notebooks) store.table('notebooks').set(account.userId, notebook.pid, notebook)
      return account
    },
    logIn({ userId }) {
      const { loginMobile } = accounts.get(userId)
      return { ...accounts.logIn(userId), token: accounts.newAccessToken(), loginMobile }
    },
    lastSms({ mobile }) {
      const code = accounts.lastCode(mobile)
      if (!code) throw new Refusal(500, '没有发送过验证码')
      return { code }
    },

    useCliLink: (action) => parts.cliLinks.act(action),

    createNote: ({ userId, note, content }) => notes.create(accounts.get(userId).userId, note, content, NOTEBOOK),
    changeNote({ userId, noteId, note = {}, content }) {
      const updateTime = Date.now()
      if (!content) return notes.change(userId, noteId, { updateTime, ...note }, NOTEBOOK)
      return notes.save(userId, { ...notes.get(userId, noteId), updateTime, ...note }, content, NOTEBOOK)
    },
    deleteNote: ({ userId, noteId }) => notes.change(userId, noteId, { isDel: 1 }, NOTEBOOK),
    appendRecording: ({ userId, noteId }) => growRecording(parts, userId, noteId, NOTEBOOK),

    writeChat: (write) => parts.chats.write(write),
    setChatBehaviour: (behaviour) => parts.chats.behave(behaviour),

    askFromNotebook: (question) => parts.gateway.ask(question),
    stopFromNotebook: ({ userId, chatId }) => parts.gateway.tell(userId ?? parts.gateway.linkedUser(), 'Stop', chatId),
    linkFrames: ({ userId } = {}) => parts.gateway.received(userId),
    dropNotebookLink: ({ userId } = {}) => parts.gateway.drop(userId),
    putLinkOffline: ({ userId } = {}) => parts.gateway.putOffline(userId),
    readChat: ({ userId, chatId }) => parts.chats.read(userId ?? parts.gateway.linkedUser(), chatId),

    scanWechatCode: (scan) => parts.wechat.scan(scan),
    unbindWechat: () => parts.wechat.unbind(),
    writeFromWechat: (letter) => parts.wechat.write(letter),
    wechatMessages: () => parts.wechat.received(),

    seedSample: ({ userId }) => seedSampleAccount(parts, accounts.get(userId).userId),
    seedLarge: ({ userId, ...size }) => seedLargeAccount(parts, accounts.get(userId).userId, size),

    sendToStation: ({ userId, content, ...parcel }) =>
      parts.station.send(accounts.get(userId).userId, {
        ...parcel,
        ...(content !== undefined && { bytes: Buffer.from(content, 'base64') }),
      }),

    replyFeedback: ({ userId, feedbackId, msg, solved }) => feedback.reply(userId, feedbackId, msg, solved),
    publishUpdate: (release) => updates.publish(release),

    fault: (fault) => faults.add(fault),
    clearFaults: () => faults.clear(),
    outdate({ access, userToken, how = 'token' }) {
      if (access) accounts.outdateAccessTokens()
      const login = userToken ? accounts.loginOf(userToken) : undefined
      if (login) accounts.outdate(login, how)
    },
    kick: ({ userId, deviceId }) => push.kick(userId, deviceId),
    push: ({ userId, body }) => push.send(userId, body),

    requests: (filter = {}) => requests.list(filter.path),
    clearRequests: () => requests.clear(),
    state: ({ userId }) => store.dump(userId),
  }
}

/** Answers POST /control/NAME: 200 with the result, 400 with the reason. */
export async function serveControl(
  control: Control,
  store: Store,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): Promise<void> {
  const answer = (status: number, body: unknown) => {
    response.writeHead(status, { 'content-type': 'application/json; charset=utf-8' })
    response.end(JSON.stringify(body ?? null))
  }
  // A web page open in the developer's browser has an origin; nothing that may order the cloud about has one.
  if (request.headers.origin || request.method !== 'POST') return answer(403, { message: 'POST from a program only' })
  const name = url.pathname.slice('/control/'.length)
  const action = Object.entries(control).find(([key]) => key === name)?.[1] as
    | ((argument: unknown) => unknown)
    | undefined
  if (!action) return answer(404, { message: `no control named ${name}` })
  try {
    const body: unknown = JSON.parse((await readBody(request)).toString('utf8') || '{}')
    if (!isRecord(body)) return answer(400, { message: 'the body is a JSON object' })
    const result = await action(body)
    await store.flush()
    answer(200, result)
  } catch (error) {
    answer(400, { message: errorMessage(error) })
  }
}
