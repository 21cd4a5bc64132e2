/**
 * Two computers and a notebook of one account with calendar, to-dos and bookshelf: all three change things while the
 * cloud fails and the computers crash. In the end both computers have to show the same, nothing twice, nothing less than
 * what was made and not deleted, and nothing that was deleted.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { changedInLine } from '../../base/changed_in_line.ts'
import type { ThingsRecord } from '../../base/model/things_model.ts'
import { localDay } from '../../base/utils/local_days.ts'
import { canFillDisk, fillDisk, freeDisk } from './disk_faults.ts'
import { inOrder, inShares, RandomWalk, takeWalk, type WalkOption, type WalkOutcome } from './random_walk.ts'
import type { SyncDevice } from './sync_device.ts'

/**
 * Four of the saving paths stand twice, which makes a random pick hit them twice as often.
 */
const PATHS =
  'getUserAllSchedule getUserDaySchedule synUserSchedule synUserSchedule getRepeatScheduleList saveRepeatSchedule synReport getAllThings saveThings saveThings getThingsDirList saveThingsDir getCloudBookFileList saveCloudBookFile saveCloudBookFile getCloudBookGroupList saveCloudBookGroupList saveCloudBookGroupList getBookNoteCount saveBookNote getUploadUrl'.split(
    ' ',
  )
/**
 * The kinds also begin the tokens, and loseAnswer reads the kind back from there. None may be the
 * beginning of another one.
 */
const KINDS = ['event', 'series', 'thing', 'list', 'book', 'folder'] as const
type Kind = (typeof KINDS)[number]
/**
 * The path on which each kind is sent to the cloud, for delaying or cutting off just that request.
 */
const SAVES: Readonly<Record<Kind, string>> = {
  event: 'synUserSchedule',
  series: 'saveRepeatSchedule',
  thing: 'saveThings',
  list: 'saveThingsDir',
  book: 'saveCloudBookFile',
  folder: 'saveCloudBookGroupList',
}
const DAYS = 4
const DAY_MS = 86_400_000
const NOTEBOOK = 'notebook-1'
/**
 * Both computers write into the report of this one day, so their texts can collide.
 */
const REPORT = '2026-12-27'
/** The second computer is on a journey: many events lie on another day there. */
const ABROAD = 'Pacific/Auckland'

/**
 * One shape for all kinds, so that the walk can pick, change and judge them alike. Between the
 * computers an item is matched by the token in its name, not by its id.
 */
interface Item {
  readonly kind: Kind
  readonly id: string
  readonly name: string
  /** The folder or list that holds it. */
  readonly place?: string
  /** A field that one computer changes while the other one renames. */
  readonly isFlagged?: boolean
}

/** What a line shows of its to-do. */
type Line = Partial<Pick<ThingsRecord, 'title' | 'doneFlag'>>

export const runRandomPlanner = (seed: number, options: readonly WalkOption[] = []): Promise<WalkOutcome> =>
  takeWalk(seed, PlannerWalk, 60, options, { env: { TZ: ABROAD } })

/**
 * Every thing made gets a token such as thing-42-, and a rename only adds to it, as in
 * thing-42-v7, so it can be followed under any name. The actions keep made, deleted, excused,
 * touched and joined up to date while they run, and judge compares the computers with these sets
 * at the end.
 */
class PlannerWalk extends RandomWalk {
  private readonly hasDamage = this.has('damage') && canFillDisk
  /**
   * The keys are names of methods, which step calls with the chosen device. There are 20 shares,
   * or 30 with damage, of which make has 4. hasDamage has to stand above, as fields are set in
   * this order.
   */
  private readonly actions = inShares({
    make: 4,
    change: 4,
    remove: 2,
    sync: 2,
    startSync: 1,
    push: 2,
    notebook: 2,
    loseAnswer: 1,
    fail: 1,
    crash: 1,
    syncOnFullDisk: this.hasDamage ? 2 : 0,
    syncTogether: this.hasDamage ? 1 : 0,
    writeReport: this.hasDamage ? 4 : 0,
    changeTogether: this.hasDamage ? 3 : 0,
  })
  /**
   * Tokens are never taken out again; judge leaves out those that are also in deleted.
   */
  private readonly made = new Set<string>()
  private readonly deleted = new Set<string>()
  /** Deleted by one while another had changed it: the change may bring it back. */
  private readonly excused = new Set<string>()
  /** What each computer has changed since its last complete sync. */
  private readonly touched = new Map(this.devices.map((device) => [device, new Set<string>()]))
  /** What two uploads at the same moment have to come to, until the next change. */
  private readonly joined = new Map<string, Pick<Item, 'name' | 'isFlagged'>>()
  /** The lines of to-dos that stand in open notes. */
  private readonly lines = new Map<SyncDevice, Map<string, Line>>()
  /** What was made or changed, in this order. */
  private readonly recent: string[] = []

  /**
   * Each computer makes one of each kind and syncs before the next one begins, so the second one's
   * first sync can already bring what the first one made.
   */
  override async begin(): Promise<void> {
    for (const device of this.devices) {
      for (const kind of KINDS) await this.make(device, kind)
      await this.sync(device)
    }
  }

  async step(): Promise<void> {
    const device = this.random.pick(this.devices)
    const action = this.random.pick(this.actions)
    this.tell(device, `${action} ${await this[action](device)}`)
  }

  /**
   * Items and report lines are judged together by token. Two items thing-42-v3 and thing-42-v7
   * therefore count as one thing that is there twice. An excused token passes whether it is there
   * or not, since it is also in deleted. An entry in joined is checked only while its item still
   * exists.
   */
  async judge(): Promise<void> {
    for (const device of this.devices) {
      const tell = (fault: string) => this.faults.push(`${this.nameOf(device)}: ${fault}`)
      const items = await this.items(device)
      const names = [...items.map((item) => item.name), ...linesOf(await reportOf(device))].map(tokenOf)
      for (const [token, { name, isFlagged }] of this.joined) {
        const item = items.find((one) => tokenOf(one.name) === token)
        if (item && (item.name !== name || item.isFlagged !== isFlagged))
          tell(`${name} ${isFlagged} is ${item.name} ${item.isFlagged}`)
      }
      for (const token of new Set(names))
        if (names.filter((one) => one === token).length > 1) tell(`${token} is there twice`)
      for (const token of this.made) if (!this.deleted.has(token) && !names.includes(token)) tell(`${token} is gone`)
      for (const token of this.deleted)
        if (!this.excused.has(token) && names.includes(token)) tell(`${token} has come back`)
    }
  }

  /**
   * Does not wait for the sync to end, so steps that follow run into it. As the outcome isn't seen
   * here, the marks in touched stay until a sync that is waited for succeeds.
   */
  async startSync(device: SyncDevice): Promise<string> {
    await this.waitForOther(device)
    device.core.send('sync_all', { event: 'all', source: 'manual' })
    return 'started'
  }

  async fail(): Promise<string> {
    return this.failAt(PATHS)
  }

  async crash(device: SyncDevice): Promise<string> {
    await device.crash()
    return ''
  }

  /**
   * The argument is 0, 1000 or 2000. A failed sync comes back from sync as text and is not thrown,
   * so the disk is freed before the next step.
   */
  async syncOnFullDisk(device: SyncDevice): Promise<string> {
    fillDisk(device.core, this.random.below(3) * 1000)
    const result = await this.sync(device)
    freeDisk(device.core)
    return result
  }

  /** Two new texts of the report meet in the cloud, and the later one wins; the push that follows has both look again. */
  async syncTogether(): Promise<string> {
    this.cloud.control.clearFaults()
    const story: string[] = []
    for (const device of this.devices) story.push(await this.sync(device), await this.writeReport(device))
    // Calls the devices directly, because this class's own sync would make one wait for the other
    // while both have unsent report lines.
    await Promise.all(this.devices.map((device) => device.sync({ event: 'calendar' })))
    for (const device of this.devices) story.push(await this.sync(device))
    return story.join(', ')
  }

  /** One renames what the other one flags, and both send it, while the cloud takes its time. */
  async changeTogether(device: SyncDevice): Promise<string> {
    const other = this.otherThan(device)
    // Of two names one has to go.
    const isUnsent = ({ name }: Item) => this.touched.get(other)?.has(tokenOf(name))
    const theirs = new Map(
      (await this.items(other)).filter((item) => !isUnsent(item)).map((item) => [tokenOf(item.name), item]),
    )
    const items = (await this.items(device)).filter(
      // A name that an earlier overlap has taken back is still on its way, and would be a second one.
      ({ name, isFlagged }) => isFlagged !== undefined && theirs.get(tokenOf(name))?.name === name,
    )
    // With unsent report lines on both computers, sending at the same moment would overwrite one
    // of the reports.
    if (!items.length || this.devices.every((one) => this.isWriting(one))) return 'nothing to change together'
    const item = this.some(items)
    const token = tokenOf(item.name)
    const name = `${token}v${this.random.below(1000)}`
    const isFlagged = !theirs.get(token)?.isFlagged
    // Has to come before joined is set, since touch removes the token from it.
    for (const one of this.devices) this.touch(one, token)
    // Both uploads are held up by 50 to 199, so that they overlap in the cloud.
    this.cloud.control.fault({ path: SAVES[item.kind], delay: 50 + this.random.below(150), count: 2 })
    const results = await Promise.all([
      this.rename(device, item, name).then(() => this.sync(device)),
      this.flag(other, theirs.get(token) ?? item, isFlagged).then(() => this.sync(other)),
    ])
    // Also noted when a sync has failed: the change then still waits on its computer and has to
    // arrive by the end.
    if (item.kind !== 'thing' || results.some((one) => one !== 'ok')) this.joined.set(token, { name, isFlagged })
    else {
      // The tick has come, but the line in an open note does not show it yet.
      results.push(await this.sync(device))
      const last = `${token}v${this.random.below(1000)}`
      await this.rename(device, item, last)
      results.push(last, await this.sync(device))
      this.joined.set(token, { name: last, isFlagged })
    }
    return `${name} ${isFlagged}: ${results.join(', ')}`
  }

  /** Of two reports sent at the same moment one is overwritten. Only `syncTogether` does that, and looks again in time. */
  private async waitForOther(device: SyncDevice): Promise<void> {
    const other = this.otherThan(device)
    while (this.devices.every((one) => this.isWriting(one)) && (await other.status()).running) await delay(10)
  }

  private isWriting(device: SyncDevice): boolean {
    return [...(this.touched.get(device) ?? [])].some((token) => token.startsWith('line'))
  }

  /** Adds a line, or changes or deletes one that was written on the same computer: those of the other one stay. */
  async writeReport(device: SyncDevice): Promise<string> {
    const html = (await reportOf(device)) || '<h2>日报</h2>'
    const own = `line${this.devices.indexOf(device)}`
    const before = this.random.below(2) ? linesOf(html).filter((line) => line.startsWith(own)) : []
    const line = before.length ? this.random.pick(before) : undefined
    const token = line ? tokenOf(line) : `${own}-${this.random.below(1_000_000)}-`
    const next = line && this.random.below(2) ? '' : `<p>${token}v${this.random.below(1000)}</p>`
    const changed = line ? html.replace(`<p>${line}</p>`, next) : html + next
    // The text that the change started from goes along as basedOn.
    await device.ask('/scheduleReport/createReportLocal', { reportDate: REPORT, type: 0, html: changed, basedOn: html })
    this.made.add(token)
    // Comes before the token is added to deleted. The other way round, touch would excuse each
    // deletion, and judge would overlook a deleted line that comes back.
    this.touch(device, token)
    if (!next) this.deleted.add(token)
    return `${line ?? 'new'} -> ${next}`
  }

  /** What was changed last arrives, and this computer does not hear of it; the other one does, and works on with it. */
  async loseAnswer(device: SyncDevice): Promise<string> {
    const kind = KINDS.find((one) => this.recent.at(-1)?.startsWith(one)) ?? 'event'
    this.cloud.control.fault({ path: SAVES[kind], cut: 'after' })
    const other = this.otherThan(device)
    const results = [await this.sync(device), await this.sync(other)]
    results.push(await (this.random.below(2) ? this.remove(other) : this.change(other)), await this.sync(other))
    return `${kind}: ${results.join(', ')}`
  }

  async sync(device: SyncDevice, round?: number): Promise<string> {
    if (round === 0) await this.importAgain(device)
    await this.waitForOther(device)
    // A copy from before the sync. What is touched while it runs may not have been sent, and so
    // keeps its mark. After a failed sync all marks stay.
    const touched = new Set(this.touched.get(device))
    const { lastSyncSucceeded, lastSyncError } = await device.sync({ event: 'all' })
    if (!lastSyncSucceeded) return lastSyncError
    for (const token of touched) this.touched.get(device)?.delete(token)
    return 'ok'
  }

  /** The shelf shows an import that has failed, and its user tries again. */
  private async importAgain(device: SyncDevice): Promise<void> {
    const waiting = (await device.ask('/book/listV2')).filter((book) => !book.cloudId).map(({ localId }) => localId)
    if (waiting.length) await device.ask('/sync/pushOneBook', { localId: waiting.join(',') })
  }

  /**
   * The token ends with a dash, because tokenOf cuts after the last one. Whatever a rename adds
   * behind it is ignored when items are matched.
   */
  async make(device: SyncDevice, kind: Kind = this.random.pick(KINDS)): Promise<string> {
    const token = `${kind}-${this.random.below(1_000_000)}-`
    this.made.add(token)
    const folders = (await this.items(device)).filter((item) => item.kind === 'folder' || item.kind === 'list')
    // Gives a folder or list of this computer in two of three cases, and '0', the top level,
    // otherwise or if there is none.
    const within = (which: Kind) => {
      const own = folders.filter((item) => item.kind === which)
      return own.length && this.random.below(3) ? this.random.pick(own).id : '0'
    }
    if (kind === 'event' || kind === 'series') {
      // The core names it, and often the other computer makes one in the same second.
      const { uuid: _uuid, ...fields } = this.event(token, kind)
      await device.ask('/schedule/applyChange', { changeJson: JSON.stringify({ kind: 'create', fields }) })
    }
    if (kind === 'thing') await device.ask('/things/add', { title: token, localId: within('list') })
    if (kind === 'list') await device.ask('/things/createDir', { dirName: token })
    if (kind === 'folder')
      await device.ask('/book/createDir', { name: token, sourceFrom: 0, parentFolderLocalId: within('folder') })
    if (kind === 'book') await this.importBook(device, token, within('folder'))
    // Whether the cloud has a new folder or lacks it since somebody deleted it, nobody can tell after a lost answer.
    if (kind === 'list' || kind === 'folder') this.touch(device, token)
    this.recent.push(token)
    return token
  }

  /**
   * The order matters: the path contains the localId that /book/add returns, and writeFile creates
   * no folders, so that one has to be there by then. The push comes last, when the book knows its
   * file.
   */
  private async importBook(device: SyncDevice, token: string, localDirId: string): Promise<void> {
    const fields = { name: token, fileUrl: `${token}.txt`, extension: 'txt', sourceFrom: 0, isTop: 0, topTime: 0 }
    const localId = await device.ask('/book/add', { ...fields, localDirId, mode: 0, status: 0, isLocalUpload: 1 })
    const path = join(device.core.folders.cacheRoot, 'books', this.userId, localId, `${token}.txt`)
    await writeFile(path, token)
    await device.ask('/book/update', { localId, fileLocalPath: path })
    await device.ask('/sync/pushOneBook', { localId }).catch(() => undefined) // the cloud may fail
  }

  async change(device: SyncDevice): Promise<string> {
    const items = await this.items(device)
    if (!items.length) return 'nothing to change'
    const item = this.some(items)
    const { kind, id } = item
    const token = tokenOf(item.name)
    const name = `${token}v${this.random.below(1000)}`
    // Where each kind can be moved to. Events, series and lists have no entry, so they find no
    // target and are always renamed.
    const places: Partial<Record<Kind, Kind>> = { thing: 'list', book: 'folder', folder: 'folder' }
    const other = items.filter((one) => one.kind === places[kind] && one.id !== id)
    const target = other.length ? this.random.pick(other) : undefined
    this.touch(device, token)
    if (target && this.random.below(2)) {
      if (kind === 'thing') await device.ask('/things/moveFolder', { id, localId: target.id })
      if (kind === 'book') await device.ask('/book/moveFolder', { localId: id, localDirId: target.id })
      // A folder names its parent by cloud id, while a book names its folder by local id. A target
      // that has no cloud id yet can't take a folder, and then nothing is moved.
      const parentFolderId = (await device.ask('/book/getDirListAll')).find((one) => one.localId === target.id)?.cloudId
      if (kind === 'folder' && parentFolderId) await device.ask('/book/updatePid', { localId: id, parentFolderId })
      return `move ${token} to ${target.name}`
    }
    await this.rename(device, item, name)
    return `rename ${name}`
  }

  /**
   * An event or series is sent back as the whole stored record with a new title and summary. For a
   * to-do the number behind the v also chooses the way of editing: thing-42-v45 gives 45.
   */
  private async rename(device: SyncDevice, { kind, id }: Item, name: string): Promise<void> {
    if (kind === 'event' || kind === 'series') {
      const stored = (await device.ask('/schedule/getScheduleList')).find((one) => one.uuid === id)
      await device.ask('/schedule/updateSchedule', { ...stored, title: name, summary: name })
    }
    if (kind === 'thing') await this.editThing(device, id, { title: name }, Number(name.split('v').at(-1)))
    if (kind === 'list') await device.ask('/things/renameDir', { localId: id, newName: name })
    if (kind === 'book') await device.ask('/book/update', { localId: id, name })
    if (kind === 'folder') await device.ask('/book/renameDir', { localId: id, newName: name })
  }

  /**
   * The flag is a tick on a to-do, a place at the top for a book, and a filled extInfo for events
   * and series. A to-do's way of editing follows from its id and the new flag, without a random
   * draw.
   */
  private async flag(device: SyncDevice, { kind, id }: Item, isFlagged: boolean): Promise<void> {
    const next = Number(isFlagged)
    if (kind === 'thing') await this.editThing(device, id, { doneFlag: next }, id.charCodeAt(0) + next)
    if (kind === 'book') await device.ask('/book/updateTop', { localId: id, flag: next })
    if (kind === 'event' || kind === 'series') {
      const stored = (await device.ask('/schedule/getScheduleList')).find((one) => one.uuid === id)
      await device.ask('/schedule/updateSchedule', { ...stored, extInfo: next ? '[1]' : '' })
    }
  }

  /** In its list, or in an open note or a sticky note, where its line may show what it was long ago. */
  private async editThing(device: SyncDevice, id: string, change: Partial<Line>, place: number): Promise<void> {
    const { title, doneFlag } = (await device.ask('/things/list')).find((one) => one.id === id) ?? {}
    const lines = this.lines.get(device) ?? new Map<string, Line>()
    const line = lines.get(id) ?? { title, doneFlag }
    // Nobody ticks what he sees ticked.
    const known = 'doneFlag' in change ? { ...line, doneFlag } : line
    const fields = changedInLine(known, { ...known, ...change })
    this.lines.set(device, lines.set(id, { ...known, ...change }))
    // The remainder chooses the way: 45 takes the batch, 46 the single update, and 47 the call for
    // just a title or just a tick.
    if (place % 3 === 0) await device.ask('/things/batchUpdateThings', { json: JSON.stringify([{ id, ...fields }]) })
    else if (place % 3 === 1) await device.ask('/things/updateThings', { id, ...fields })
    else if (change.title !== undefined) await device.ask('/things/update', { id, title: change.title })
    else await device.ask('/things/setIsDone', { id, isDone: change.doneFlag ?? 0 })
  }

  async remove(device: SyncDevice): Promise<string> {
    const items = await this.items(device)
    if (!items.length) return 'nothing to delete'
    const item = this.some(items)
    const { kind, id } = item
    // Whatever lies in a deleted folder or list, at any depth, may go with it and has to be
    // accounted for too.
    const gone = kind === 'list' || kind === 'folder' ? [item, ...below(item, items)] : [item]
    if (kind === 'event' || kind === 'series') await device.ask('/schedule/deleteSchedule', { id: '0', uuid: id })
    if (kind === 'thing') await device.ask('/things/setIsDel', { id })
    if (kind === 'list') await device.ask('/things/deleteDir', { localId: id }).catch(() => undefined)
    if (kind === 'book') await device.ask('/book/remove', { localId: id })
    // A sync in the background may have been faster.
    if (kind === 'folder') await device.ask('/book/deleteDir', { localId: id }).catch(() => undefined)
    // Looks again instead of trusting the calls, since a deletion may have been refused and
    // contents may have stayed. Only what has really left this computer counts as deleted.
    const left = new Set((await this.items(device)).map((one) => one.id))
    for (const { id: one, name } of gone) if (!left.has(one)) this.forget(tokenOf(name), device)
    return gone.map((one) => one.name).join(' ')
  }

  async push(device: SyncDevice): Promise<string> {
    const items = await this.items(device)
    if (!items.length) return 'nothing to push'
    const { kind, id, name } = this.some(items)
    // Nobody looks at the outcome: what failed waits for the next sync.
    const ignore = () => undefined
    // The day has to be the one the computer itself sees. An event at 20:00 UTC on 5 January lies
    // on 6 January at 09:00 in Auckland. The locale sv writes such a day as 2026-01-06.
    const timeZone = device === this.devices[1] ? ABROAD : undefined
    const day = new Date(this.timeOf(name)).toLocaleDateString('sv', { timeZone })
    if (kind === 'event') await device.ask('/sync/pushOneSchedule', { day }).catch(ignore)
    if (kind === 'thing') await device.ask('/sync/pushOneThings', { id }).catch(ignore)
    if (kind === 'list') await device.ask('/sync/pushOneThingsDir').catch(ignore)
    if (kind === 'book') await device.ask('/sync/pushOneBook', { localId: id }).catch(ignore)
    if (kind === 'folder') await device.ask('/sync/pushOneBookDir').catch(ignore)
    return name
  }

  /** The notebook is always online: what it does is in the cloud at once. */
  async notebook(): Promise<string> {
    const { calendar, things, shelf } = this.cloud
    const { userId } = this
    const state = this.cloud.control.state({ userId }) as Record<string, Record<string, unknown>[]>
    const kind = this.random.pick(['event', 'thing', 'change thing', 'drop thing', 'note', 'read'] as const)
    const token = `${kind}-${this.random.below(1_000_000)}-`
    if (kind === 'event') {
      this.made.add(token)
      const event = { ...this.event(token, 'event'), sn: NOTEBOOK, delFlag: 0, id: this.random.below(1_000_000) }
      const dayTime = localDay(event.startDay)
      // The notebook's own file of that day is recognized by its name somewhere in the content.
      // Its earlier events are saved again together with the new one, so none is missing from the
      // list.
      const file = state['scheduleDays']?.find(
        (day) => JSON.stringify(day).includes(NOTEBOOK) && day['dayTime'] === dayTime,
      )
      const before = (file?.['content'] as { scheduleList?: unknown[] } | undefined)?.scheduleList ?? []
      calendar.saveDay(userId, dayTime, NOTEBOOK, { userId, dayTime, scheduleList: [...before, event] })
      return token
    }
    const live = (state['things'] ?? []).filter((thing) => !thing['delFlag'])
    if (kind === 'thing') {
      this.made.add(token)
      const times = { createTime: Date.now(), updateTime: Date.now(), isTop: 0, topTime: 0, doneFlag: 0 }
      things.save(userId, { id: token, title: token, delFlag: 0, dirId: '', localId: '0', sn: NOTEBOOK, ...times })
      return token
    }
    const books = (state['books'] ?? []).filter((book) => !book['status'])
    if (kind === 'note' || kind === 'read') {
      if (!books.length) return 'has no books'
      const book = this.random.pick(books)
      const bookCloudId = String(book['cloudId'])
      const info = JSON.stringify({ lastModified: Date.now(), curPage: this.random.below(100) })
      if (kind === 'read') shelf.saveBook(userId, { ...book, bookReadInfo: info })
      else shelf.saveNote(userId, { bookCloudId, noteCloudId: token, status: 0, noteType: 0, cloudFileUrls: [] })
      return `${kind} in ${String(book['name'])}`
    }
    if (!live.length) return 'has no to-dos'
    const thing = this.random.pick(live)
    const own = tokenOf(String(thing['title']))
    this.joined.delete(own)
    if (kind === 'drop thing') this.forget(own)
    else if (this.deleted.has(own)) this.excused.add(own)
    things.save(userId, { ...thing, ...(kind === 'drop thing' ? { delFlag: 1 } : { title: `${own}n` }) })
    return `${kind} ${own}`
  }

  /** Mostly something that was in somebody's hands a moment ago: there the changes meet. */
  private some(items: readonly Item[]): Item {
    const last = items.filter((item) => tokenOf(item.name) === this.recent.at(-1))
    const item = this.random.pick(last.length && this.random.below(3) ? last : items)
    this.recent.push(tokenOf(item.name))
    return item
  }

  /**
   * Every change on a computer has to pass through here. It marks the token as unsent, drops an
   * older expectation about its name and flag, and accepts that a deleted item may return.
   */
  private touch(device: SyncDevice, token: string): void {
    this.touched.get(device)?.add(token)
    this.joined.delete(token)
    if (this.deleted.has(token)) this.excused.add(token)
  }

  /**
   * Unsent changes on the computer that deletes are no excuse, only those on another one. Without
   * by, as for the notebook, those on either computer are.
   */
  private forget(token: string, by?: SyncDevice): void {
    this.deleted.add(token)
    this.joined.delete(token)
    if (this.devices.some((device) => device !== by && this.touched.get(device)?.has(token))) this.excused.add(token)
  }

  private event(token: string, kind: Kind) {
    const time = this.timeOf(token)
    const times = { startTime: time, endTime: time + 3_600_000, startDay: time, endDay: time }
    const repeat = { repeatDays: '1_3', repeatStartTime: time, repeatEndTime: 0 }
    return { uuid: token, title: token, summary: token, ...times, ...(kind === 'series' ? repeat : {}) }
  }

  /**
   * The first digits of the name decide the time, so a rename does not shift it. event-10- gives
   * 10:00 (10 % 24) two days after the start (10 % 4), in this process's time zone.
   */
  private timeOf(name: string): number {
    const number = Number(/\d+/.exec(name)?.[0] ?? 0)
    return new Date(this.start).setHours(number % 24, 0, 0, 0) + (number % DAYS) * DAY_MS
  }

  /** Everything that a user can see. */
  private async items(device: SyncDevice): Promise<Item[]> {
    const { events, things, lists, books, folders } = await dataOf(device)
    // Folders point to their parent by cloud id, but places are compared with local ids. A parent
    // that is not found counts as '0'.
    const folderIds = new Map(folders.map((one) => [one.cloudId, one.localId]))
    return [
      ...events.map(({ uuid: id, title: name = '', repeatDays, extInfo }): Item => {
        return { kind: repeatDays ? 'series' : 'event', id, name, isFlagged: !!extInfo }
      }),
      ...things.map(({ id, title: name, localId: place, doneFlag }): Item => {
        return { kind: 'thing', id, name, place, isFlagged: !!doneFlag }
      }),
      ...lists.map(({ localId: id, name }): Item => ({ kind: 'list', id, name })),
      ...books.map(({ localId: id, name, localDirId: place, isTop }): Item => {
        return { kind: 'book', id, name, place, isFlagged: !!isTop }
      }),
      ...folders.map(({ localId: id, name, parentFolderId }): Item => {
        return { kind: 'folder', id, name, place: folderIds.get(parentFolderId) ?? '0' }
      }),
    ].filter(({ id }) => id !== '0')
  }

  /**
   * Books and folders are shown by cloud id, also where a book names its folder, and each list is
   * put in order. Notes count only while their book is on the shelf.
   */
  async show(device: SyncDevice): Promise<unknown> {
    const { events, things, lists, books, folders, notes } = await dataOf(device)
    const live = new Set(books.map((one) => one.cloudId))
    const nameOf = new Map(folders.map((one) => [one.localId, one.cloudId]))
    return {
      report: await reportOf(device),
      events: inOrder(events.map(({ uuid, title, startTime, repeatDays }) => [uuid, title, startTime, repeatDays])),
      things: inOrder(things.map(({ id, title, localId, doneFlag }) => [id, title, localId, doneFlag])),
      lists: inOrder(lists.map(({ localId, name, dirId, length }) => [localId, name, dirId, length])),
      books: inOrder(books.map((one) => [one.cloudId, one.name, nameOf.get(one.localDirId) ?? '', one.bookReadInfo])),
      folders: inOrder(folders.map((one) => [one.cloudId, one.name, one.parentFolderId, one.length])),
      notes: inOrder(notes.filter((one) => live.has(one.bookCloudId)).map(({ noteCloudId }) => [noteCloudId])),
    }
  }
}

async function dataOf(device: SyncDevice) {
  const [events, things, lists, books, folders, notes] = await Promise.all([
    device.ask('/schedule/getScheduleList'),
    device.ask('/things/list'),
    device.ask('/things/getDirList'),
    device.ask('/book/listV2'),
    device.ask('/book/getDirList'),
    device.ask('/book/getBookNoteList'),
  ])
  return { events, things, lists, books, folders, notes }
}

/**
 * The item itself is left out at each level, so even folders that lie within each other in a
 * circle come to an end.
 */
function below(item: Item, items: readonly Item[]): Item[] {
  const others = items.filter((one) => one !== item)
  return others.filter((one) => one.place === item.id).flatMap((one) => [one, ...below(one, others)])
}

const reportOf = async (device: SyncDevice): Promise<string> =>
  (await device.ask('/scheduleReport/getReportDetailByReportDate', { reportDate: REPORT }))?.html ?? ''
/**
 * Only paragraphs count, so the heading that writeReport begins with is no line.
 */
const linesOf = (html: string): string[] => [...html.matchAll(/<p>(.*?)<\/p>/g)].map(([, line = '']) => line)

/**
 * thing-42-v7 and thing-42-n both give thing-42-, and a name without a dash gives an empty string.
 */
const tokenOf = (name: string): string => name.slice(0, name.lastIndexOf('-') + 1)
