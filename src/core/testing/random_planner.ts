/**
 * Two computers and a notebook of one account with calendar, to-dos and bookshelf: all three change things while the
 * cloud fails and the computers crash. In the end both computers have to show the same, nothing twice, nothing less than
 * what was made and not deleted, and nothing that was deleted.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { Random } from '../../../dev/bench/random.ts'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import type { Fault } from '../../../dev/cloud/server/faults.ts'
import { changedInLine } from '../../base/changed_in_line.ts'
import type { ThingsRecord } from '../../base/model/things_model.ts'
import { localDay } from '../../base/utils/local_days.ts'
import { canFillDisk, fillDisk, freeDisk } from './disk_faults.ts'
import { SyncDevice } from './sync_device.ts'

export interface PlannerOutcome {
  /** What each computer shows at the end. */
  readonly shown: readonly unknown[]
  readonly isSettled: boolean
  /** Things that are there twice, are gone or have come back. */
  readonly faults: readonly string[]
  readonly story: readonly string[]
}

const FAULTS: readonly Omit<Fault, 'path'>[] = [
  { cut: 'before' },
  { cut: 'middle' },
  { cut: 'after' },
  { cut: 'after' },
  { code: 500 },
  { status: 502 },
  { delay: 100 },
  { body: 'no JSON' },
]
const PATHS =
  'getUserAllSchedule getUserDaySchedule synUserSchedule synUserSchedule getRepeatScheduleList saveRepeatSchedule synReport getAllThings saveThings saveThings getThingsDirList saveThingsDir getCloudBookFileList saveCloudBookFile saveCloudBookFile getCloudBookGroupList saveCloudBookGroupList saveCloudBookGroupList getBookNoteCount saveBookNote getUploadUrl'.split(
    ' ',
  )
const KINDS = ['event', 'series', 'thing', 'list', 'book', 'folder'] as const
type Kind = (typeof KINDS)[number]
const SAVES: Readonly<Record<Kind, string>> = {
  event: 'synUserSchedule',
  series: 'saveRepeatSchedule',
  thing: 'saveThings',
  list: 'saveThingsDir',
  book: 'saveCloudBookFile',
  folder: 'saveCloudBookGroupList',
}
const ROUNDS = 8
const DAYS = 4
const DAY_MS = 86_400_000
const NOTEBOOK = 'notebook-1'
const REPORT = '2026-12-27'
/** The second computer is on a journey: many events lie on another day there. */
const ABROAD = 'Pacific/Auckland'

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

/** `hasDamage`: some runs meet a full disk, all write on one report, and uploads overlap; that changes the walk of a seed. */
export async function runRandomPlanner(seed: number, { hasDamage = false } = {}, steps = 60): Promise<PlannerOutcome> {
  const cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const devices = await Promise.all([SyncDevice.open(cloud, userId), SyncDevice.open(cloud, userId, undefined, ABROAD)])
  const world = new PlannerWorld(new Random(seed), cloud, userId, devices)
  try {
    await world.begin()
    for (let step = 0; step < steps; step++) await world.act(hasDamage && canFillDisk)
    return await world.finish()
  } catch (error) {
    throw new Error(`seed ${seed} broke off after:\n${world.story.join('\n')}`, { cause: error })
  } finally {
    await Promise.all(devices.map((device) => device.close()))
    await cloud.close()
  }
}

class PlannerWorld {
  private readonly random: Random
  private readonly cloud: RunningCloud
  private readonly userId: string
  private readonly devices: readonly SyncDevice[]
  readonly story: string[] = []
  private readonly made = new Set<string>()
  private readonly deleted = new Set<string>()
  /** Deleted by one while another had changed it: the change may bring it back. */
  private readonly excused = new Set<string>()
  /** What each computer has changed since its last complete sync. */
  private readonly touched = new Map<SyncDevice, Set<string>>()
  /** What two uploads at the same moment have to come to, until the next change. */
  private readonly joined = new Map<string, Pick<Item, 'name' | 'isFlagged'>>()
  /** The lines of to-dos that stand in open notes. */
  private readonly lines = new Map<SyncDevice, Map<string, Line>>()
  /** What was made or changed, in this order. */
  private readonly recent: string[] = []
  private readonly start = Date.now()

  constructor(random: Random, cloud: RunningCloud, userId: string, devices: readonly SyncDevice[]) {
    this.random = random
    this.cloud = cloud
    this.userId = userId
    this.devices = devices
    for (const device of devices) this.touched.set(device, new Set())
  }

  async begin(): Promise<void> {
    for (const device of this.devices) {
      for (const kind of KINDS) await this.make(device, kind)
      await this.sync(device)
    }
  }

  async act(fillsDisk: boolean): Promise<void> {
    const place = this.random.below(2)
    const device = this.devices[place]
    if (!device) return
    const choice = this.random.below(fillsDisk ? 30 : 20)
    const what = await this.choose(device, choice)
    this.story.push(`${Date.now() - this.start} ${'AB'[place]} ${what}`)
  }

  async finish(): Promise<PlannerOutcome> {
    this.cloud.control.clearFaults()
    // The shelf shows an import that has failed, and its user tries again.
    for (const device of this.devices) {
      const waiting = (await device.ask('/book/listV2')).filter((book) => !book.cloudId)
      if (waiting.length)
        await device.ask('/sync/pushOneBook', { localId: waiting.map((one) => one.localId).join(',') })
    }
    let shown: unknown[] = []
    let isSettled = false
    for (let round = 0; round < ROUNDS && !isSettled; round++) {
      const results = []
      for (const device of this.devices) results.push(await this.sync(device))
      shown = await Promise.all(this.devices.map((device) => showAll(device)))
      isSettled =
        round > 0 && results.every((one) => one === 'ok') && JSON.stringify(shown[0]) === JSON.stringify(shown[1])
      this.story.push(`round ${round}: ${results.join(', ')}`)
    }
    this.story.push(
      `${this.made.size} made, ${this.deleted.size} deleted, ${this.excused.size} of them changed elsewhere`,
    )
    const faults: string[] = []
    for (const [place, device] of this.devices.entries()) {
      const lines = linesOf(await reportOf(device))
      const items = await this.items(device)
      const names = [...items.map((item) => item.name), ...lines].map(tokenOf)
      for (const [token, { name, isFlagged }] of this.joined) {
        const item = items.find((one) => tokenOf(one.name) === token)
        if (item && (item.name !== name || item.isFlagged !== isFlagged))
          faults.push(`${'AB'[place]}: ${name} ${isFlagged} is ${item.name} ${item.isFlagged}`)
      }
      for (const token of new Set(names))
        if (names.filter((one) => one === token).length > 1) faults.push(`${'AB'[place]}: ${token} is there twice`)
      for (const token of this.made)
        if (!this.deleted.has(token) && !names.includes(token)) faults.push(`${'AB'[place]}: ${token} is gone`)
      for (const token of this.deleted)
        if (!this.excused.has(token) && names.includes(token)) faults.push(`${'AB'[place]}: ${token} has come back`)
    }
    if (faults.length || !isSettled) {
      const logs = await Promise.all(this.devices.map((device) => device.core.readLog('note')))
      const requests = this.cloud.control.requests()
      this.story.push('-- log A', logs[0] ?? '', '-- log B', logs[1] ?? '', '-- cloud')
      for (const { time, path, code, fields } of requests)
        this.story.push(`${time - this.start} ${path.split('/').at(-1)} ${code} ${JSON.stringify(fields)}`)
    }
    return { shown, isSettled, faults, story: this.story }
  }

  private async choose(device: SyncDevice, choice: number): Promise<string> {
    if (choice < 4) return this.make(device, this.random.pick(KINDS))
    if (choice < 8) return this.change(device)
    if (choice < 10) return this.remove(device)
    if (choice < 12) return `sync ${await this.sync(device)}`
    if (choice < 13) {
      await this.waitForOther(device)
      device.core.send('sync_all', { event: 'all', source: 'manual' })
      return 'sync started'
    }
    if (choice < 15) return this.push(device)
    if (choice < 17) return this.notebook()
    if (choice < 18) return this.loseAnswer(device)
    if (choice < 19) {
      const fault = { ...this.random.pick(FAULTS), path: this.random.pick(PATHS), count: 1 + this.random.below(2) }
      this.cloud.control.fault(fault)
      return `fault ${JSON.stringify(fault)}`
    }
    if (choice >= 27) return this.changeTogether(device)
    if (choice >= 23) return this.writeReport(device)
    if (choice >= 22) return this.syncTogether()
    if (choice >= 20) return this.syncOnFullDisk(device)
    await device.crash()
    return 'crash'
  }

  private async syncOnFullDisk(device: SyncDevice): Promise<string> {
    fillDisk(device.core, this.random.below(3) * 1000)
    const result = await this.sync(device)
    freeDisk(device.core)
    return `sync on a full disk ${result}`
  }

  /** Two new texts of the report meet in the cloud, and the later one wins; the push that follows has both look again. */
  private async syncTogether(): Promise<string> {
    this.cloud.control.clearFaults()
    const story: string[] = []
    for (const device of this.devices) story.push(await this.sync(device), await this.writeReport(device))
    await Promise.all(this.devices.map((device) => device.sync({ event: 'calendar' })))
    for (const device of this.devices) story.push(await this.sync(device))
    return `both at once: ${story.join(', ')}`
  }

  /** One renames what the other one flags, and both send it, while the cloud takes its time. */
  private async changeTogether(device: SyncDevice): Promise<string> {
    const other = this.devices.find((one) => one !== device) ?? device
    // Of two names one has to go.
    const isUnsent = ({ name }: Item) => this.touched.get(other)?.has(tokenOf(name))
    const theirs = new Map(
      (await this.items(other)).filter((item) => !isUnsent(item)).map((item) => [tokenOf(item.name), item]),
    )
    const items = (await this.items(device)).filter(
      // A name that an earlier overlap has taken back is still on its way, and would be a second one.
      ({ name, isFlagged }) => isFlagged !== undefined && theirs.get(tokenOf(name))?.name === name,
    )
    if (!items.length || this.devices.every((one) => this.isWriting(one))) return 'nothing to change together'
    const item = this.some(items)
    const token = tokenOf(item.name)
    const name = `${token}v${this.random.below(1000)}`
    const isFlagged = !theirs.get(token)?.isFlagged
    for (const one of this.devices) this.touch(one, token)
    this.cloud.control.fault({ path: SAVES[item.kind], delay: 50 + this.random.below(150), count: 2 })
    const results = await Promise.all([
      this.rename(device, item, name).then(() => this.sync(device)),
      this.flag(other, theirs.get(token) ?? item, isFlagged).then(() => this.sync(other)),
    ])
    if (item.kind !== 'thing' || results.some((one) => one !== 'ok')) this.joined.set(token, { name, isFlagged })
    else {
      // The tick has come, but the line in an open note does not show it yet.
      results.push(await this.sync(device))
      const last = `${token}v${this.random.below(1000)}`
      await this.rename(device, item, last)
      results.push(last, await this.sync(device))
      this.joined.set(token, { name: last, isFlagged })
    }
    return `together ${name} ${isFlagged}: ${results.join(', ')}`
  }

  /** Of two reports sent at the same moment one is overwritten. Only `syncTogether` does that, and looks again in time. */
  private async waitForOther(device: SyncDevice): Promise<void> {
    const other = this.devices.find((one) => one !== device)
    while (other && this.devices.every((one) => this.isWriting(one)) && (await other.status()).running) await delay(10)
  }

  private isWriting(device: SyncDevice): boolean {
    return [...(this.touched.get(device) ?? [])].some((token) => token.startsWith('line'))
  }

  /** Adds a line, or changes or deletes one that was written on the same computer: those of the other one stay. */
  private async writeReport(device: SyncDevice): Promise<string> {
    const html = (await reportOf(device)) || '<h2>日报</h2>'
    const own = `line${this.devices.indexOf(device)}`
    const before = this.random.below(2) ? linesOf(html).filter((line) => line.startsWith(own)) : []
    const line = before.length ? this.random.pick(before) : undefined
    const token = line ? tokenOf(line) : `${own}-${this.random.below(1_000_000)}-`
    const next = line && this.random.below(2) ? '' : `<p>${token}v${this.random.below(1000)}</p>`
    const changed = line ? html.replace(`<p>${line}</p>`, next) : html + next
    await device.ask('/scheduleReport/createReportLocal', { reportDate: REPORT, type: 0, html: changed, basedOn: html })
    this.made.add(token)
    this.touch(device, token)
    if (!next) this.deleted.add(token)
    return `report: ${line ?? 'new'} -> ${next}`
  }

  /** What was changed last arrives, and this computer does not hear of it; the other one does, and works on with it. */
  private async loseAnswer(device: SyncDevice): Promise<string> {
    const kind = KINDS.find((one) => this.recent.at(-1)?.startsWith(one)) ?? 'event'
    this.cloud.control.fault({ path: SAVES[kind], cut: 'after' })
    const results = [await this.sync(device)]
    const other = this.devices.find((one) => one !== device) ?? device
    results.push(await this.sync(other))
    results.push(await (this.random.below(2) ? this.remove(other) : this.change(other)), await this.sync(other))
    return `${kind} without an answer: ${results.join(', ')}`
  }

  private async sync(device: SyncDevice): Promise<string> {
    await this.waitForOther(device)
    const touched = new Set(this.touched.get(device))
    const { lastSyncSucceeded, lastSyncError } = await device.sync({ event: 'all' })
    if (!lastSyncSucceeded) return lastSyncError
    for (const token of touched) this.touched.get(device)?.delete(token)
    return 'ok'
  }

  private async make(device: SyncDevice, kind: Kind): Promise<string> {
    const token = `${kind}-${this.random.below(1_000_000)}-`
    this.made.add(token)
    const folders = (await this.items(device)).filter((item) => item.kind === 'folder' || item.kind === 'list')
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
    return `make ${token}`
  }

  private async importBook(device: SyncDevice, token: string, localDirId: string): Promise<void> {
    const fields = { name: token, fileUrl: `${token}.txt`, extension: 'txt', sourceFrom: 0, isTop: 0, topTime: 0 }
    const localId = await device.ask('/book/add', { ...fields, localDirId, mode: 0, status: 0, isLocalUpload: 1 })
    const path = join(device.core.folders.cacheRoot, 'books', this.userId, localId, `${token}.txt`)
    await writeFile(path, token)
    await device.ask('/book/update', { localId, fileLocalPath: path })
    await device.ask('/sync/pushOneBook', { localId }).catch(() => undefined) // the cloud may fail
  }

  private async change(device: SyncDevice): Promise<string> {
    const items = await this.items(device)
    if (!items.length) return 'nothing to change'
    const item = this.some(items)
    const { kind, id } = item
    const token = tokenOf(item.name)
    const name = `${token}v${this.random.below(1000)}`
    const places: Partial<Record<Kind, Kind>> = { thing: 'list', book: 'folder', folder: 'folder' }
    const other = items.filter((one) => one.kind === places[kind] && one.id !== id)
    const target = other.length ? this.random.pick(other) : undefined
    this.touch(device, token)
    if (target && this.random.below(2)) {
      if (kind === 'thing') await device.ask('/things/moveFolder', { id, localId: target.id })
      if (kind === 'book') await device.ask('/book/moveFolder', { localId: id, localDirId: target.id })
      const parentFolderId = (await device.ask('/book/getDirListAll')).find((one) => one.localId === target.id)?.cloudId
      if (kind === 'folder' && parentFolderId) await device.ask('/book/updatePid', { localId: id, parentFolderId })
      return `move ${token} to ${target.name}`
    }
    await this.rename(device, item, name)
    return `rename ${name}`
  }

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
    if (place % 3 === 0) await device.ask('/things/batchUpdateThings', { json: JSON.stringify([{ id, ...fields }]) })
    else if (place % 3 === 1) await device.ask('/things/updateThings', { id, ...fields })
    else if (change.title !== undefined) await device.ask('/things/update', { id, title: change.title })
    else await device.ask('/things/setIsDone', { id, isDone: change.doneFlag ?? 0 })
  }

  private async remove(device: SyncDevice): Promise<string> {
    const items = await this.items(device)
    if (!items.length) return 'nothing to delete'
    const item = this.some(items)
    const { kind, id } = item
    const gone = kind === 'list' || kind === 'folder' ? [item, ...below(item, items)] : [item]
    if (kind === 'event' || kind === 'series') await device.ask('/schedule/deleteSchedule', { id: '0', uuid: id })
    if (kind === 'thing') await device.ask('/things/setIsDel', { id })
    if (kind === 'list') await device.ask('/things/deleteDir', { localId: id }).catch(() => undefined)
    if (kind === 'book') await device.ask('/book/remove', { localId: id })
    // A sync in the background may have been faster.
    if (kind === 'folder') await device.ask('/book/deleteDir', { localId: id }).catch(() => undefined)
    const left = new Set((await this.items(device)).map((one) => one.id))
    for (const { id: one, name } of gone) if (!left.has(one)) this.forget(tokenOf(name), device)
    return `delete ${gone.map((one) => one.name).join(' ')}`
  }

  private async push(device: SyncDevice): Promise<string> {
    const items = await this.items(device)
    if (!items.length) return 'nothing to push'
    const { kind, id, name } = this.some(items)
    // Nobody looks at the outcome: what failed waits for the next sync.
    const ignore = () => undefined
    const timeZone = device === this.devices[1] ? ABROAD : undefined
    const day = new Date(this.timeOf(name)).toLocaleDateString('sv', { timeZone })
    if (kind === 'event') await device.ask('/sync/pushOneSchedule', { day }).catch(ignore)
    if (kind === 'thing') await device.ask('/sync/pushOneThings', { id }).catch(ignore)
    if (kind === 'list') await device.ask('/sync/pushOneThingsDir').catch(ignore)
    if (kind === 'book') await device.ask('/sync/pushOneBook', { localId: id }).catch(ignore)
    if (kind === 'folder') await device.ask('/sync/pushOneBookDir').catch(ignore)
    return `push ${name}`
  }

  /** The notebook is always online: what it does is in the cloud at once. */
  private async notebook(): Promise<string> {
    const { calendar, things, shelf } = this.cloud
    const { userId } = this
    const state = this.cloud.control.state({ userId }) as Record<string, Record<string, unknown>[]>
    const kind = this.random.pick(['event', 'thing', 'change thing', 'drop thing', 'note', 'read'] as const)
    const token = `${kind}-${this.random.below(1_000_000)}-`
    if (kind === 'event') {
      this.made.add(token)
      const event = { ...this.event(token, 'event'), sn: NOTEBOOK, delFlag: 0, id: this.random.below(1_000_000) }
      const dayTime = localDay(event.startDay)
      const file = state['scheduleDays']?.find(
        (day) => JSON.stringify(day).includes(NOTEBOOK) && day['dayTime'] === dayTime,
      )
      const before = (file?.['content'] as { scheduleList?: unknown[] } | undefined)?.scheduleList ?? []
      calendar.saveDay(userId, dayTime, NOTEBOOK, { userId, dayTime, scheduleList: [...before, event] })
      return `notebook ${token}`
    }
    const live = (state['things'] ?? []).filter((thing) => !thing['delFlag'])
    if (kind === 'thing') {
      this.made.add(token)
      const times = { createTime: Date.now(), updateTime: Date.now(), isTop: 0, topTime: 0, doneFlag: 0 }
      things.save(userId, { id: token, title: token, delFlag: 0, dirId: '', localId: '0', sn: NOTEBOOK, ...times })
      return `notebook ${token}`
    }
    const books = (state['books'] ?? []).filter((book) => !book['status'])
    if (kind === 'note' || kind === 'read') {
      if (!books.length) return 'notebook has no books'
      const book = this.random.pick(books)
      const bookCloudId = String(book['cloudId'])
      const info = JSON.stringify({ lastModified: Date.now(), curPage: this.random.below(100) })
      if (kind === 'read') shelf.saveBook(userId, { ...book, bookReadInfo: info })
      else shelf.saveNote(userId, { bookCloudId, noteCloudId: token, status: 0, noteType: 0, cloudFileUrls: [] })
      return `notebook ${kind} in ${String(book['name'])}`
    }
    if (!live.length) return 'notebook has no to-dos'
    const thing = this.random.pick(live)
    const own = tokenOf(String(thing['title']))
    this.joined.delete(own)
    if (kind === 'drop thing') this.forget(own)
    else if (this.deleted.has(own)) this.excused.add(own)
    things.save(userId, { ...thing, ...(kind === 'drop thing' ? { delFlag: 1 } : { title: `${own}n` }) })
    return `notebook ${kind} ${own}`
  }

  /** Mostly something that was in somebody's hands a moment ago: there the changes meet. */
  private some(items: readonly Item[]): Item {
    const last = items.filter((item) => tokenOf(item.name) === this.recent.at(-1))
    const item = this.random.pick(last.length && this.random.below(3) ? last : items)
    this.recent.push(tokenOf(item.name))
    return item
  }

  private touch(device: SyncDevice, token: string): void {
    this.touched.get(device)?.add(token)
    this.joined.delete(token)
    if (this.deleted.has(token)) this.excused.add(token)
  }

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

  private timeOf(name: string): number {
    const number = Number(/\d+/.exec(name)?.[0] ?? 0)
    return new Date(this.start).setHours(number % 24, 0, 0, 0) + (number % DAYS) * DAY_MS
  }

  /** Everything that a user can see. */
  private async items(device: SyncDevice): Promise<Item[]> {
    const [events, things, lists, books, folders] = await Promise.all([
      device.ask('/schedule/getScheduleList'),
      device.ask('/things/list'),
      device.ask('/things/getDirList'),
      device.ask('/book/listV2'),
      device.ask('/book/getDirList'),
    ])
    const folderIds = new Map(folders.map((one) => [one.cloudId, one.localId]))
    return [
      ...events.map((one) => ({
        kind: one.repeatDays ? ('series' as const) : ('event' as const),
        id: one.uuid,
        name: one.title ?? '',
        isFlagged: !!one.extInfo,
      })),
      ...things.map((one) => ({
        kind: 'thing' as const,
        id: one.id,
        name: one.title,
        place: one.localId,
        isFlagged: !!one.doneFlag,
      })),
      ...lists
        .filter((one) => one.localId !== '0')
        .map((one) => ({ kind: 'list' as const, id: one.localId, name: one.name })),
      ...books.map((one) => ({
        kind: 'book' as const,
        id: one.localId,
        name: one.name,
        place: one.localDirId,
        isFlagged: !!one.isTop,
      })),
      ...folders
        .filter((one) => one.localId !== '0')
        .map((one) => ({
          kind: 'folder' as const,
          id: one.localId,
          name: one.name,
          place: folderIds.get(one.parentFolderId) ?? '0',
        })),
    ]
  }
}

function below(item: Item, items: readonly Item[]): Item[] {
  const own = items.filter((one) => one.place === item.id && one.id !== item.id)
  return own.flatMap((one) =>
    one.kind === 'folder'
      ? [
          one,
          ...below(
            one,
            items.filter((other) => other !== item),
          ),
        ]
      : [one],
  )
}

const reportOf = async (device: SyncDevice): Promise<string> =>
  (await device.ask('/scheduleReport/getReportDetailByReportDate', { reportDate: REPORT }))?.html ?? ''
const linesOf = (html: string): string[] => [...html.matchAll(/<p>(.*?)<\/p>/g)].map(([, line = '']) => line)

const tokenOf = (name: string): string => name.slice(0, name.lastIndexOf('-') + 1)

async function showAll(device: SyncDevice): Promise<unknown> {
  const [events, things, lists, books, folders, notes] = await Promise.all([
    device.ask('/schedule/getScheduleList'),
    device.ask('/things/list'),
    device.ask('/things/getDirList'),
    device.ask('/book/listV2'),
    device.ask('/book/getDirList'),
    device.ask('/book/getBookNoteList'),
  ])
  const live = new Set(books.map((one) => one.cloudId))
  const nameOf = new Map(folders.map((one) => [one.localId, one.cloudId]))
  const sorted = (rows: unknown[][]) => rows.map((row) => JSON.stringify(row)).toSorted()
  return {
    report: await reportOf(device),
    events: sorted(events.map(({ uuid, title, startTime, repeatDays }) => [uuid, title, startTime, repeatDays])),
    things: sorted(things.map(({ id, title, localId, doneFlag }) => [id, title, localId, doneFlag])),
    lists: sorted(lists.map(({ localId, name, dirId, length }) => [localId, name, dirId, length])),
    books: sorted(books.map((one) => [one.cloudId, one.name, nameOf.get(one.localDirId) ?? '', one.bookReadInfo])),
    folders: sorted(
      folders.map(({ cloudId, name, parentFolderId, length }) => [cloudId, name, parentFolderId, length]),
    ),
    notes: sorted(notes.filter((one) => live.has(one.bookCloudId)).map(({ noteCloudId }) => [noteCloudId])),
  }
}
