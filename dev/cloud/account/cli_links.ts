import { randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Refusal, textField, type Call, type Json, type Routes } from '../server/call.ts'
import { readBody } from '../server/request_reader.ts'
import type { Store, Table } from '../server/store.ts'
import { htmlPage } from '../support/web_pages.ts'
import type { Account, Accounts, Login } from './accounts.ts'

export const CLI_LINK_PAGE = '/cli-login'

const LINK_LIFE_MS = 10 * 60_000
const RANGES = [0, 90, 30, 7]
const KINDS = { note: '笔记', schedule: '日程', office: '文档' } as const

/** What the page lets outside tools reach, in the form in which the command-line tool gets it. */
interface CliSettings {
  readonly noteQueryRangeDays: number
  readonly capabilities: Readonly<Record<keyof typeof KINDS, boolean>>
}

interface Link {
  readonly pollKey: string
  /** The installation that it belongs to. */
  readonly sn: string
  expireAt: number
  /** Who is signed in on the page. */
  userId: string
}

/** What a person does on the page behind a link. */
export interface CliLinkAction {
  /** The newest link, when left out. */
  readonly pollKey?: string
  /** Signs in, or switches to that account. */
  readonly userId?: string
  readonly settings?: CliSettings
  /** The link is dead from now on. */
  readonly isDead?: boolean
}

/** The links by which the command-line tool signs in, and the page behind them. */
export class CliLinks {
  private readonly accounts: Accounts
  private readonly settings: Table<CliSettings>
  private readonly links = new Map<string, Link>()

  constructor(accounts: Accounts, store: Store) {
    this.accounts = accounts
    this.settings = store.table('cliSettings')
  }

  act({ pollKey, userId, settings, isDead }: CliLinkAction): void {
    const link = pollKey ? this.links.get(pollKey) : [...this.links.values()].at(-1)
    if (!link || link.expireAt <= Date.now()) throw new Refusal(500, '链接已失效')
    if (userId) link.userId = this.accounts.get(userId).userId
    if (settings) this.settings.set(link.userId, 'settings', settings)
    if (isDead) link.expireAt = 0
  }

  routes(): Routes {
    const user = '/tavik-api/user/'
    return {
      [`${user}getCliLoginUrl`]: {
        beforeLogin: true,
        handle: (call) => this.issue(call, textField(call, 'sn') || `cli-${randomBytes(8).toString('hex')}`, ''),
      },
      [`${user}getCliWebTempToken`]: (call) => ({
        token: randomBytes(16).toString('hex'),
        ...this.issue(call, textField(call, 'sn'), call.userId),
      }),
      [`${user}getCliLoginResult`]: {
        beforeLogin: true,
        handle: (call) => {
          const link = this.links.get(textField(call, 'pollKey'))
          if (!link || link.sn !== textField(call, 'sn') || link.expireAt <= Date.now()) return { status: -1 }
          return link.userId ? { status: 2, userId: link.userId, ...this.logIn(link) } : { status: 0 }
        },
      },
      [`${user}getCliStatus`]: (call) => {
        const link = [...this.links.values()].findLast(({ sn }) => sn === textField(call, 'sn'))
        if (!link || link.expireAt <= Date.now()) throw new Refusal(500, '链接已失效')
        const userChange = link.userId !== call.userId
        const settings = this.settings.get(link.userId, 'settings')
        return {
          userChange,
          loginUserId: link.userId,
          ...(userChange ? this.logIn(link) : {}),
          ...(settings ? { cliSettings: JSON.stringify({ version: 1, ...settings }) } : {}),
        }
      },
      [`${user}getUserByPhoneOrUserId`]: (call) => {
        const { userId, loginMobile, userName, userPhoto } = this.accounts.get(textField(call, 'userInfo'))
        return { detail: { userId, loginMobile, userName, userPhoto } }
      },
    }
  }

  async servePage(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
    const pollKey = url.searchParams.get('key') ?? ''
    const link = this.links.get(pollKey)
    const show = (title: string, body: string) => {
      const page = htmlPage(title, body)
      response.writeHead(200, { 'content-type': page.type }).end(page.body)
    }
    if (!link || link.expireAt <= Date.now())
      return show('链接已失效', '<h1>链接已失效</h1><p>请重新生成登录链接。</p>')
    if (request.method !== 'POST')
      return show('命令行工具', linkPage(this.accounts.all(), link.userId, this.settingsOf(link)))
    const form = new URLSearchParams((await readBody(request)).toString('utf8'))
    this.act({ pollKey, ...actionOf(form) })
    response.writeHead(303, { location: url.pathname + url.search }).end()
  }

  private settingsOf({ userId }: Link): CliSettings {
    const all = { note: true, schedule: true, office: true }
    return this.settings.get(userId, 'settings') ?? { noteQueryRangeDays: 0, capabilities: all }
  }

  private issue(call: Call, sn: string, userId: string): Json {
    const pollKey = randomBytes(16).toString('hex')
    const expireAt = Date.now() + LINK_LIFE_MS
    this.links.set(pollKey, { pollKey, sn, expireAt, userId })
    return { pollKey, sn, expireAt, url: `${call.origin}${CLI_LINK_PAGE}?key=${pollKey}` }
  }

  private logIn({ userId, sn }: Link): Pick<Login, 'sn' | 'userToken' | 'refreshToken'> {
    const { userToken, refreshToken } = this.accounts.logIn(userId, sn)
    return { sn, userToken, refreshToken }
  }
}

function actionOf(form: URLSearchParams): CliLinkAction {
  const userId = form.get('userId')
  if (userId) return { userId }
  if (form.has('dead')) return { isDead: true }
  const capabilities = { note: form.has('note'), schedule: form.has('schedule'), office: form.has('office') }
  return { settings: { noteQueryRangeDays: Number(form.get('days')), capabilities } }
}

/** Stands for the maker's page: one button signs in as each account that this cloud has. */
function linkPage(accounts: readonly Account[], signedIn: string, settings: CliSettings): string {
  const people = accounts.map(({ userId, loginMobile }) =>
    userId === signedIn
      ? `<p><b>${loginMobile} 已登录</b></p>`
      : `<p><button name="userId" value="${userId}">以 ${loginMobile} 登录</button></p>`,
  )
  const kinds = Object.entries(KINDS).map(
    ([kind, name]) =>
      `<label><input type="checkbox" name="${kind}" ${settings.capabilities[kind as keyof typeof KINDS] ? 'checked' : ''}>${name}</label> `,
  )
  const ranges = RANGES.map(
    (days) =>
      `<option value="${days}" ${days === settings.noteQueryRangeDays ? 'selected' : ''}>${days ? `最近${days}天` : '全部数据'}</option>`,
  )
  const permissions = `<h3>外部工具可访问</h3><form method="post">${kinds.join('')}<select name="days">${ranges.join('')}</select> <button>保存</button></form>`
  return `<h1>墨笺笔记命令行工具</h1><form method="post">${people.join('')}</form>${signedIn ? permissions : ''}<form method="post"><p><button name="dead" value="1">使链接失效</button></p></form>`
}
