/**
 * Two computers of one account change the fields of one record of each kind while calls fail, answers get lost and others
 * come without their data. What one of them has sent, the other one takes back only where it has changed the same field
 * without knowing; and a run that is called a success has sent and fetched everything.
 */
import type { CoreRoute } from '../../base/core_routes.ts'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import { localDay } from '../../base/utils/local_days.ts'
import type { Fault } from '../../../dev/cloud/server/faults.ts'
import { inOrder, inShares, RandomWalk, takeWalk, type WalkOutcome } from './random_walk.ts'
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
  readonly show: (device: SyncDevice) => Promise<Shown[]>
  readonly set: Readonly<Record<string, Setter>>
}

/** Somebody has given a field a value. */
interface Change {
  readonly device: SyncDevice
  readonly value: string
  /** What he knew of it. */
  readonly over: ReadonlySet<Change>
  /** When a run that had to send it was called a success. */
  sentAt?: number
}

/** As the sync has it. */
const OVERLAP_MS = 10_000

export const runRandomFields = (seed: number): Promise<WalkOutcome> => takeWalk(seed, FieldsWalk, 60)

class FieldsWalk extends RandomWalk {
  private readonly actions = inShares({ change: 10, sync: 10, make: 2, crash: 1 })
  /** By record and field. */
  private readonly changes = new Map<string, Change[]>()
  private readonly known = new Map(this.devices.map((device) => [device, new Set<Change>()]))
  /** The record that was changed last: there the changes meet. */
  private recent = ''

  override async begin(): Promise<void> {
    const [first] = this.devices
    if (!first) return
    await first.ask('/dir/create', { dirName: PLACE, pid: '0' })
    await first.ask('/things/createDir', { dirName: PLACE })
    await first.ask('/book/createDir', { name: PLACE, sourceFrom: 0, parentFolderLocalId: '0' })
    for (const kind of KIND_NAMES) await this.makeOne(first, kind)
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
    return this.makeOne(device, this.random.pick(KIND_NAMES))
  }

  async change(device: SyncDevice): Promise<string> {
    const all = await this.recordsOf(device)
    const last = all.filter(({ key }) => key === this.recent)
    const { key, kind, id, fields } = this.random.pick(last.length && this.random.below(3) ? last : all)
    this.recent = key
    const isWriter = Number(/\d+/.exec(key)?.[0]) % 2 === this.devices.indexOf(device)
    const names = Object.keys(KINDS[kind].set).filter(
      (field) => (field !== 'text' || isWriter) && !this.isTakenBackAtOnce(device, `${key} ${field}`),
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

  /** What comes back so soon after a change that was made elsewhere passes for an upload that had not met it. */
  private isTakenBackAtOnce(device: SyncDevice, name: string): boolean {
    const others = this.changes.get(name)?.filter((one) => one.device !== device) ?? []
    return / is/.test(name) && others.some(({ sentAt = Date.now() }) => Date.now() - sentAt < OVERLAP_MS)
  }

  /** The maker is the one who writes in it: two texts of one note would be two notes. */
  private async makeOne(device: SyncDevice, kind: KindName): Promise<string> {
    const key = `${kind}${2 * this.random.below(1_000_000) + this.devices.indexOf(device)}-`
    await this.sometimesOffline(device, () => KINDS[kind].make(device, `${key}v`))
    const made = (await this.recordsOf(device, [kind])).find((one) => one.key === key)
    for (const [field, value] of Object.entries(made?.fields ?? {})) this.remember(device, `${key} ${field}`, value)
    return key
  }

  /** Events are sent as soon as they are changed. */
  private async sometimesOffline(device: SyncDevice, work: () => Promise<unknown>): Promise<void> {
    if (this.random.below(2)) this.cloud.control.fault({ path: '', cut: 'before', count: 1000 })
    await work()
    await device.core.call('/sync/pushOneSchedule', { day: localDay(NOON) })
    this.cloud.control.clearFaults()
  }

  private remember(device: SyncDevice, name: string, value: string): void {
    const changes = this.changes.get(name) ?? []
    const known = this.known.get(device)
    const change = { device, value, over: new Set(changes.filter((one) => known?.has(one))) }
    this.changes.set(name, [...changes, change])
    known?.add(change)
  }

  private failSometimes(): void {
    if (!this.random.below(3)) return
    const last = KIND_NAMES.filter((kind) => this.recent.startsWith(kind))
    for (let count = 1 + this.random.below(3); count > 0; count--) {
      const kind = this.random.pick(last.length && this.random.below(4) ? last : KIND_NAMES)
      const path = this.random.pick(KINDS[kind].calls.split(' '))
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
      const good = changes.filter((one) => !replaced.has(one)).map(({ value }) => value)
      if (another) tell(`${key} is there twice`)
      else if (shown && !good.includes(shown.fields[field] ?? ''))
        tell(`${name} is ${shown.fields[field]}, not ${good.join(' or ')}`)
      else if (!shown && changes.some((one) => known.has(one))) tell(`${key} is gone`)
    }
  }

  private async recordsOf(device: SyncDevice, kinds = KIND_NAMES) {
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

/** The folder, list or shelf folder into which records are moved. */
const PLACE = 'place'
const NOON = new Date().setHours(12, 0, 0, 0)
const REPORT = '2026-12-27'

const flag =
  (on: CoreRoute, off: CoreRoute): Setter =>
  (device, noteId, value) =>
    device.ask(value === '1' ? on : off, { noteId })

const noteFields = {
  name: (device, noteId, noteName) => device.ask('/list/renameNote', { noteId, noteName }),
  tags: (device, noteId, tagIds) => device.ask('/list/updateTag', { noteId, tagIds }),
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
    return Promise.all(
      notes.map(async ({ noteId: id, noteName: name = '', tagIds: tags, isTop, isEncrypt: isLocked, dirName }) => {
        const text = (await device.textOf(id)).replace(/<[^>]*>/g, '')
        return { id, name, fields: { name, tags, isTop, isLocked, isMoved: dirName === PLACE, text } }
      }),
    )
  }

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
})

async function changeEvent(device: SyncDevice, uuid: string, fields: object): Promise<unknown> {
  const id = (await device.ask('/schedule/getScheduleList')).find((one) => one.uuid === uuid)?.id
  const edit = { fields, day: localDay(NOON), scope: 'all' }
  return device.ask('/schedule/applyChange', {
    changeJson: JSON.stringify({ kind: 'edit', event: { id, uuid }, edit }),
  })
}

const NOTE_CALLS =
  'getNoteDetail getNoteDetail v2/updateJmqNote getAllNotePages getAllNoteByPage getNoteIdByLocalId getListAllByUserIdPc'

const KINDS = {
  text: {
    calls: `${NOTE_CALLS} small/parseNoteFileToJmqNoteJson`,
    make: (device, name) => device.create(`<p>${name}</p>`, name),
    show: showNotes('text'),
    set: { ...noteFields, text: (device, noteId, text) => device.write(noteId, `<p>${text}</p>`) },
  },
  map: {
    calls: `${NOTE_CALLS} note/saveMindNote getUploadUrl getDownloadUrl`,
    make: (device, name) => device.createMap(name, name),
    show: showNotes('map'),
    set: { ...noteFields, text: (device, noteId, text) => device.writeMap(noteId, text) },
  },
  dir: {
    calls: 'getListAllByUserIdPc updateDirListNew',
    make: (device, dirName) => device.ask('/dir/create', { dirName, pid: '0' }),
    async show(device) {
      const folders = await device.folders()
      const place = folders.find(({ dirName }) => dirName === PLACE)
      return folders.map(({ dirId, tempId, dirName: name, pid }) => {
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
  },
  list: {
    calls: 'getThingsDirList saveThingsDir',
    make: (device, dirName) => device.ask('/things/createDir', { dirName }),
    show: async (device) =>
      (await device.ask('/things/getDirList')).map(({ localId: id, name }) => ({ id, name, fields: { name } })),
    set: { name: (device, localId, newName) => device.ask('/things/renameDir', { localId, newName }) },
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
  },
} satisfies Record<string, Kind>

type KindName = keyof typeof KINDS
const KIND_NAMES = Object.keys(KINDS) as KindName[]

const reportOf = async (device: SyncDevice): Promise<string> =>
  (await device.ask('/scheduleReport/getReportDetailByReportDate', { reportDate: REPORT }))?.html ?? ''

async function changeReport(device: SyncDevice, change: (html: string) => string): Promise<unknown> {
  const basedOn = await reportOf(device)
  return device.ask('/scheduleReport/createReportLocal', {
    reportDate: REPORT,
    type: 0,
    html: change(basedOn),
    basedOn,
  })
}
