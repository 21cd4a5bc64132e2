/** What people find in the sample account, over the messages that the search panel uses. */
import { mkdir, rename, rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WAIT_MS } from '../../../dev/time_limits.ts'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import { ensureDemoAccount } from '../../../dev/cloud/demo_account.ts'
import type { SearchResultPage } from '../../base/core_events.ts'
import type { MixtureNoteContent } from '../../base/model/mixture_note_model.ts'
import type { NimbleRecord } from '../../base/model/nimble_model.ts'
import { escapeKeyword } from '../../base/search_keyword.ts'
import { htmlOfPage } from '../../note_format/page_text/page_html.ts'
import { removeHtml } from '../../note_format/text/html_text.ts'
import { SyncDevice } from '../testing/sync_device.ts'
import { KeywordPattern } from './keyword_pattern.ts'
import type { SearchHit } from './search_helper.ts'

/**
 * All tests share this cloud, account and device, so what one test changes the later ones see.
 */
const cloud = await startCloud()
const { mobile } = await ensureDemoAccount(cloud)
const { userId = '' } = cloud.accounts.byMobile(mobile) ?? {}
const device = await SyncDevice.open(cloud, userId)
const { core } = device

beforeAll(async () => {
  // The list is known only after the sync, and the contents are downloaded one by one so that
  // there are files to search.
  await device.sync()
  const notes = await device.ask('/list/list')
  for (const { noteId, type: noteType = '' } of notes) await device.ask('/sync/downloadNote', { noteId, noteType })
  // The to-do that the last of the queries below looks for.
  await device.ask('/things/add', { title: '问守桥人的电话', localId: '0' })
})
afterAll(async () => {
  await device.close()
  await cloud.close()
})

/** Takes the oldest page that has not been read; several may have come together. */
async function nextPage(): Promise<SearchResultPage> {
  const page = await core.waitFor('search_note_result')
  // Removes the page with all events before it; otherwise the next call would be given the same
  // page again.
  core.events.splice(0, core.events.findIndex(({ data }) => data === page) + 1)
  return page
}

/** Asks for page after page, as the search panel does. */
async function pagesFrom(first: SearchResultPage): Promise<SearchResultPage[]> {
  // The flag 31 ends the walk. Before that, each page is asked for only when the one before has
  // arrived.
  if (first.endFlag === 31) return [first]
  core.send('search_next')
  return [first, ...(await pagesFrom(await nextPage()))]
}

async function pagesOf(keyword: string): Promise<SearchResultPage[]> {
  core.send('start_search', { keyword })
  return pagesFrom(await nextPage())
}

const search = async (keyword: string) => (await pagesOf(keyword)).flatMap(({ data }) => data as SearchHit[])
/**
 * Notes have a noteName, to-dos and schedules a title, books a name. A nimble hit carries the name
 * of its note.
 */
const name = ({ item }: SearchHit) => {
  const { noteName, title, name: bookName } = item as Record<string, string>
  return noteName ?? title ?? bookName
}

/**
 * The named record has to be among the hits, but others may be there too. A keyword with a space
 * holds several words that must stand on one line.
 */
const QUERIES: readonly (readonly [keyword: string, name: string])[] = [
  ['廊桥选题', '廊桥选题会纪要'],
  ['80 张', '廊桥选题会纪要'],
  ['屋顶', '廊桥选题会纪要'],
  ['十二万字', '廊桥选题会纪要'],
  ['小满 广告', '廊桥选题会纪要'],
  ['充电宝', '进山三天的安排'],
  ['六点出门', '进山三天的安排'],
  ['老木匠家', '进山三天的安排'],
  ['冬天谁来扫雪', '进山三天的安排'],
  ['三节苗', '木拱是怎么编起来的'],
  ['压桥的石头', '木拱是怎么编起来的'],
  ['牛头', '木拱是怎么编起来的'],
  ['八角', '外婆的酱萝卜'],
  ['冰糖 半斤', '外婆的酱萝卜'],
  ['第七天', '外婆的酱萝卜'],
  ['再接再厉', '校样里最常见的错，以及怎样一眼看出来'],
  ['\\u4e00', '校样里最常见的错，以及怎样一眼看出来'],
  ['松弛', '校样里最常见的错，以及怎样一眼看出来'],
  ['崇祯五年', '抄一段《湖心亭看雪》'],
  ['湖心亭', '抄一段《湖心亭看雪》'],
  ['两三粒', '抄一段《湖心亭看雪》'],
  ['四十一个', '给作者的信（没有寄）'],
  ['陈老师', '给作者的信（没有寄）'],
  ['鲫鱼', '周末'],
  ['图书馆', '周末'],
  ['1200x', '排版脚本备忘'],
  ['wc -m', '排版脚本备忘'],
  ['WORD counts', '排版脚本备忘'],
  ['9%', '排版脚本备忘'],
  ['mkdir small', '排版脚本备忘'],
  ['*.tif', '排版脚本备忘'],
  ['发行', '周三编前会'],
  ['下周三再说', '周三编前会'],
  ['钉子会锈', '老木匠谈木拱'],
  ['一道一道刻', '老木匠谈木拱'],
  ['巧者和之', '读《考工记》札记'],
  ['天有时', '读《考工记》札记'],
  ['重檐', '桥屋的样子'],
  ['案头这三本', '五月想读的书'],
  ['五月', '五月想读的书'],
  ['沙沙', '封面纸样对比'],
  ['2B', '封面纸样对比'],
  ['偏黄', '封面纸样对比'],
  ['十一处', '三校记录'],
  ['图注', '三校记录'],
  ['秋分', '全书六章'],
  ['守桥人的一天', '全书六章'],
  ['采石场', '进山三天的安排'],
  ['电话', '问守桥人的电话'],
]

test('words are found wherever they stand, each note once', async () => {
  // Failures are collected, so one run tells every keyword that missed and what was found instead.
  const missed: string[] = []
  for (const [keyword, wanted] of QUERIES) {
    const hits = await search(keyword)
    // Only notes are counted, as a nimble record of the same note is a hit of its own with the
    // same noteId.
    const ids = hits.filter(({ type }) => type === 0).map(({ item }) => (item as { noteId: string }).noteId)
    expect(new Set(ids).size).toBe(ids.length)
    if (!hits.some((hit) => name(hit) === wanted)) missed.push(`${keyword}: ${hits.map(name).join(', ')}`)
  }
  expect(missed).toEqual([])
})

test('a recording is found by words that were said side by side, and shows them', async () => {
  const [hit] = await search('下周三再说')
  expect(hit?.searchSummary).toContain('下周三再说')
  // both signs are said there, but not one after the other
  expect((await search('下雨')).map(name)).not.toContain('周三编前会')
})

test('the head of a page file is neither found nor shown', async () => {
  expect(await search('初版使用')).toEqual([])
  // Exactly one hit is expected, and its summary may show neither "version" nor nine digits in a
  // row.
  expect(await search('2B')).toMatchObject([{ searchSummary: expect.not.stringMatching(/version|\d{9}/) as string }])
})

test('a page that cannot be read hides no other page', async () => {
  const [hit] = await search('2B')
  const { noteId = '' } = (hit?.item ?? {}) as { noteId?: string }
  const { note } = await device.ask('/note/getDetail', { noteId })
  const content = note?.content as MixtureNoteContent | undefined
  const page = join(core.folders.data, noteId, 'res', content?.pages[0]?.src['page.bin'] ?? '')
  await rename(page, `${page}.away`)
  // A folder in the place of the file makes reading fail with an error other than that of a
  // missing file.
  await mkdir(page)
  try {
    expect(await search('2B')).toMatchObject([{ item: hit?.item }])
  } finally {
    // The folder has to go first, as it occupies the path that the file returns to.
    await rmdir(page)
    await rename(`${page}.away`, page)
  }
})

test('a locked note is found by its name or its link, never by what it says', async () => {
  expect(await search('11.80')).toEqual([])
  const [locked] = await search('印厂报价单')
  // The whole hit is turned into text, so a leak in any of its fields is noticed.
  expect(JSON.stringify(locked)).not.toMatch(/城东|11\.80|四千册/)
  const { noteId = '' } = (locked?.item ?? {}) as { noteId?: string }
  // The id is encoded in the link and decoded by the search; the note itself is the single hit.
  expect((await search(`strivo://note/${encodeURIComponent(noteId)}`)).map(name)).toEqual(['印厂报价单'])
})

test('the star of a locked note says nothing, and still can be followed', async () => {
  // Keeps the nimble records among the hits; the note that holds the same words may be found as
  // well.
  const stars = (await search('落笔沙沙')).flatMap(({ item, type }) => (type === 2 ? [item as NimbleRecord] : []))
  const [{ localId, noteId } = { localId: '', noteId: '' }] = stars
  await device.ask('/list/setEncrypt', { noteId })
  expect(await search('落笔沙沙')).toEqual([])
  // The text shown in place of the locked one must not become a hit either.
  expect((await search('此笔记已加密')).filter(({ type }) => type === 2)).toEqual([])
  // Asks for the list anew on each call, so every check sees the present state.
  const star = async () => (await device.ask('/nimble/list', { days: 0 })).find((one) => one.localId === localId)
  expect(await star()).toMatchObject({ content: '此笔记已加密', src: {} })
  // The content cannot be changed while the note is locked, but putting the record on top still
  // works.
  await expect(device.ask('/nimble/update', { localId, content: '改' })).rejects.toThrow('此笔记已加密')
  await device.ask('/nimble/setIsTop', { localId, isTop: true })
  expect(await star()).toMatchObject({ starFlag: true })
  await device.ask('/list/cancelEncrypt', { noteId })
  expect((await star())?.content).toContain('落笔沙沙')
})

test('a new search ends the old one', async () => {
  // The pages of an undisturbed search, to compare with those of one that interrupts another.
  const alone = await pagesOf('八角')
  core.send('start_search', { keyword: '桥' })
  await nextPage()
  // Sent without waiting for answers, so requests of the old search are still open when the new
  // one starts.
  for (let asked = 0; asked < 30; asked++) core.send('search_next')
  core.send('start_search', { keyword: '八角' })
  // What was sent before the core heard of the new search comes before its first page, and nothing after it.
  let first = await nextPage()
  // Only the first page of a search has isStart, which tells it from late pages of the old one.
  while (!first.isStart) first = await nextPage()
  expect(await pagesFrom(first)).toEqual(alone)
  expect((await search('八角')).map(name)).toEqual(['外婆的酱萝卜'])
})

test('pages that are asked for at the same time hold every hit once', async () => {
  const wanted = (await search('的')).map(name)
  core.send('start_search', { keyword: '的' })
  for (let asked = 0; asked < 100; asked++) core.send('search_next')
  const hits: SearchHit[] = []
  // Reads 101 pages: one for the start and one for each of the 100 requests. Requests after the
  // end are answered too, with pages that add no hits.
  for (let read = 0; read <= 100; read++) hits.push(...((await nextPage()).data as SearchHit[]))
  expect(hits.map(name)).toEqual(wanted)
})

test('odd keywords get their end', async () => {
  // Many of these mean something in a regular expression or would be invalid there, and the last
  // is half of a surrogate pair. What they find does not matter, only that each search ends.
  for (const keyword of ['{2}', '[', ']', '^', '$', '(', '\\', '|', 'a{1,}', 'a{2}{3}', '墨{999999}', ']-[', '\ud83d'])
    await search(keyword)
  // The core still answers other requests afterwards.
  await expect(core.call('/list/list')).resolves.toMatchObject({ code: 200 })
})

/**
 * Prepares the keyword as `SearchHelper.start` does, and gives -1 when there is no hit.
 */
const find = (keyword: string, text: string) =>
  new KeywordPattern(escapeKeyword(keyword).trim().split(/\s+/)).search(text)?.start ?? -1

// In "bar foo, foo bar" the hit begins at 4, as the words after the first are looked for from
// there on. In "x.|cat" the word stands at 3, and the two signs before it move the beginning back
// to 1.
test.each([
  ['foo bar', 'foo and bar', 0],
  ['foo bar', 'bar and foo', -1],
  ['foo bar', 'bar foo, foo bar', 4],
  ['foo bar', 'foo\nfoo bar', 4],
  ['a.b', 'a+b', 0],
  ['a+b', 'a-b', -1],
  ['a+b', 'xa+b', 1],
  ['墨 2', '纸墨笔砚 12', 1],
  ['cat', 'x.|cat', 1],
  ['<b', 'x &lt;b', 2],
  ['<b', 'x <b', 2],
  ['{2}', '第{2}页', 1],
  ['$100', '约 $100', 2],
  [' ', '任何', 0],
])('%j in %j begins at %i', (keyword, text, place) => {
  expect(find(keyword, text)).toBe(place)
})

test('long lines and texts full of signs are searched in one walk', () => {
  const started = performance.now()
  const long = 'ab'.repeat(100_000)
  // A million lines of two characters come before the only line with both words, so the hit begins
  // at 2,000,000.
  expect(find('桥 路', `${'桥\n'.repeat(1_000_000)}桥路`)).toBe(2_000_000)
  // One line of 200,000 characters without an x: the first word occurs again and again, and yet
  // there is no hit.
  for (const keyword of ['ab ba x', 'a.{1,}.{1,}x', 'b|c x', 's s x', '.{100}x']) find(keyword, long)
  // Signs that open something and are never closed tempt a search to run to the end of the text
  // from each of them.
  for (const sign of ['<', '<div>', '<a "', '&', '<!--']) removeHtml(sign.repeat(100_000))
  for (const sign of ['[', '[](', '![', '*', '_', '`', '~~', '](', '[a](']) removeHtml(htmlOfPage(sign.repeat(100_000)))
  // Anything that grows with the square takes minutes here.
  expect(performance.now() - started).toBeLessThan(WAIT_MS)
})
