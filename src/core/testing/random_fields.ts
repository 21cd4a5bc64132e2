/**
 * Two computers of one account change and delete records of each kind while calls fail, answers get lost and others come
 * without their data. What one of them has sent, the other one takes back only where it has changed the same field without
 * knowing; and a run that is called a success has sent and fetched everything.
 */
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { RunningCloud } from '../../../dev/cloud/cloud.ts'
import { NOTE_TYPE } from '../../base/constants.ts'
import type { CoreRoute } from '../../base/core_routes.ts'
import { NOTE_SOURCE, type NoteRelation } from '../../base/model/note_relations_model.ts'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import { localDay } from '../../base/utils/local_days.ts'
import type { Fault } from '../../../dev/cloud/server/faults.ts'
import { OVERLAP_MS } from '../platform/dao/own_changes.ts'
import { makeOnNotebook, type NotebookType } from './notebook_notes.ts'
import { ifTooLate, inOrder, inShares, RandomWalk, takeWalk, type WalkOption, type WalkOutcome } from './random_walk.ts'
import type { SyncDevice } from './sync_device.ts'

const NO_DATA = ['{"code":200}', '{"code":200,"data":null}']
/** The last ones answer well without having done anything. */
const FAULTS: readonly Omit<Fault, 'path'>[] = [
  { cut: 'before' },
  { cut: 'after' },
  { cut: 'after' },
  { code: 500 },
  { status: 500 },
  { status: 502 },
  { body: 'no JSON' },
  ...NO_DATA.map((body) => ({ body })),
  { code: 200 },
  { code: 200 },
]

interface Shown {
  readonly id: string
  /** Begins with the token by which all know the record. */
  readonly name: string
  readonly fields: Readonly<Record<string, string | number | boolean | undefined>>
}

type Setter = (device: SyncDevice, id: string, value: string) => Promise<unknown>

interface Kind {
  /** To the cloud, by the ends of their addresses. */
  readonly calls: string
  readonly make: (device: SyncDevice, name: string) => Promise<unknown>
  /** In place of `make`, for what only a notebook can make. */
  readonly makeOnNotebook?: (cloud: RunningCloud, userId: string, device: SyncDevice, key: string) => Promise<unknown>
  readonly show: (device: SyncDevice) => Promise<Shown[]>
  readonly set: Readonly<Record<string, Setter>>
  /** For good. */
  readonly remove: (device: SyncDevice, id: string) => Promise<unknown>
}

/** Somebody has given a field a value. */
interface Change {
  readonly device: SyncDevice
  readonly value: string
  /** What he knew of it. */
  readonly over: ReadonlySet<Change>
  /** What he knew of everything. */
  readonly knew: ReadonlySet<Change>
  /** When a run that had to send it was called a success. */
  sentAt?: number
}

/** With the option "notebook" only the kinds of notes that a notebook makes. */
export const runRandomFields = (seed: number, options: readonly WalkOption[] = []): Promise<WalkOutcome> =>
  takeWalk(seed, FieldsWalk, 60, options)

class FieldsWalk extends RandomWalk {
  private readonly kinds = KIND_NAMES.filter((kind) => this.has('notebook') === NOTEBOOK_KINDS.includes(kind))
  private readonly actions = inShares({ change: 10, sync: 10, make: 3, remove: 2, crash: 1 })
  /** By record and field. */
  private readonly changes = new Map<string, Change[]>()
  private readonly known = new Map(this.devices.map((device) => [device, new Set<Change>()]))
  /** The record that was changed last: there the changes meet. */
  private recent = ''

  override async begin(): Promise<void> {
    const [first] = this.devices
    if (!first) return
    this.cloud.accounts.change(this.userId, { readPwd: READ_PASSWORD })
    await first.ask('/dir/create', { dirName: PLACE, pid: '0' })
    await first.ask('/things/createDir', { dirName: PLACE })
    await first.ask('/book/createDir', { name: PLACE, sourceFrom: 0, parentFolderLocalId: '0' })
    await KINDS.book.make(first, PLACE)
    for (const kind of this.kinds) await this.makeOne(first, kind)
    for (const device of this.devices) this.story.push(await this.run(device))
  }

  async step(): Promise<void> {
    const device = this.random.pick(this.devices)
    const action = this.random.pick(this.actions)
    this.tell(device, `${action} ${await this[action](device)}`)
  }

  async sync(device: SyncDevice, round?: number): Promise<string> {
    if (round === undefined) this.failSometimes()
    return this.run(device)
  }

  async show(device: SyncDevice): Promise<unknown> {
    return inOrder((await this.recordsOf(device)).map(({ key, fields }) => [key, fields]))
  }

  judge(): Promise<void> {
    return Promise.resolve() // each run has been judged
  }

  async crash(device: SyncDevice): Promise<string> {
    await device.crash()
    return ''
  }

  make(device: SyncDevice): Promise<string> {
    return this.makeOne(device, this.random.pick(this.kinds))
  }

  async change(device: SyncDevice): Promise<string> {
    const record = await this.someRecord(device)
    if (!record) return 'nothing'
    const { key, kind, id, fields } = record
    const isWriter = Number(/\d+/.exec(key)?.[0]) % 2 === this.devices.indexOf(device)
    const names = Object.keys(KINDS[kind].set).filter(
      (field) =>
        field in fields && (field !== 'text' || isWriter) && !this.isTakenBackAtOnce(device, `${key} ${field}`),
    )
    if (!names.length) return 'nothing'
    const field = this.random.pick(names)
    const isFlag = field.startsWith('is')
    const value = isFlag ? String(1 - Number(fields[field])) : `${key}v${this.random.below(1_000_000)}`
    await this.sometimesOffline(device, async () => (KINDS[kind] as Kind).set[field]?.(device, id, value))
    // A book that is moved, for one, is no longer at the top.
    const after = (await this.recordsOf(device, [kind])).find((one) => one.key === key)
    for (const [name, now] of Object.entries(after?.fields ?? {}))
      if (now !== fields[name]) this.remember(device, `${key} ${name}`, now)
    return `${key} ${field} = ${value}`
  }

  async remove(device: SyncDevice): Promise<string> {
    const record = await this.someRecord(device)
    if (!record) return 'nothing'
    const { key, kind, id } = record
    await this.sometimesOffline(device, () => KINDS[kind].remove(device, id))
    const isLeft = (await this.recordsOf(device, [kind])).some((one) => one.key === key)
    if (!isLeft) this.remember(device, `${key} ${DELETION}`, 'done')
    return `${key}${isLeft ? ' was not deleted' : ''}`
  }

  private async someRecord(device: SyncDevice) {
    const all = await this.recordsOf(device)
    if (!all.length) return undefined
    const last = all.filter(({ key }) => key === this.recent)
    const record = this.random.pick(last.length && this.random.below(3) ? last : all)
    this.recent = record.key
    return record
  }

  /** What comes back so soon after a change that was made elsewhere passes for an upload that had not met it. */
  private isTakenBackAtOnce(device: SyncDevice, name: string): boolean {
    const others = this.changes.get(name)?.filter((one) => one.device !== device) ?? []
    return / is/.test(name) && others.some(({ sentAt = Date.now() }) => Date.now() - sentAt < OVERLAP_MS)
  }

  /** The maker is the one who writes in it: two texts of one note would be two notes. */
  private async makeOne(device: SyncDevice, kind: KindName): Promise<string> {
    const key = `${kind}${2 * this.random.below(1_000_000) + this.devices.indexOf(device)}-`
    const { make, makeOnNotebook }: Kind = KINDS[kind]
    if (makeOnNotebook) {
      await makeOnNotebook(this.cloud, this.userId, device, key)
      await this.run(device)
    } else await this.sometimesOffline(device, () => make(device, `${key}v`))
    const made = (await this.recordsOf(device, [kind])).find((one) => one.key === key)
    for (const [field, value] of Object.entries(made?.fields ?? {}))
      this.remember(device, `${key} ${field}`, value, makeOnNotebook && Date.now())
    return key
  }

  /** Events are sent as soon as they are changed. */
  private async sometimesOffline(device: SyncDevice, work: () => Promise<unknown>): Promise<void> {
    if (this.random.below(2)) this.cloud.control.fault({ path: '', cut: 'before', count: 1000 })
    await work().catch(ifTooLate)
    await device.core.call('/sync/pushOneSchedule', { day: localDay(NOON) })
    this.cloud.control.clearFaults()
  }

  private remember(device: SyncDevice, name: string, value: string, sentAt?: number): void {
    const changes = this.changes.get(name) ?? []
    const known = this.known.get(device)
    const over = new Set(changes.filter((one) => known?.has(one)))
    const change: Change = { device, value, over, knew: new Set(known), ...(sentAt && { sentAt }) }
    this.changes.set(name, [...changes, change])
    known?.add(change)
  }

  private failSometimes(): void {
    if (!this.random.below(3)) return
    const last = this.kinds.filter((kind) => this.recent.startsWith(kind))
    for (let count = 1 + this.random.below(3); count > 0; count--) {
      const kind = this.random.pick(last.length && this.random.below(4) ? last : this.kinds)
      const path = this.random.below(8) ? this.random.pick(KINDS[kind].calls.split(' ')) : 'getNoteReadPwd'
      const fault = { ...this.random.pick(FAULTS), path, count: 1 + this.random.below(3) }
      this.cloud.control.fault(fault)
      this.story.push(JSON.stringify(fault))
    }
  }

  private async run(device: SyncDevice): Promise<string> {
    // An import that has failed is tried again by its user.
    for (const { localId, cloudId } of await device.ask('/book/listV2'))
      if (!cloudId) await device.core.call('/sync/pushOneBook', { localId })
    const hasAllBooks = (await device.ask('/book/listV2')).every(({ cloudId }) => cloudId)
    const { lastSyncSucceeded, lastSyncError } = await device.sync({ event: 'all' })
    this.cloud.control.clearFaults()
    const isUnlocked = device.core.events.some(({ event, data }) => event === 'sync_note_pwd' && data !== READ_PASSWORD)
    if (isUnlocked) this.faults.push(`${this.nameOf(device)}: all notes are unlocked`)
    if (!lastSyncSucceeded || !hasAllBooks) return lastSyncError || 'a book is not sent'
    await this.checkSuccess(device)
    return 'ok'
  }

  /** It has sent all that was changed here, and fetched all that others had sent. */
  private async checkSuccess(device: SyncDevice): Promise<void> {
    const known = this.known.get(device) ?? new Set()
    for (const change of [...this.changes.values()].flat()) {
      if (change.device === device) change.sentAt ??= Date.now()
      if (change.sentAt) known.add(change)
    }
    const replaced = new Set([...known].flatMap(({ over }) => [...over]))
    const tell = (fault: string) => this.faults.push(`${this.nameOf(device)}: ${fault}`)
    const all = Map.groupBy(await this.recordsOf(device), ({ key }) => key)
    for (const [name, changes] of this.changes) {
      const [key = '', field = ''] = name.split(' ')
      const [shown, another] = all.get(key) ?? []
      const deletions = this.changes.get(`${key} ${DELETION}`) ?? []
      if (field === DELETION) {
        const names = [...this.changes.keys()].filter((one) => one.startsWith(`${key} `))
        if (shown && changes.some((one) => known.has(one)) && !this.isRevived(names, changes))
          tell(`${key} has come back`)
        continue
      }
      if (deletions.length || (STAR_FIELDS.includes(field) && this.isStarRevived(key))) continue
      const good = changes.filter((one) => !replaced.has(one)).map(({ value }) => value)
      if (another) tell(`${key} is there twice`)
      else if (shown && field in shown.fields && !good.includes(shown.fields[field] ?? ''))
        tell(`${name} is ${shown.fields[field]}, not ${good.join(' or ')}`)
      else if (!shown && changes.some((one) => known.has(one))) tell(`${key} is gone`)
    }
  }

  /** Somebody who did not know of a deletion has changed one of these fields, and so may have kept what was deleted. */
  private isRevived(names: readonly string[], deletions: readonly Change[]): boolean {
    return names
      .flatMap((name) => this.changes.get(name) ?? [])
      .some((one) => deletions.some(({ device, knew }) => one.device !== device && !knew.has(one)))
  }

  private isStarRevived(key: string): boolean {
    const deletions = this.changes.get(`${key} isStarred`)?.filter(({ value }) => value === '0') ?? []
    return this.isRevived(
      STAR_FIELDS.map((field) => `${key} ${field}`),
      deletions,
    )
  }

  private async recordsOf(device: SyncDevice, kinds: readonly KindName[] = this.kinds) {
    const all = kinds.map(async (kind) =>
      (await KINDS[kind].show(device))
        .filter(({ name }) => name.startsWith(kind))
        .map(({ id, name, fields }) => {
          const texts = Object.entries(fields).map(([field, value]) => [field, textOf(field, value)])
          return {
            kind,
            id,
            key: name.slice(0, name.indexOf('-') + 1),
            fields: Object.fromEntries(texts) as Record<string, string>,
          }
        }),
    )
    return (await Promise.all(all)).flat()
  }
}

const textOf = (field: string, value: string | number | boolean = ''): string =>
  field.startsWith('is') ? String(Number(!!value)) : String(value)

/** The folder, list or shelf folder into which records are moved; and the book that has reading notes. */
const PLACE = 'place'
const NOON = new Date().setHours(12, 0, 0, 0)
const REPORT = '2026-12-27'
/** The field of a record that is gone. */
const DELETION = 'deletion'
const READ_PASSWORD = 'e10adc3949ba59abbe56e057f20f883e'

const STAR_FIELDS = ['isStarred', 'star', 'isFollowed']

const flag =
  (on: CoreRoute, off: CoreRoute): Setter =>
  (device, noteId, value) =>
    device.ask(value === '1' ? on : off, { noteId })

const noteFields = {
  name: (device, noteId, noteName) => device.ask('/list/renameNote', { noteId, noteName }),
  tags: (device, noteId, tagIds) => device.ask('/list/updateTag', { noteId, tagIds }),
  link: (device, noteId, textNoteId) =>
    device.ask('/note/createNoteRelations', { noteId, textNoteId, textNoteSource: NOTE_SOURCE.MEETING_SUMMARY }),
  isTop: flag('/list/setTop', '/list/cancelTop'),
  isLocked: flag('/list/setEncrypt', '/list/cancelEncrypt'),
  async isMoved(device, noteId, value) {
    const folder = (await device.folders()).find(({ dirName }) => dirName === PLACE)
    const [dir, dirName] = value === '1' && folder ? [folder.dirId || folder.tempId, PLACE] : ['0', '默认']
    return device.ask('/list/move', { noteId, dir, dirName })
  },
} satisfies Record<string, Setter>

const showNotes =
  (wanted: string) =>
  async (device: SyncDevice): Promise<Shown[]> => {
    const notes = (await device.notes()).filter(({ noteName = '' }) => noteName.startsWith(wanted))
    const links = await linksOf(device)
    return Promise.all(
      notes.map(async ({ noteId: id, noteName: name = '', tagIds: tags, isTop, isEncrypt: isLocked, dirName }) => {
        const text = (await device.textOf(id)).replace(/<[^>]*>/g, '')
        return {
          id,
          name,
          fields: { name, tags, link: links.get(id), isTop, isLocked, isMoved: dirName === PLACE, text },
        }
      }),
    )
  }

const removeNote = (device: SyncDevice, noteId: string) => device.deleteForGood(noteId)

/** A note that a notebook has made. Its star is shown as long as it is there; where a note is locked, nobody changes it. */
const notebookKind = (type: NotebookType, wanted: string, calls: string): Kind => {
  const { isLocked: _isLocked, ...set } = noteFields
  return {
    calls: `${NOTE_CALLS} ${calls} getUploadUrl getDownloadUrl`,
    make: () => Promise.resolve(),
    makeOnNotebook: (cloud, userId, _device, key) => makeOnNotebook(cloud, userId, type, `${key}v`, `${key}v`),
    async show(device) {
      const stars = new Map((await device.ask('/nimble/list', {})).map((star) => [star.noteId, star]))
      return (await showNotes(wanted)(device)).map(({ id, name, fields }) => {
        const star = stars.get(id)
        const shown = star ? { star: star.content, isFollowed: star.starFlag } : {}
        return { id, name, fields: { ...fields, isStarred: !!star, ...shown } }
      })
    },
    set: {
      ...set,
      text: (device, noteId, text) => device.writeIn(type, noteId, text),
      star: onStar((device, localId, content) => device.ask('/nimble/update', { localId, content })),
      isFollowed: onStar((device, localId, value) => device.ask('/nimble/setIsTop', { localId, isTop: value === '1' })),
      // it can only be deleted
      isStarred: onStar((device, localId) => device.ask('/nimble/setIsDel', { localId })),
    },
    remove: removeNote,
  }
}

const onStar =
  (change: Setter): Setter =>
  async (device, noteId, value) => {
    const star = (await device.ask('/nimble/list', {})).find((one) => one.noteId === noteId)
    return star && change(device, star.localId, value)
  }

async function linksOf(device: SyncDevice): Promise<ReadonlyMap<string, string>> {
  const file = join(device.core.folders.data, 'note_relations.json')
  const { list } = existsSync(file) ? JSON.parse(await readFile(file, 'utf8')) : { list: [] }
  return new Map((list as NoteRelation[]).map(({ noteId, textNoteId }) => [noteId, textNoteId]))
}

/** A handwritten note with three pages. */
async function markIn(device: SyncDevice, key: string) {
  const { cloudId: bookCloudId } = (await device.ask('/book/listV2')).find(({ name }) => name === PLACE) ?? {}
  const ulImagePath = PAGES.map((page) => `${page}.png`)
  const privateData = {
    readPage: 3,
    page: 1,
    totalPage: PAGES.length,
    ulImagePath,
    marker: key,
    textLineDatas: [{ str: key }],
  }
  const content = JSON.stringify({ readNoteInfo: JSON.stringify({ updateTime: 1, privateData }) })
  return { noteCloudId: key, bookCloudId, status: 0, cloudFileUrls: ulImagePath, content }
}

const PAGES = ['isFirst', 'isSecond', 'isThird'] as const
/** A page can only be taken out. */
const takeOut =
  (page: string): Setter =>
  async (device, noteCloudId, value) =>
    value === '0' && device.ask('/book/deleteBookNoteImg', { noteCloudId, objectName: `${page}.png` })

const eventKind = (calls: string, wanted: (one: ScheduleRecord) => boolean, times: object): Kind => ({
  calls,
  make: (device, title) => {
    const fields = { title, startTime: NOON, endTime: NOON + 3_600_000, startDay: NOON, endDay: NOON, ...times }
    return device.ask('/schedule/applyChange', { changeJson: JSON.stringify({ kind: 'create', fields }) })
  },
  show: async (device) =>
    (await device.ask('/schedule/getScheduleList'))
      .filter(wanted)
      .map(({ uuid: id, title: name = '', extInfo: reminders }) => ({ id, name, fields: { name, reminders } })),
  set: {
    name: (device, uuid, title) => changeEvent(device, uuid, { title }),
    reminders: (device, uuid, extInfo) => changeEvent(device, uuid, { extInfo }),
  },
  remove: (device, uuid) => device.ask('/schedule/deleteSchedule', { id: '0', uuid }),
})

async function changeEvent(device: SyncDevice, uuid: string, fields: object): Promise<unknown> {
  const id = (await device.ask('/schedule/getScheduleList')).find((one) => one.uuid === uuid)?.id
  const edit = { fields, day: localDay(NOON), scope: 'all' }
  return device.ask('/schedule/applyChange', {
    changeJson: JSON.stringify({ kind: 'edit', event: { id, uuid }, edit }),
  })
}

const NOTE_CALLS =
  'getNoteDetail getNoteDetail v2/updateJmqNote getAllNotePages getAllNoteByPage getNoteIdByLocalId getListAllByUserIdPc getNoteRelations saveNoteRelation'

const KINDS = {
  text: {
    calls: `${NOTE_CALLS} small/parseNoteFileToJmqNoteJson`,
    make: (device, name) => device.create(`<p>${name}</p>`, name),
    show: showNotes('text'),
    set: { ...noteFields, text: (device, noteId, text) => device.write(noteId, `<p>${text}</p>`) },
    remove: removeNote,
  },
  map: {
    calls: `${NOTE_CALLS} note/saveMindNote getUploadUrl getDownloadUrl`,
    make: (device, name) => device.createMap(name, name),
    show: showNotes('map'),
    set: { ...noteFields, text: (device, noteId, text) => device.writeMap(noteId, text) },
    remove: removeNote,
  },
  dir: {
    calls: 'getListAllByUserIdPc updateDirListNew',
    make: (device, dirName) => device.ask('/dir/create', { dirName, pid: '0' }),
    async show(device) {
      const folders = await device.folders()
      const place = folders.find(({ dirName }) => dirName === PLACE)
      const live = folders.filter(({ isDel }) => Number(isDel) !== 1)
      return live.map(({ dirId, tempId, dirName: name, pid }) => {
        const isMoved = !!pid && (pid === place?.dirId || pid === place?.tempId)
        return { id: dirId || tempId, name, fields: { name, isMoved } }
      })
    },
    set: {
      name: (device, dirId, newName) => device.ask('/dir/rename', { dirId, newName }),
      async isMoved(device, dirId, value) {
        const place = (await device.folders()).find(({ dirName }) => dirName === PLACE)
        const pid = value === '1' ? place?.dirId || place?.tempId : '0'
        return device.ask('/dir/updateSort', { dirId, dragEndIdx: 0, pid: pid ?? '0' })
      },
    },
    remove: (device, dirId) => device.ask('/dir/delete', { dirId }),
  },
  event: eventKind('getUserAllSchedule getUserDaySchedule synUserSchedule', ({ repeatDays }) => !repeatDays, {}),
  series: eventKind('getRepeatScheduleList saveRepeatSchedule', ({ repeatDays }) => !!repeatDays, {
    repeatDays: '0_1_2_3_4_5_6',
    repeatStartTime: NOON,
    repeatEndTime: 0,
  }),
  line: {
    calls: 'getReportList getReportDetail synReport',
    make: (device, line) => changeReport(device, (html) => `${html}<p>${line}</p>`),
    show: async (device) =>
      [...(await reportOf(device)).matchAll(/<p>(.*?)<\/p>/g)].map(([, text = '']) => ({
        id: text,
        name: text,
        fields: { text },
      })),
    set: { text: (device, before, after) => changeReport(device, (html) => html.replace(before, after)) },
    remove: (device, line) => changeReport(device, (html) => html.replace(`<p>${line}</p>`, '')),
  },
  thing: {
    calls: 'getAllThings saveThings getThingsDirList',
    make: (device, title) => device.ask('/things/add', { title }),
    async show(device) {
      const place = (await device.ask('/things/getDirList')).find(({ name }) => name === PLACE)
      return (await device.ask('/things/list')).map(({ id, title: name, doneFlag: isDone, isTop, localId }) => {
        return { id, name, fields: { name, isDone, isTop, isMoved: localId === place?.localId } }
      })
    },
    set: {
      name: (device, id, title) => device.ask('/things/update', { id, title }),
      isDone: (device, id, value) => device.ask('/things/setIsDone', { id, isDone: Number(value) }),
      isTop: (device, id, value) => device.ask('/things/setIsTop', { id, isTop: Number(value) }),
      async isMoved(device, id, value) {
        const place = (await device.ask('/things/getDirList')).find(({ name }) => name === PLACE)
        return device.ask('/things/moveFolder', { id, localId: value === '1' ? (place?.localId ?? '') : '0' })
      },
    },
    remove: (device, id) => device.ask('/things/setIsDel', { id }),
  },
  list: {
    calls: 'getThingsDirList saveThingsDir',
    make: (device, dirName) => device.ask('/things/createDir', { dirName }),
    show: async (device) =>
      (await device.ask('/things/getDirList')).map(({ localId: id, name }) => ({ id, name, fields: { name } })),
    set: { name: (device, localId, newName) => device.ask('/things/renameDir', { localId, newName }) },
    remove: (device, localId) => device.ask('/things/deleteDir', { localId }),
  },
  book: {
    calls: 'getCloudBookFileList saveCloudBookFile getCloudBookGroupList',
    async make(device, name) {
      const localId = await device.ask('/book/add', { name, fileUrl: `${name}.txt`, localDirId: '0' })
      return device.core.call('/sync/pushOneBook', { localId })
    },
    async show(device) {
      const place = (await device.ask('/book/getDirList')).find(({ name }) => name === PLACE)
      return (await device.ask('/book/listV2')).map(({ localId: id, name, isTop, localDirId }) => {
        return { id, name, fields: { name, isTop, isMoved: localDirId === place?.localId } }
      })
    },
    set: {
      name: (device, localId, name) => device.ask('/book/update', { localId, name }),
      isTop: (device, localId, value) => device.ask('/book/updateTop', { localId, flag: Number(value) }),
      async isMoved(device, localId, value) {
        const place = (await device.ask('/book/getDirList')).find(({ name }) => name === PLACE)
        return device.ask('/book/moveFolder', { localId, localDirId: value === '1' ? (place?.localId ?? '') : '0' })
      },
    },
    remove: (device, localId) => device.ask('/book/remove', { localId }),
  },
  shelf: {
    calls: 'getCloudBookGroupList saveCloudBookGroupList',
    make: (device, name) => device.ask('/book/createDir', { name, sourceFrom: 0, parentFolderLocalId: '0' }),
    async show(device) {
      const folders = await device.ask('/book/getDirList')
      const place = folders.find(({ name }) => name === PLACE)
      return folders.map(({ localId: id, name, parentFolderId }) => {
        return { id, name, fields: { name, isMoved: !!parentFolderId && parentFolderId === place?.cloudId } }
      })
    },
    set: {
      name: (device, localId, newName) => device.ask('/book/renameDir', { localId, newName }),
      async isMoved(device, localId, value) {
        const place = (await device.ask('/book/getDirList')).find(({ name }) => name === PLACE)
        return device.ask('/book/updatePid', { localId, parentFolderId: value === '1' ? (place?.cloudId ?? '') : '0' })
      },
    },
    remove: (device, localId) => device.ask('/book/deleteDir', { localId }),
  },
  mark: {
    calls: 'getBookNoteCount getBookNoteList getBookNoteDetail saveBookNote getCloudBookFileList',
    make: () => Promise.resolve(),
    makeOnNotebook: async (cloud, userId, device, key) => cloud.shelf.saveNote(userId, await markIn(device, key)),
    async show(device) {
      const books = (await device.ask('/book/listV2')).flatMap(({ cloudId }) => cloudId || [])
      const notes = await Promise.all(books.map((bookCloudId) => device.ask('/book/getBookNoteList', { bookCloudId })))
      return notes.flat().map(({ noteCloudId: id, cloudFileUrls = [] }) => {
        const pages = PAGES.map((page) => [page, cloudFileUrls.includes(`${page}.png`)] as const)
        return { id, name: id, fields: Object.fromEntries(pages) }
      })
    },
    set: Object.fromEntries(PAGES.map((page) => [page, takeOut(page)])),
    remove: (device, noteCloudId) => device.ask('/book/deleteBookNote', { noteCloudId }),
  },
  hand: notebookKind(NOTE_TYPE.COMPLEX, 'hand', 'write/parseNoteFileToJmqNoteJson'),
  recording: notebookKind(NOTE_TYPE.RECORD, 'recording', 'record/uploadJmqRecordFile'),
  page: notebookKind(NOTE_TYPE.MIXTURE, 'page', 'mix/uploadMixNote'),
} satisfies Record<string, Kind>

type KindName = keyof typeof KINDS
const KIND_NAMES = Object.keys(KINDS) as KindName[]
const NOTEBOOK_KINDS: readonly KindName[] = ['hand', 'recording', 'page']

const reportOf = async (device: SyncDevice): Promise<string> =>
  (await device.ask('/scheduleReport/getReportDetailByReportDate', { reportDate: REPORT }))?.html || '<h2>日报</h2>'

async function changeReport(device: SyncDevice, change: (html: string) => string): Promise<unknown> {
  const basedOn = await reportOf(device)
  return device.ask('/scheduleReport/createReportLocal', {
    reportDate: REPORT,
    type: 0,
    html: change(basedOn),
    basedOn,
  })
}
