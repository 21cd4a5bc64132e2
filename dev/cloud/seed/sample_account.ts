/*
 * Fills one account with sample data whose dates are all counted back or forward from `now`.
 * `seedSampleAccount` saves folders and tags first, because notes carry their ids, then the rich
 * notes and the page notes, and only then what refers to notes by name: the transcribed note, the
 * chats and the calendar. Files are stored before the note that shows them is created.
 * `richContent`, `storeFiles` and `schedule` are exported and depend only on their arguments and
 * the sample assets, not on a seeded account.
 */
import { createHash, randomUUID } from 'node:crypto'
import { NOTE_TYPE } from '../../../src/base/constants.ts'
import { NOTE_SOURCE } from '../../../src/base/model/note_relations_model.ts'
import { seedSampleChats, seedSampleTasks } from './sample_chats.ts'
import { seedArticles } from '../articles/sample_site.ts'
import type { CloudParts } from '../cloud.ts'
import { seedShelf } from '../books/sample_shelf.ts'
import { seedStation } from '../drive/file_station.ts'
import { seedDrive } from '../drive/sample_drive.ts'
import { newId } from '../notes/notes.ts'
import { asset } from './assets.ts'
import { inDaytime } from './daytime.ts'
import { textOfHandwriting } from './linked_text.ts'
import { NoteFiles } from './note_contents.ts'
import { samplePageNotes } from './page_notes.ts'
import { richText } from './rich_text.ts'
import { SAMPLE_TEXTS } from './material/sample_texts.ts'

/**
 * A parent has to stand before its children: `seedSampleAccount` saves the folders in this order
 * and knows the id of a parent only once it is saved. The position also becomes the sort number.
 */
const FOLDERS: readonly (readonly [name: string, parent?: string])[] = [
  ['会议'],
  ['读书'],
  ['古籍', '读书'],
  ['小说', '读书'],
  ['家里'],
  ['审稿'],
  ['选题'],
  ['廊桥', '选题'],
  ['手艺人', '选题'],
]

/** Opens the encrypted notes of the sample account. */
export const SAMPLE_READING_PASSWORD = '1234'

const md5 = (content: string | Buffer) => createHash('md5').update(content).digest('hex')
/**
 * Milliseconds here, whereas the `ago` of a sample counts minutes.
 */
const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** Fills an account with notes of every kind, folders, tags, schedules, to-dos and books, all dated from today. */
export async function seedSampleAccount(parts: CloudParts, userId: string, now = Date.now()): Promise<void> {
  const { accounts, folders, tags, notes } = parts
  // The account keeps the MD5 digest of the reading password and not the password itself.
  accounts.change(userId, { readPwd: md5(SAMPLE_READING_PASSWORD) })
  parts.models.seedSample(userId)
  seedSampleTasks(parts.store, userId)
  // Maps folder names to directory ids. The default folder is entered as '0' without being saved,
  // so folders without a parent get '0' as their `pid`.
  const dirs = new Map([['默认', '0']])
  for (const [i, [dirName, parent]] of FOLDERS.entries()) {
    // The first folder is 90 days old and each later one a day younger, down to 82 days for the
    // ninth, so a child is younger than its parent.
    const createTime = now - (90 - i) * DAY
    const folder = folders.save(userId, { dirName, pid: dirs.get(parent ?? '默认'), sort: i, createTime })
    dirs.set(dirName, folder.dirId)
  }
  const tagIds = new Map(
    ['廊桥', '引文', '出差'].map((tagName) => {
      const time = now - 80 * DAY
      return [tagName, tags.save(userId, { tagName, createTime: time, updateTime: time }).tagId]
    }),
  )
  // An unknown folder name falls back to directory '0', yet `dirName` keeps the name as given.
  const place = (folder: string) => ({ dir: dirs.get(folder) ?? '0', dirName: folder })
  // Takes minutes and gives milliseconds: an `ago` of 260 goes back 15,600,000 ms, and `inDaytime`
  // then adjusts the result. The creation time is derived from the adjusted time, 47 minutes
  // earlier, so the two keep their order. A pinned note uses its update time as `topTime`.
  const times = (ago: number, isTop = false) => {
    const updateTime = inDaytime(now - ago * MINUTE)
    return { createTime: updateTime - 47 * MINUTE, updateTime, isTop: isTop ? 1 : 0, topTime: isTop ? updateTime : 0 }
  }

  for (const sample of SAMPLE_TEXTS) {
    const noteId = newId()
    // The id is drawn before the note exists because the stored picture names begin with it.
    const { content, contentText, pictures } = richContent(noteId, sample.text)
    // Handwritten pages join the same `pictures` map, so the loop below stores them too.
    // `attachments` was already built inside `richContent` and therefore doesn't list them.
    const pages = (sample.ink ?? []).map(({ page, file }) => {
      const path = `${noteId}_${file}`
      pictures.set(path, asset(file))
      return { number: page, path, scale: 1 }
    })
    for (const [name, picture] of pictures) await parts.objects.put(userId, 'image', name, picture)
    // The order of the spreads matters: for a note in the recycle bin the last one replaces the
    // `dirName` set by `place` with the same name after a slash.
    const note = {
      noteId,
      type: NOTE_TYPE.RICH,
      noteName: sample.name,
      summary: contentText.slice(0, 100),
      tagIds: (sample.tags ?? []).map((tag) => tagIds.get(tag)).join(','),
      ...place(sample.folder),
      ...times(sample.ago, sample.isTop),
      isEncrypt: sample.isEncrypt ? 1 : 0,
      ...(sample.isInRecycleBin ? { appDel: 1, dirName: `/${sample.folder}` } : {}),
    }
    // The ink pages take the place of the empty `pages` that `richContent` puts in.
    notes.create(userId, note, { content: JSON.stringify({ ...content, pages }) })
  }

  for (const { name, folder, ago, isTop, type, summary, wavTime = 0, content } of samplePageNotes()) {
    const noteId = newId()
    const time = times(ago, isTop)
    const files = new NoteFiles(noteId.slice(0, 10))
    // `content` is handed `files` and has to run before `storeFiles` goes through the list in it.
    // The body is kept as text until the files are stored.
    const body = JSON.stringify(content(files, time.createTime))
    await storeFiles(parts, userId, files)
    const note = { noteId, type, noteName: name, summary, wavTime, ...place(folder), ...time }
    notes.create(userId, note, { content: body })
  }
  // `times` wants minutes, so the milliseconds are divided first: 1,440 minus 100 is 1,340 minutes
  // ago. The source note has to exist by now, as it is found by name.
  linkReadingNotes(parts, userId, place('古籍'), times(DAY / MINUTE - 100))
  seedSampleChats(parts, userId, now)
  seedCalendar(parts, userId, now)
  seedThings(parts, userId, now)
  await seedShelf(parts, userId, now)
  await seedDrive(parts, userId, now)
  await seedStation(parts.station, userId, now, asset)
  seedArticles(parts, userId, now)
}

/**
 * Pieces go up one after another, and the flag is false for the first and true for those that
 * follow it. Awaiting each `put` keeps the order, which running them in parallel would not.
 */
export async function storeFiles({ objects }: CloudParts, userId: string, { files }: NoteFiles): Promise<void> {
  for (const { dir, name, pieces } of files)
    for (const [i, piece] of pieces.entries()) await objects.put(userId, dir, name, piece, i > 0)
}

/** The content of a rich note with its pictures by stored name. */
export function richContent(noteId: string, source: string) {
  // Keyed by stored name, so a picture that the text shows twice is one entry and one attachment.
  // The callback fills it while `richText` runs, which is why the attachments are built
  // afterwards.
  const pictures = new Map<string, Buffer>()
  const { html, contentText } = richText(source, (file) => {
    const bytes = asset(file)
    // Note id, digest of the bytes and the extension from the last dot on: `a.jpg` gives
    // `<id>_<digest>.jpg`. The file name needs a dot for this to work.
    const name = `${noteId}_${md5(bytes)}${file.slice(file.lastIndexOf('.'))}`
    pictures.set(name, bytes)
    return name
  })
  const attachments = [...pictures].map(([name, bytes]) => ({
    id: name,
    type: 'image',
    objectName: name,
    objectNameThumbnail: '',
    fileSize: bytes.length,
    fileSizeThumbnail: 0,
    uploaded: true,
  }))
  // A JSON string inside the content, which callers serialise again, so a reader has to parse
  // twice.
  const extContent = JSON.stringify({ mceStyle: '2' })
  const content = { type: NOTE_TYPE.RICH, contentText, html, attachments, noteVersion: '2', pages: [], extContent }
  return { content, contentText, pictures }
}

/** A text note made from the handwriting of another note, linked to it. */
function linkReadingNotes({ notes }: CloudParts, userId: string, place: object, times: object): void {
  // Found by the exact name given in page_notes.ts; if there is no such note, the function ends
  // without creating anything.
  const source = notes.list.all(userId).find(({ noteName }) => noteName === '读《考工记》札记')
  if (!source) return
  const { pages } = JSON.parse(notes.contents.get(userId, source.noteId)?.content ?? '') as {
    pages: { name: string }[]
  }
  // `page` is an index into the pages of the source note, whose stored name is used; a page that
  // isn't there gives an empty name.
  const block = (page: number, blockName: string, image: string) => ({
    pageName: pages[page]?.name ?? '',
    blockName,
    image,
  })
  const { html, contentText, ocrInfo } = textOfHandwriting([
    block(0, 'block01', 'kaogong_1.png'),
    block(1, 'block10', 'kaogong_2.png'),
  ])
  const extContent = JSON.stringify({ mceStyle: '2', ocrInfo })
  const content = { type: NOTE_TYPE.RICH, contentText, html, attachments: [], noteVersion: '2', pages: [], extContent }
  const name = { noteName: '读《考工记》札记（转写）', summary: contentText.slice(0, 100), oldNoteId: source.noteId }
  const note = { type: NOTE_TYPE.RICH, ...name, ...place, ...times }
  // The relation needs the id and times of the new note, so the note is created first and these
  // are taken from what `create` returns.
  const { noteId, createTime, updateTime } = notes.create(userId, note, { content: JSON.stringify(content) })
  const relation = { noteId: source.noteId, noteType: source.type, textNoteId: noteId, createTime, updateTime }
  notes.saveRelation(userId, { ...relation, textNoteSource: NOTE_SOURCE.WRITING_OCR })
}

const two = (value: number) => String(value).padStart(2, '0')
const dayText = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
/**
 * Uses the local time zone, as `setHours` in `schedule` does, so the text and the milliseconds of
 * an event agree.
 */
const timeText = (date: Date) =>
  `${dayText(date)} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** A schedule `inDays` from today; without times it lasts the whole day. */
export function schedule(now: number, id: number, title: string, inDays: number, from?: string, to?: string) {
  // Moves by whole days and then sets the local clock, so the hour of `now` has no effect. Missing
  // parts count as zero: "15:00" is 15:00:00.000.
  const at = (time: string) => {
    const date = new Date(now + inDays * DAY)
    const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(Number)
    date.setHours(hours, minutes, seconds, 0)
    return date
  }
  // Without times the event runs from 00:00:00 to 23:59:59. With only `from` it lasts until the
  // end of that day.
  const [start, end] = [at(from ?? '00:00'), at(to ?? '23:59:59')]
  return {
    // Ids are seconds: those of a day ago cannot be drawn again by a computer that has not synced yet.
    id: Math.floor(now / 1000) - 86_400 + id,
    uuid: String(Math.floor(now / 1000) - 86_400 + id),
    type: 0,
    title,
    summary: '',
    desc: '',
    startTime: start.getTime(),
    endTime: end.getTime(),
    startTimeStr: timeText(start),
    endTimeStr: timeText(end),
    startDay: start.getTime(),
    endDay: end.getTime(),
    hasScheduleTime: !!from,
    advanceTime: from ? 15 * MINUTE : -1,
    allDayAdvTime: 900,
    configTime: !!from,
    sn: '',
    extInfo: '[]',
    remindState: 0,
    uid: '',
    outOfDate: false,
    delFlag: 0,
  }
}

function seedCalendar({ calendar, calendarAccounts, notes }: CloudParts, userId: string, now: number): void {
  /** Notes linked to an event, by their names. */
  const linked = (...names: string[]) => {
    // Names that match no note are simply left out, so an event may end up with fewer links than
    // names.
    const found = notes.list.all(userId).filter(({ noteName }) => names.includes(String(noteName)))
    const links = found.map(({ noteId, noteName, type }) => ({ noteId, noteName, noteType: Number(type) }))
    return { extInfo: JSON.stringify(links) }
  }
  // Only the end of this helper event is used. Spread over the all-day trip that starts in 3 days,
  // it makes the trip last until 23:59:59 on day 5, three days in all. The event with id 0 itself
  // is not saved.
  const { endTime, endDay, endTimeStr } = schedule(now, 0, '', 5)
  const singles = [
    schedule(now, 11, '见作者', -25, '15:00', '16:30'),
    schedule(now, 12, '审第二章', -22, '14:00', '17:00'),
    schedule(now, 13, '陪外婆复查', -18, '08:30', '11:00'),
    schedule(now, 14, '看二校样', -15, '14:00', '16:00'),
    schedule(now, 15, '读书会', -12, '19:00', '21:00'),
    schedule(now, 16, '选照片', -9, '10:00', '11:30'),
    schedule(now, 17, '和发行通电话', -3, '16:00', '16:30'),
    schedule(now, 1, '和小满改第一章', -1, '15:00', '16:30'),
    { ...schedule(now, 2, '选题会', 0, '14:00', '15:30'), ...linked('周三编前会', '封面纸样对比') },
    schedule(now, 3, '取纸样', 0, '17:30', '18:00'),
    schedule(now, 4, '还图书馆的书', 1),
    { ...schedule(now, 5, '进山看桥', 3), endTime, endDay, endTimeStr, ...linked('进山三天的安排') },
    schedule(now, 6, '拜访老木匠，带录音', 4, '13:30', '17:00'),
    schedule(now, 18, '回程的车', 5, '16:00', '19:00'),
    schedule(now, 7, '给外婆过生日', 9),
    schedule(now, 8, '三校交稿', 12, '10:00', '11:00'),
    schedule(now, 19, '看封面打样', 15, '14:00', '15:00'),
  ]
  // A day is saved with its whole list at once, so events are grouped by the date part of their
  // start, the first ten characters. The two events of today share one list, and the trip is filed
  // under its first day only.
  const days = Map.groupBy(singles, ({ startTimeStr }) => startTimeStr.slice(0, 10))
  for (const [dayTime, scheduleList] of days)
    calendar.saveDay(userId, dayTime, '', { userId, dayTime, path: '', pageList: [], scheduleList })

  // `days` holds weekday numbers as `getDay` counts them, with 0 for Sunday, joined by
  // underscores: '2_5' is Tuesday and Friday.
  const repeating = (id: number, title: string, days: string, from: string, to: string) => {
    // four weeks ago, or on the next day after that on which it takes place
    const isMeant = (day: number) => days.split('_').includes(String(new Date(now + day * DAY).getDay()))
    // Six offsets are tried and -22 is the seventh, so one of them must hit the weekday. If today
    // is Monday, '2_5' fails at -28, a Monday, and starts at -27, a Tuesday.
    const first = schedule(now, id, title, [-28, -27, -26, -25, -24, -23].find(isMeant) ?? -22, from, to)
    calendar.saveRepeating(userId, { ...first, repeatDays: days, repeatStartTime: first.startTime, repeatEndTime: 0 })
  }
  repeating(101, '编前会', '3', '10:00', '11:00')
  repeating(102, '游泳', '2_5', '19:00', '20:00')

  const yesterday = dayText(new Date(now - DAY))
  const html =
    '<h2>做完的</h2><ol data-mce-type="orderList" start="1"><li>第一章开头重写了一遍，从守桥人扫地写起。</li><li>四种纸样看完，选乙。</li></ol><h2>明天</h2><p>选题会；取纸样。</p>'
  const report = { reportDate: yesterday, type: 0, name: `日报(${yesterday})`, sn: '', delFlag: 0 }
  calendar.saveReport(userId, { ...report, createTime: now - DAY, updateTime: now - DAY }, JSON.stringify({ html }))

  calendarAccounts.save(userId, { id: '1', space: 'iPhone', createTime: now - 40 * DAY, updateTime: now - DAY })
}

function seedThings({ things }: CloudParts, userId: string, now: number): void {
  // Keeps the saved folders by name, because a to-do needs both `localId` and `dirId` of its list.
  const lists = new Map(
    ['廊桥', '进山要带的', '审稿', '家里'].map((name, i) => {
      const time = now - (60 + i) * DAY
      return [name, things.saveFolder(userId, { localId: randomUUID(), name, createTime: time, updateTime: time })]
    }),
  )
  // Due days count from today, and negative ones are past. `undefined` holds the place of a
  // missing due day or list when a later value follows.
  const todos: readonly (readonly [title: string, list?: string, dueInDays?: number, done?: boolean])[] = [
    ['问守桥人的电话', '廊桥', 1],
    ['重写第一章开头，传给大家看', '廊桥', 2],
    ['问印厂要三种内文纸样', '廊桥', 0],
    ['给摄影师回信', '廊桥', -2, true],
    ['图集的授权找谁谈', '廊桥'],
    ['核对图注里的左右', '廊桥', 8],
    ['给旧照片编号', '廊桥', -6, true],
    ['录音笔，多带一副电池', '进山要带的', 2],
    ['卷尺', '进山要带的'],
    ['给老木匠的茶叶', '进山要带的', undefined, true],
    ['雨衣', '进山要带的', undefined, true],
    ['第二章的引文逐条查出处', '审稿', 5],
    ['译名对照表', '审稿', undefined, true],
    ['买萝卜、豆腐、小葱', '家里', 0],
    ['修阳台的纱窗', '家里', -1, true],
    ['交水费', undefined, -1],
    ['想一想书名'],
  ]
  for (const [i, [title, list, due, isDone]] of todos.entries()) {
    // To-dos are five hours apart, the first the youngest: 5 hours old, and the seventeenth 85
    // hours.
    const createTime = now - (i + 1) * 5 * 60 * MINUTE
    const folder = list ? lists.get(list) : undefined
    // Compared with `undefined` because 0 is a real value, today. A due day becomes local midnight
    // at its start, and 0 stands for no due date.
    const expireTime = due === undefined ? 0 : new Date(now + due * DAY).setHours(0, 0, 0, 0)
    things.save(userId, {
      id: randomUUID(),
      title,
      sn: 'gad-tn',
      isTop: i === 1 ? 1 : 0,
      topTime: i === 1 ? createTime : 0,
      doneFlag: isDone ? 1 : 0,
      doneTime: isDone ? now - DAY : 0,
      delFlag: 0,
      createTime,
      updateTime: createTime,
      localId: folder?.localId ?? '0',
      dirId: folder?.dirId ?? '',
      expireTime,
      fromNote: 0,
      extInfo: '[]',
      advanceTime: -1,
      allDayAdvTime: 900,
      hasScheduleTime: false,
      configTime: false,
    })
  }
}
