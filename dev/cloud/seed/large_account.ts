/*
 * Fills one account with generated folders, tags, notes, schedules, to-dos and books, written
 * through the same parts that serve the devices. Files are stored first, because that takes
 * awaiting; the records follow in one synchronous callback. Inside it containers come before their
 * contents, as notes, to-dos and books pick from the folders made earlier. All chance comes from
 * one seeded generator, so the order of the draws decides the result: an extra draw anywhere
 * changes everything after it.
 */
import { NOTE_TYPE } from '../../../src/base/constants.ts'
import type { CloudParts } from '../cloud.ts'
import type { CloudNote } from '../notes/notes.ts'
import { NoteFiles } from './note_contents.ts'
import { samplePageNotes } from './page_notes.ts'
import { richText } from './rich_text.ts'
import { BOOK_FILES, bookRecord, storeBookFiles } from '../books/sample_shelf.ts'
import { schedule, storeFiles } from './sample_account.ts'
import { SAMPLE_TEXTS } from './material/sample_texts.ts'

export interface LargeAccount {
  /** The same number gives the same account, up to the dates, which count from today. */
  readonly seed?: number
  /**
   * When left out, the numbers are 10000 notes, 500 folders, 3000 schedules, 2000 to-dos and 500
   * books.
   */
  readonly notes?: number
  readonly folders?: number
  readonly schedules?: number
  readonly things?: number
  readonly books?: number
}

const DAY = 24 * 60 * 60_000
const PLACES =
  '河西 东山 南浦 北关 石桥 柳溪 白塔 青石 长亭 沙洲 竹林 老街 渡口 茶山 云岭 双溪 古驿 雁门 临江 桃坞'.split(' ')
/**
 * Besides being parts of names, these twenty words each become a tag and a list of to-dos.
 */
const TOPICS =
  '采访 校样 选题 图注 合同 封面 书评 日程 账目 食谱 读书 会议 旅行 修缮 目录 录音 草稿 信件 纸样 排期'.split(' ')
const ENDINGS = '记录 提要 初稿 二稿 清单 问答 补遗 备忘 随想 摘抄'.split(' ')

/** Fills an account with thousands of records of every kind. */
export async function seedLargeAccount(
  parts: CloudParts,
  userId: string,
  { seed = 1, notes = 10_000, folders = 500, schedules = 3000, things = 2000, books = 500 }: LargeAccount = {},
): Promise<void> {
  const now = Date.now()
  const random = randomNumbers(seed)
  const below = (limit: number) => Math.floor(random() * limit)
  // Needs a list with something in it and throws otherwise, so callers check for empty lists
  // first.
  const one = <T>(list: readonly T[]): T => {
    const item = list[below(list.length)]
    if (item === undefined) throw new Error('nothing to choose from')
    return item
  }
  // Four numbers of 32 bits as eight hex digits each; the padding keeps every id at 32 characters.
  const id = () =>
    Array.from({ length: 4 }, () =>
      below(2 ** 32)
        .toString(16)
        .padStart(8, '0'),
    ).join('')
  // Squaring crowds the times towards today: a draw of 0.5 gives 225 days ago, not 450. The last
  // hour stays free, so nothing lies in the future.
  const time = () => now - Math.floor(random() ** 2 * 900 * DAY) - 3_600_000

  // Notes of the notebook's kinds share their files: each device still fetches them for every note.
  const pages = await Promise.all(
    samplePageNotes().map(async (sample, i) => {
      const files = new NoteFiles(`shared${i}`)
      // The content is made before the files are stored, since it is handed the collection that
      // storeFiles then saves.
      const content = JSON.stringify(sample.content(files, now - 30 * DAY))
      await storeFiles(parts, userId, files)
      return { type: sample.type, wavTime: sample.wavTime ?? 0, summary: sample.summary, content: { content } }
    }),
  )
  await storeBookFiles(parts, userId)
  // Only running text is used: lines that begin as a picture, a table or a rule are left out, as
  // they make no sense when shuffled.
  const lines = SAMPLE_TEXTS.flatMap(({ text }) => text.trim().split('\n')).filter((line) => !/^(!|\||---)/.test(line))

  // The number covers the records saved inside, 16700 with the defaults: twice the books leaves
  // room for their folders, and the 200 for tags and to-do lists. A new kind of record has to be
  // added to it.
  parts.store.writeInThePast(notes + folders + schedules + things + 2 * books + 200, () => {
    const dirs: { dirId: string; dirName: string; depth: number }[] = []
    for (let i = 0; i < folders; i++) {
      // The first tenth lies at the top, so there is always a parent to choose from. Later folders
      // get one in four of five cases, and only from depth 3 or less, so nesting ends at 4.
      const parent = i > folders / 10 && random() < 0.8 ? one(dirs.filter(({ depth }) => depth < 4)) : undefined
      const dirName = `${one(PLACES)}${one(TOPICS)}${i + 1}`
      const sent = { dirId: id(), dirName, pid: parent?.dirId ?? '0', sort: i, createTime: time() }
      // Children refer to the id that save returns, not to the one that was sent.
      dirs.push({ dirId: parts.folders.save(userId, sent).dirId, dirName, depth: (parent?.depth ?? 0) + 1 })
    }
    const tags = TOPICS.map((tagName) => {
      const createTime = time()
      return parts.tags.save(userId, { tagId: id(), tagName, createTime, updateTime: createTime }).tagId
    })

    for (let i = 0; i < notes; i++) {
      const updateTime = time()
      // About a tenth of the notes go to the default folder, and all of them if there are no
      // folders, which also keeps one from throwing.
      const dir = random() < 0.1 || !dirs.length ? { dirId: '0', dirName: '默认' } : one(dirs)
      const isTop = random() < 0.02 ? 1 : 0
      const note: Partial<CloudNote> = {
        noteId: id(),
        noteName: `${one(PLACES)}${one(TOPICS)}${one(ENDINGS)} ${i + 1}`,
        dir: dir.dirId,
        dirName: dir.dirName,
        tagIds: random() < 0.2 ? one(tags) : '',
        createTime: updateTime - below(DAY),
        updateTime,
        isTop,
        topTime: isTop && updateTime,
        appDel: random() < 0.02 ? 1 : 0,
      }
      if (random() < 0.4) {
        // Type, recording time and summary come from the sample, while name, folder and times stay
        // the note's own.
        const { content, ...page } = one(pages)
        parts.notes.create(userId, { ...note, ...page }, content)
        continue
      }
      // Usually 3 to 27 lines; one note in ten may have up to 122, so that long texts occur as
      // well.
      const source = Array.from({ length: 3 + below(random() < 0.1 ? 120 : 25) }, () => one(lines)).join('\n')
      const { html, contentText } = richText(source, String)
      const extContent = JSON.stringify({ mceStyle: '2' })
      const rich = { type: NOTE_TYPE.RICH, contentText, html, attachments: [], noteVersion: '2', pages: [], extContent }
      const summary = contentText.slice(0, 100)
      parts.notes.create(userId, { ...note, type: NOTE_TYPE.RICH, summary }, { content: JSON.stringify(rich) })
    }

    const firstId = 1000 // above those of the sample events, which may be there as well
    // With 3000 schedules these are 2850 single ones; the loop further down makes the other 150
    // repeat and carries on with the ids.
    const single = Array.from({ length: Math.ceil(schedules * 0.95) }, (_, i) => {
      const hour = 8 + below(11)
      const title = `${one(PLACES)}${one(TOPICS)}`
      // The days run from 500 before today to 229 after it, and each event lasts an hour or an
      // hour and a half.
      return schedule(now, firstId + i, title, below(730) - 500, `${hour}:00`, `${hour + 1}:${one(['00', '30'])}`)
    })
    // saveDay replaces the whole file of a day, so all schedules of one date must be gathered and
    // saved together.
    for (const [dayTime, scheduleList] of Map.groupBy(single, ({ startTimeStr }) => startTimeStr.slice(0, 10)))
      parts.calendar.saveDay(userId, dayTime, '', { userId, dayTime, path: '', pageList: [], scheduleList })
    for (let i = single.length; i < schedules; i++) {
      const first = schedule(now, firstId + i, `${one(TOPICS)}例会`, -below(300), '10:00', '11:00')
      const repeatDays = String(1 + below(7))
      parts.calendar.saveRepeating(userId, { ...first, repeatDays, repeatStartTime: first.startTime, repeatEndTime: 0 })
    }

    const lists = TOPICS.map((name) =>
      parts.things.saveFolder(userId, { localId: id(), dirId: id(), name, createTime: time() }),
    )
    for (let i = 0; i < things; i++) {
      const createTime = time()
      // Three in ten to-dos lie in list 0, which is not among the lists saved above.
      const list = random() < 0.3 ? { localId: '0', dirId: '' } : one(lists)
      const doneFlag = random() < 0.7 ? 1 : 0
      parts.things.save(userId, {
        id: id(),
        title: `${one(PLACES)}的${one(TOPICS)}${i + 1}`,
        sn: 'gad-tn',
        isTop: 0,
        topTime: 0,
        doneFlag,
        doneTime: doneFlag && createTime + DAY,
        delFlag: 0,
        createTime,
        updateTime: createTime,
        localId: list.localId,
        dirId: list.dirId,
        expireTime: random() < 0.5 ? createTime + below(30 * DAY) : 0,
        fromNote: 0,
        extInfo: '[]',
      })
    }

    const shelves = Array.from({ length: Math.ceil(books / 10) }, (_, seq) => {
      const createTime = time()
      // Every fourth folder, beginning with the first, gets sourceFrom 1 and the others 0.
      const sourceFrom = seq % 4 ? 0 : 1
      const folder = { name: `${one(PLACES)}${one(TOPICS)}${seq + 1}`, bookSource: 1, parentFolderId: '0', status: 0 }
      return parts.shelf.saveFolder(userId, { ...folder, cloudId: id(), sourceFrom, seq, createTime })
    })
    for (let i = 0; i < books; i++) {
      const book = one(BOOK_FILES)
      const record = bookRecord(book, time(), book.file)
      // A book may only go into a folder with the same sourceFrom; where there is none, it stays
      // at the top under 0.
      const own = shelves.filter(({ sourceFrom }) => sourceFrom === record.sourceFrom)
      const parentFolderId = own.length && random() < 0.8 ? one(own).cloudId : '0'
      parts.shelf.saveBook(userId, { ...record, cloudId: id(), name: `${i + 1} ${book.name}`, parentFolderId })
    }
  })
}

/** Numbers from 0 to 1, the same ones for the same seed. */
function randomNumbers(seed: number): () => number {
  // The state is kept as an unsigned number of 32 bits; each call moves it on by a fixed step and
  // mixes a copy, so the mixing never feeds back into it.
  let state = seed >>> 0
  return () => {
    state = (state + 0x6d2b79f5) >>> 0
    let value = Math.imul(state ^ (state >>> 15), state | 1)
    value ^= value + Math.imul(value ^ (value >>> 7), value | 61)
    // Dividing by 2 ** 32 gives 0 at the least and never quite 1. That is why below(11) ends at 10
    // and one never reaches past its list.
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32
  }
}
