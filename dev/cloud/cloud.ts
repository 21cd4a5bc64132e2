import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { WebSocketServer } from 'ws'
import { AssistantModels } from './ai/assistant_models.ts'
import { AiTasks } from './ai/ai_tasks.ts'
import { Chats } from './ai/chats.ts'
import { Dictation, DICTATION_PATH } from './ai/dictation.ts'
import { homeCardRoutes } from './ai/home_cards.ts'
import { MODEL_SERVICE_PATH, serveModelCall } from './ai/model_service.ts'
import { OWN_MODELS_PATH, serveOwnModels } from './ai/own_models.ts'
import { NOTEBOOK_GATEWAY_PATH, NotebookGateway } from './ai/notebook_gateway.ts'
import { packSkill, SKILL_PACKAGES_PATH, skillMarketRoutes } from './ai/skill_market.ts'
import { AiPanels, PANEL_STREAM_PATH } from './ai/panels.ts'
import { automationTaskRoutes } from './ai/automation_tasks.ts'
import { WECHAT_BOT_PATH, WechatBots } from './ai/wechat_bot.ts'
import { Accounts } from './account/accounts.ts'
import { CLI_LINK_PAGE, CliLinks } from './account/cli_links.ts'
import { Articles } from './articles/articles.ts'
import { Calendar } from './planner/calendar.ts'
import { CalendarAccounts } from './planner/calendar_accounts.ts'
import type { Routes } from './server/call.ts'
import { createControl, serveControl, type Control } from './control.ts'
import { serveCall, serveFile } from './server/dispatch.ts'
import { Drive } from './drive/drive.ts'
import { FileStation } from './drive/file_station.ts'
import { FeedbackDesk } from './support/feedback.ts'
import { Faults } from './server/faults.ts'
import { Folders } from './notes/folders.ts'
import { Notes } from './notes/notes.ts'
import { noteUploadRoutes } from './notes/note_uploads.ts'
import { Objects } from './notes/objects.ts'
import { profileRoutes } from './account/profile.ts'
import { Push } from './server/push.ts'
import { readingServiceRoutes } from './books/reading_service.ts'
import { assistantProfileRoutes } from './ai/assistant_profile.ts'
import { ratingRoutes } from './ai/ratings.ts'
import { recognitionRoutes } from './ai/recognition.ts'
import { RequestLog } from './server/request_log.ts'
import { Shelf } from './books/shelf.ts'
import { Shares } from './notes/shares.ts'
import { signInRoutes } from './account/sign_in.ts'
import { Store } from './server/store.ts'
import { Tags } from './notes/tags.ts'
import { Things } from './planner/things.ts'
import { Updates } from './support/updates.ts'

export interface CloudOptions {
  /** 0 takes a free port. */
  readonly port?: number
  /** Where the cloud keeps its data; left out, in a temporary folder that goes with it. */
  readonly folder?: string
}

/** The parts of a running cloud that share one memory. */
export interface CloudParts {
  readonly store: Store
  readonly accounts: Accounts
  readonly cliLinks: CliLinks
  readonly notes: Notes
  readonly folders: Folders
  readonly tags: Tags
  readonly chats: Chats
  readonly models: AssistantModels
  readonly gateway: NotebookGateway
  readonly wechat: WechatBots
  readonly shelf: Shelf
  readonly articles: Articles
  readonly drive: Drive
  readonly station: FileStation
  readonly calendar: Calendar
  readonly calendarAccounts: CalendarAccounts
  readonly things: Things
  readonly feedback: FeedbackDesk
  readonly updates: Updates
  readonly objects: Objects
  readonly push: Push
  readonly faults: Faults
  readonly requests: RequestLog
}

export interface RunningCloud extends CloudParts {
  /** The address to write into a marker file "dev.config". */
  readonly url: string
  readonly control: Control
  close(): Promise<void>
}

/** Starts a cloud on 127.0.0.1 that behaves as the maker's does, as far as the program can tell. */
export async function startCloud({ port = 0, folder }: CloudOptions = {}): Promise<RunningCloud> {
  const dataFolder = folder ?? mkdtempSync(join(tmpdir(), 'strivo-cloud-'))
  const store = new Store(dataFolder)
  const accounts = new Accounts(store)
  const push = new Push(accounts)
  const objects = new Objects(store)
  const notes = new Notes(store, push)
  const folders = new Folders(store, push)
  const tags = new Tags(store, push)
  const shares = new Shares(store, notes, objects)
  const shelf = new Shelf(store)
  const calendar = new Calendar(store, push)
  const things = new Things(store)
  const feedback = new FeedbackDesk(store)
  const updates = new Updates(store, objects)
  const chats = new Chats(store)
  const gateway = new NotebookGateway(chats, store)
  const parts: CloudParts = {
    store,
    accounts,
    cliLinks: new CliLinks(accounts, store),
    notes,
    folders,
    tags,
    models: new AssistantModels(store),
    chats,
    gateway,
    wechat: new WechatBots(store),
    shelf,
    articles: new Articles(store),
    drive: new Drive(store),
    station: new FileStation(store, objects, push),
    calendar,
    calendarAccounts: new CalendarAccounts(store),
    things,
    feedback,
    updates,
    objects,
    push,
    faults: new Faults(),
    requests: new RequestLog(),
  }
  const control = createControl(parts)
  const panels = new AiPanels(accounts, objects, parts.faults)
  const dictation = new Dictation(parts.requests, parts.faults)
  const routes = new Map(
    Object.entries<Routes[string]>({
      ...signInRoutes(accounts, store),
      ...parts.cliLinks.routes(),
      ...objects.routes(),
      ...notes.routes(),
      ...noteUploadRoutes(notes),
      ...folders.routes(),
      ...tags.routes(),
      ...parts.models.routes(),
      ...chats.routes(),
      ...gateway.routes(),
      ...dictation.routes(),
      ...automationTaskRoutes(store),
      ...skillMarketRoutes,
      ...homeCardRoutes,
      ...shelf.routes(),
      ...parts.articles.routes(),
      ...parts.drive.routes(),
      ...parts.station.routes(),
      ...calendar.routes(),
      ...parts.calendarAccounts.routes(),
      ...things.routes(),
      ...feedback.routes(),
      ...updates.routes(),
      ...profileRoutes(accounts, objects, store),
      ...readingServiceRoutes(store),
      ...new AiTasks(store, notes, objects).routes(),
      ...panels.routes(),
      ...ratingRoutes(store),
      ...shares.routes(),
      ...recognitionRoutes,
      ...assistantProfileRoutes(store),
    }).map(([path, route]) => [path, typeof route === 'function' ? { handle: route } : route]),
  )

  const server = createServer((request, response) => {
    serve(request, response).catch((error: unknown) => {
      if (response.destroyed) return
      console.error(`[cloud] ${request.method} ${request.url?.split('?')[0]} failed`, error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    })
  })
  // clients close idle connections; on a busy machine a request would meet one that the server is just closing
  server.keepAliveTimeout = 0

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', `http://${request.headers.host ?? '127.0.0.1'}`)
    if (url.pathname.startsWith('/control/')) return serveControl(control, store, request, response, url)
    if (url.pathname === CLI_LINK_PAGE) return parts.cliLinks.servePage(request, response, url)
    const fault = parts.faults.take(url.pathname)
    if (url.pathname === MODEL_SERVICE_PATH) return serveModelCall(parts, request, response, url, fault)
    if (url.pathname.startsWith(WECHAT_BOT_PATH)) return parts.wechat.serve(request, response, url, fault)
    if (url.pathname.startsWith(OWN_MODELS_PATH)) return serveOwnModels(request, response, url.pathname, fault)
    if (url.pathname.startsWith(SKILL_PACKAGES_PATH)) {
      const skill = await packSkill(url.pathname.slice(SKILL_PACKAGES_PATH.length, -'.zip'.length))
      return void response.writeHead(skill ? 200 : 404, { 'content-type': 'application/zip' }).end(skill)
    }
    const route = routes.get(url.pathname)
    if (route) return serveCall(parts, route, { request, response, url, fault })
    return serveFile(parts, shares, { request, response, url, fault })
  }

  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request, socket, head) => {
    const path = request.url?.split('?')[0]
    if (!['/ws', PANEL_STREAM_PATH, NOTEBOOK_GATEWAY_PATH, DICTATION_PATH].includes(path ?? ''))
      return void socket.destroy()
    sockets.handleUpgrade(request, socket, head, (client) => {
      if (path === '/ws') push.connect(client)
      else if (path === NOTEBOOK_GATEWAY_PATH) gateway.connect(client, request)
      else if (path === DICTATION_PATH) dictation.connect(client, request)
      else panels.stream(client, request).catch((error: unknown) => console.error('[cloud] stream failed', error))
    })
  })
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))
  return {
    ...parts,
    control,
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      push.close()
      for (const socket of sockets.clients) socket.terminate()
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      await store.flush()
      if (!folder) rmSync(dataFolder, { recursive: true, force: true })
    },
  }
}
