import { KeyedQueue } from '../../../base/async.ts'
import { IPC_EVENT, type SearchResultPage } from '../../../base/core_events.ts'
import { type IPCServer, ipcServer } from '../../../base/ipc/ipc_server.ts'
import { once } from '../../../base/once.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import {
  BookSearchHelper,
  NimbleSearchHelper,
  ScheduleSearchHelper,
  ThingsSearchHelper,
} from '../../search/helpers/list_searchers.ts'
import { NoteSearchHelper } from '../../search/helpers/note_search_helper.ts'
import type { KindPage, SearchHelper, SearchRequest } from '../../search/search_helper.ts'

/** In the order of their codes and of their bits in the end flags. */
const KINDS: readonly { getInstance(): SearchHelper }[] = [
  NoteSearchHelper,
  ThingsSearchHelper,
  NimbleSearchHelper,
  ScheduleSearchHelper,
  BookSearchHelper,
]
const ALL_ENDED = 2 ** KINDS.length - 1

interface Search {
  readonly keyword: string
  /** The kind that was asked last. */
  recycle: number
  endFlag: number
  /** Pages are found one after the other: two at once would share the searcher's place, and skip or repeat records. */
  readonly queue: KeyedQueue
}

/** The running search; a new one takes its place, and what the former still finds is not sent. */
let search = newSearch('')

export const registerSearchEvents = once((server: IPCServer = ipcServer) => {
  server.on('start_search', (request) => {
    search = newSearch(String(request.keyword ?? ''))
    inTurn(search, (current) => startSearch(current, request))
  })
  server.on('search_next', () => inTurn(search, searchNext))
})

function newSearch(keyword: string): Search {
  return { keyword, recycle: 0, endFlag: 0, queue: new KeyedQueue() }
}

/** What a replaced search still wanted is dropped: the searchers belong to the new one. */
function inTurn(current: Search, find: (current: Search) => Promise<void>): void {
  current.queue
    .run('page', async () => (current === search ? find(current) : undefined))
    .catch((error: unknown) => LOG_ERR('[search] a page could not be sent', error))
}

async function startSearch(current: Search, request: SearchRequest): Promise<void> {
  const { keyword } = current
  LOG_INF(`[search] start length=${keyword.length}`)
  const pages: KindPage[] = []
  for (const kind of KINDS) {
    pages.push(await orEnd(current.keyword, () => kind.getInstance().start({ ...request, keyword })))
    if (current !== search) return
  }
  const [notes] = pages
  const data = pages.flatMap((page) => page.data)
  answer({ keyword: notes?.keyword ?? keyword, isStart: true, data, end: pages.every((page) => page.end) })
}

async function searchNext(current: Search): Promise<void> {
  if (current.endFlag === ALL_ENDED) {
    answer({ keyword: current.keyword, data: [], isStart: false, end: true, endFlag: ALL_ENDED })
    return
  }
  do current.recycle = (current.recycle + 1) % KINDS.length
  while (current.endFlag & (1 << current.recycle))
  const kind = current.recycle
  const page = await orEnd(current.keyword, () => KINDS[kind]?.getInstance().next())
  if (current !== search) return
  if (page.end) current.endFlag |= 1 << kind
  answer({ ...page, endFlag: current.endFlag })
}

/** A kind that fails has ended: the page waits for an answer to everything that it asks. */
async function orEnd(keyword: string, find: () => Promise<KindPage> | undefined): Promise<KindPage> {
  const ended = { keyword, isStart: false, data: [], end: true }
  try {
    return (await find()) ?? ended
  } catch (error) {
    LOG_ERR('[search] a kind could not be searched', error)
    return ended
  }
}

const answer = (page: SearchResultPage) => ipcServer.send(IPC_EVENT.SEARCH_NOTE_RESULT, page)
