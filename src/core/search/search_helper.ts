/*
 * Walks lists of records and gathers the hits into pages of at most five. `start` sets up the
 * keyword and the position, then `doStart` gives the first page; each `next` goes on from
 * `searchIndex`. Long walks pause regularly so that other work gets its turn. Calls of `findHits`
 * within one search must not overlap, because they share that position.
 */
import { escapeKeyword } from '../../base/search_keyword.ts'
import { KeywordPattern } from './keyword_pattern.ts'

const HITS_PER_PAGE = 5
/**
 * The time after which a walk gives way, checked between records.
 */
const STEP_MS = 20

export interface SearchRequest {
  readonly keyword: string
  readonly orderType?: string | number
  readonly ascType?: string | number
}

export interface SearchHit {
  readonly item: unknown
  readonly code: true
  readonly searchSummary?: string
  /** The kind: 0 notes, 1 to-dos, 2 nimble records, 3 schedules, 4 books. */
  readonly type: number
}

export interface KindPage {
  readonly keyword: string
  readonly isStart: boolean
  readonly data: SearchHit[]
  readonly end: boolean
}

/** Searches one kind of records, page by page. A new search takes the place of the one under way, which then ends. */
export abstract class SearchHelper {
  keyword = ''
  keywordArr: string[] = []
  keywordsReg = new KeywordPattern([])
  searchIndex = 0
  private run = 0

  async start(args: SearchRequest): Promise<KindPage> {
    // Raised before anything else, so a walk that is waiting sees on waking that it has been
    // replaced.
    this.run++
    this.keyword = escapeKeyword(args.keyword)
    this.keywordArr = this.keyword.trim().split(/\s+/)
    this.keywordsReg = new KeywordPattern(this.keywordArr)
    // Has to be reset before `doStart`, which may already search.
    this.searchIndex = 0
    return { ...(await this.doStart(args)), isStart: true }
  }

  abstract next(): Promise<KindPage>
  protected abstract doStart(args: SearchRequest): Promise<KindPage>

  /** Examines records from `searchIndex` on, up to a page of hits. */
  protected async findHits<T>(
    records: readonly T[],
    examine: (record: T, place: number) => SearchHit | undefined | Promise<SearchHit | undefined>,
  ): Promise<SearchHit[]> {
    const { run } = this
    const hits: SearchHit[] = []
    let pauseAt = performance.now() + STEP_MS
    for (const record of records.slice(this.searchIndex)) {
      const found = examine(record, this.searchIndex)
      // Only promises are awaited; plain answers go on at once.
      const hit = found instanceof Promise ? await found : found
      // By now the position may belong to a new search, so it must not be raised.
      if (run !== this.run) return []
      this.searchIndex++
      // The fifth hit ends the page, with the position already behind it.
      if (hit && hits.push(hit) === HITS_PER_PAGE) return hits
      if (performance.now() < pauseAt) continue
      await new Promise(setImmediate)
      if (run !== this.run) return []
      pauseAt = performance.now() + STEP_MS
    }
    return hits
  }

  protected page(data: SearchHit[], end: boolean): KindPage {
    return { keyword: this.keyword, isStart: false, data, end }
  }
}

/** Searches a list of records by one text of each. */
export abstract class ListSearchHelper<T> extends SearchHelper {
  dataList: readonly T[] = []
  protected abstract readonly type: number
  protected abstract load(): readonly T[]
  protected abstract textOf(record: T): string

  next = (): Promise<KindPage> => this.search()

  async search(): Promise<KindPage> {
    const { dataList, type } = this
    const data = await this.findHits(dataList, (record): SearchHit | undefined =>
      this.keywordsReg.matches(this.textOf(record)) ? { item: this.show(record), code: true, type } : undefined,
    )
    // When the fifth hit is the last record, its page is the end and no empty one follows.
    return this.page(data, this.searchIndex >= dataList.length)
  }

  /**
   * Subclasses can add to what is shown without changing what is compared.
   */
  protected show(record: T): unknown {
    return record
  }

  protected doStart(): Promise<KindPage> {
    // Later pages walk this same list, so positions stay valid.
    this.dataList = this.load()
    return this.search()
  }
}
