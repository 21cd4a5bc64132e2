import type { CoreEvents } from '../../../base/core_events.ts'
import type { CoreAnswer, CoreRoute, CoreRoutes } from '../../../base/core_routes.ts'
import type { CoreRequestInput } from '../../../base/page_records.ts'
import { parseQuery } from '../../../base/utils/query_text.ts'
import { startBridge } from '../../../page_bridge/index.ts'
import { FakeHost } from './fake_host.ts'
import '../theme/reset.css' // what is measured has the size that it has in the program

/**
 * The program around a page, in memory. Every page test finds `shell`, `main` and `docuTransfer` in place: the real
 * page bridges on a main process that lives here.
 *
 *     fakeBridge.onCore('/note/getDetail', ({ noteId }) => ({ note: null, mindPos: [] }))
 *     fakeBridge.onCloud(config.URL_USER.code_login, () => ({ code: 200, data: user }))
 *     fakeBridge.raise('notify_main', { event: 'theme', data: 'dark' })
 *     expect(fakeBridge.sentOn('new_window')).toEqual([{ name: 'feedback' }])
 */
class FakeBridge extends FakeHost {
  /** Requests to the core in their order; parameters as the core sees them, as text. */
  readonly coreCalls: { method: string; route: string; params: Record<string, string | string[]> }[] = []
  readonly cloudCalls: { url: string; fields: Record<string, string | string[]>; headers: Headers }[] = []
  isCoreDown = false
  isCloudDown = false
  private readonly coreHandlers = new Map<string, (params: never) => unknown>()
  private readonly cloudHandlers = new Map<string, (fields: Record<string, string>) => unknown>()

  /** Answers a route with its data, or with a whole envelope when it has a `code` and a `msg`; or with a `Response`. */
  onCore<R extends CoreRoute>(
    route: R,
    handler: (
      params: Record<keyof CoreRoutes[R]['params'], string>,
    ) => CoreRoutes[R]['data'] | CoreAnswer | Response | Promise<CoreRoutes[R]['data'] | CoreAnswer | Response>,
  ): void {
    this.coreHandlers.set(route, handler)
  }

  /** Answers a cloud address with the body of the reply, or with a `Response`. */
  onCloud(url: string, handler: (fields: Record<string, string>) => unknown): void {
    this.cloudHandlers.set(url, handler)
  }

  /** An event of the core, as `ipcClient` hears it. */
  raiseCore<K extends keyof CoreEvents>(event: K, data: CoreEvents[K]): void {
    this.raise('CENTRE_MSG_DISTRIBUTE_R', { event, data })
  }

  /** Forgets answers, files and everything that was sent, and empties page storage. */
  override reset(): void {
    super.reset()
    this.coreCalls.length = 0
    this.cloudCalls.length = 0
    this.coreHandlers.clear()
    this.cloudHandlers.clear()
    this.isCoreDown = false
    this.isCloudDown = false
    localStorage.clear()
  }

  override async invoke<T>(channel: string, ...args: unknown[]): Promise<T> {
    if (channel !== 'core-call') return super.invoke(channel, ...args)
    await super.invoke('core-auth-sign-request', ...args)
    const { method, path, body } = args[0] as CoreRequestInput
    const request = new Request(`http://127.0.0.1:46588${path}`, { method, ...(method !== 'GET' && { body }) })
    const response = await this.fetch(request)
    return { status: response?.status, text: await response?.text() } as T
  }

  /** The network as the page sees it; undefined for the page's own files. */
  async fetch(request: Request): Promise<Response | undefined> {
    const url = new URL(request.url)
    if (url.origin === location.origin || !url.protocol.startsWith('http')) return undefined
    const text = (await request.clone().text()) || url.search.slice(1)
    const fields = text.startsWith('{') ? (JSON.parse(text) as ReturnType<typeof parseQuery>) : parseQuery(text)
    const address = url.origin + url.pathname
    if (url.hostname === '127.0.0.1' && !this.cloudHandlers.has(address)) {
      if (this.isCoreDown) throw new TypeError('Failed to fetch')
      this.coreCalls.push({ method: request.method, route: url.pathname, params: fields })
      return reply(this.coreHandlers.get(url.pathname), fields, toEnvelope)
    }
    if (this.isCloudDown) throw new TypeError('Failed to fetch')
    this.cloudCalls.push({ url: address, fields, headers: request.headers })
    return reply(this.cloudHandlers.get(address), fields, (body) => body)
  }
}

async function reply(
  handler: ((fields: never) => unknown) | undefined,
  fields: object,
  wrap: (data: unknown) => unknown,
): Promise<Response> {
  if (!handler) return new Response('no test answers this address', { status: 404 })
  const answer = await handler(fields as never)
  return answer instanceof Response ? answer : Response.json(wrap(answer))
}

const toEnvelope = (data: unknown): unknown =>
  typeof data === 'object' && data !== null && 'code' in data && 'msg' in data ? data : { code: 200, msg: '成功', data }

// the test runner loads this module once as set-up and once more for the test's own import
const page = globalThis as { strivoFakeBridge?: FakeBridge }
const BRIDGES = ['reader_api', 'preview_api', 'login_api', 'personal_api', 'export_api', 'main_api'] as const

export const fakeBridge = (page.strivoFakeBridge ??= install())

function install(): FakeBridge {
  const bridge = new FakeBridge()
  localStorage.clear() // the last test file of this browser may have left something
  for (const name of BRIDGES) startBridge(bridge, name)
  Object.assign(globalThis, { queryLocalFonts: async () => [{ family: 'Noto Sans' }, { family: 'LXGW WenKai' }] })
  const realFetch = globalThis.fetch.bind(globalThis)
  globalThis.fetch = async (input, init) => {
    const request = new Request(input, init)
    return (await bridge.fetch(request)) ?? realFetch(request)
  }
  return bridge
}
