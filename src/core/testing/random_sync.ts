/** Two computers of one account, a cloud that fails, and a user who works on while everything is cut off somewhere. */
import { setTimeout as delay } from 'node:timers/promises'
import { NOTE_TYPE } from '../../base/constants.ts'
import type { NoteSyncResult } from '../../base/core_events.ts'
import type { StoredNote } from '../../base/model/note_model.ts'
import { canFillDisk, cutShort, fillDisk, freeDisk, sizeOf } from './disk_faults.ts'
import { makeOnNotebook } from './notebook_notes.ts'
import { ifTooLate, inOrder, inShares, RandomWalk, takeWalk, type WalkOption, type WalkOutcome } from './random_walk.ts'
import type { SyncDevice } from './sync_device.ts'

const MAP_PATHS = ['note/saveMindNote', 'getUploadUrl', 'getDownloadUrl']
const NOTEBOOK_PATHS = [
  'write/parseNoteFileToJmqNoteJson',
  'record/uploadJmqRecordFile',
  'mix/uploadMixNote',
  'getUploadUrl',
  'getDownloadUrl',
]
const PATHS = [
  '',
  'small/parseNoteFileToJmqNoteJson',
  'small/parseNoteFileToJmqNoteJson',
  'v2/updateJmqNote',
  'getNoteDetail',
  'getNoteIdByLocalId',
  'getAllNoteByPage',
  'deleteNote',
  'updateDirListNew',
  'updateDirRelationship',
  'getListAllByUserIdPc',
]
const UPLOADS = [
  'note/saveMindNote',
  'mix/uploadMixNote',
  'small/parseNoteFileToJmqNoteJson',
  'write/parseNoteFileToJmqNoteJson',
  'record/uploadJmqRecordFile',
]
/** The cloud has told of a change: what waits here stays, unless it is in the same note. */
const ANNOUNCED = { source: 'silent', isAnnounced: true }
/** As many notes go up side by side. */
const AT_ONCE = 8
/**
 * Of one upload. The third group then goes up later than a change that has met an upload is made once more, while each
 * upload is shorter than that time.
 */
const SLOW_MS = 5500
/** The second computer's clock is late. */
const LATE = { env: { CLOCK_OFFSET_MS: '-45000' } }
const JOURNAL = 'note_push_journal.jsonl'
/** The files that know of notes without holding their texts. */
const STORES = [
  'db.json',
  'db.json',
  'db.json.journal',
  'db_bak.json',
  JOURNAL,
  JOURNAL,
  'dir.json',
  'sync_db.json',
  'note_pull_retry_queue.json',
]

export const runRandomSync = (seed: number, options: readonly WalkOption[] = []): Promise<WalkOutcome> =>
  takeWalk(seed, SyncWalk, 40, options, options.includes('twins') ? LATE : {})

class SyncWalk extends RandomWalk {
  /** What the user and the world do next. */
  private readonly actions = inShares({
    create: 1,
    edit: 6,
    rename: 1,
    move: 1,
    makeFolder: 1,
    changeFolder: 1,
    recycle: 1,
    remove: 1,
    startSync: 3,
    pushOne: 1,
    fail: 2,
    crash: 1,
    rest: 1,
    fullDisk: this.has('damage') && canFillDisk ? 2 : 0,
    cutFiles: this.has('damage') ? 2 : 0,
    hollow: this.has('damage') ? 1 : 0,
    together: this.has('twins') ? 3 : 0,
    draw: this.has('twins') ? 2 : 0,
    queue: this.has('queues') ? 1 : 0,
  })
  /** Every saved text, with the note that it was written into. */
  private readonly written = new Map<string, string>()
  /** Texts that a pull may have brought between the user's reading and his saving or deleting, with the way to tell. */
  private readonly races: { readonly texts: readonly string[]; readonly wasPulled: () => boolean }[] = []
  /** By name: the one that took its place. */
  private readonly newNames = new Map<string, string>()
  /** Pushes of single notes that are under way. */
  private readonly pushes = new Set<Promise<unknown>>()

  /** Some notes that both computers have. */
  override async begin(): Promise<void> {
    const [first] = this.devices
    // Only a list this long gets its changes into a journal.
    if (this.has('damage')) await first?.create('<p>长</p>', '长'.repeat(30_000))
    for (let count = 0; first && count < (this.has('queues') ? 3 * AT_ONCE : 4); count++) await this.create(first)
    for (const device of this.devices) await device.sync()
  }

  async step(): Promise<void> {
    const device = this.random.pick(this.devices)
    const action = this.random.pick(this.actions)
    this.tell(device, `${action} ${(await this[action](device)) ?? ''}`)
  }

  /** A forced run also takes up notes that failed too often. */
  async sync(device: SyncDevice, round: number): Promise<string> {
    return (await device.sync({ args: [round < 4] })).lastSyncError || 'ok'
  }

  async judge([shown]: readonly unknown[]): Promise<void> {
    const excused = this.races.filter(({ wasPulled }) => wasPulled()).flatMap(({ texts }) => texts)
    const everything = JSON.stringify(shown)
    for (const text of this.written.keys())
      if (!everything.includes(text) && !excused.includes(text)) this.faults.push(`${text} is lost`)
    const names = (await this.devices[0]?.notes())?.map(({ noteName = '' }) => noteName) ?? []
    // A list that was cut short may come back as it was.
    if (this.has('damage')) return
    for (const name of names) if (this.isTakenBack(name, names)) this.faults.push(`${name} is taken back`)
  }

  async show(device: SyncDevice): Promise<unknown> {
    const notes = (await device.notes()).map(async ({ noteId, noteName, dir, appDel }) => {
      const text = await device.textOf(noteId)
      return [noteId, noteName, dir, appDel, text]
    })
    const folders = (await device.folders()).map(({ dirId, dirName, pid, isDel }) => [dirId, dirName, pid, isDel])
    return { notes: inOrder(await Promise.all(notes)), folders: inOrder(folders) }
  }

  async create(device: SyncDevice): Promise<string> {
    const text = this.newText()
    if (this.has('notebook') && this.random.below(3)) return this.createOnNotebook(text)
    const folder = this.random.pick(await device.folders())
    const dir = { dirId: folder.dirId || folder.tempId, dirName: folder.dirName }
    const isMap = this.has('maps') && this.random.below(3) === 0
    const isPages = !isMap && this.has('twins') && this.random.below(2) === 0
    const create = isMap ? 'createMap' : isPages ? 'createPages' : 'create'
    const noteId = await device[create](`<p>${text}</p>`, `note ${text}`, dir)
    this.written.set(text, noteId)
    return `${noteId} ${text}`
  }

  private async createOnNotebook(text: string): Promise<string> {
    const type = this.random.pick([NOTE_TYPE.COMPLEX, NOTE_TYPE.RECORD, NOTE_TYPE.MIXTURE])
    const noteId = await makeOnNotebook(this.cloud, this.userId, type, `note ${text}`, `<p>${text}</p>`)
    this.written.set(text, noteId)
    return `${noteId} ${text} on the notebook`
  }

  async edit(device: SyncDevice): Promise<string | undefined> {
    const note = await this.someNote(device)
    if (!note) return undefined
    const text = this.newText()
    const isSaved = await this.write(device, note, text)
    return `${note.noteId} ${text}${isSaved ? '' : ' not saved'}`
  }

  /** As an editor does: with the revision under which the text was read, so that the core refuses a save that is too late. */
  private async write(device: SyncDevice, { noteId, type }: StoredNote, text: string): Promise<boolean> {
    const { revision = '' } = await device.ask('/note/getDetail', { noteId })
    const before = await device.textOf(noteId)
    // A file that is not here yet cannot be written on.
    if (!before && type !== NOTE_TYPE.RICH) return false
    const save = async () => (await device.writeIn(type, noteId, `${before}<p>${text}</p>`, revision), true)
    const isSaved = await save().catch(ifTooLate)
    if (isSaved) this.written.set(text, noteId)
    return isSaved
  }

  /** Both write on one note and send it, while the cloud takes its time. */
  async together(device: SyncDevice): Promise<string | undefined> {
    const note = await this.someNote(device)
    if (!note || note.noteId.startsWith('local')) return undefined
    for (let count = 0; count < 2; count++)
      this.cloud.control.fault({ path: this.random.pick(UPLOADS), delay: 50 + this.random.below(150), count: 2 })
    const runs = this.devices.map(async (one) => {
      const own = (await one.notes()).find(({ noteId }) => noteId === note.noteId)
      const text = this.newText()
      if (!own || !(await this.write(one, own, text))) return 'not saved'
      await one.ask('/sync/pushOneNote', { noteId: note.noteId })
      return text
    })
    return `${note.noteId} ${(await Promise.all(runs)).join(' ')}`
  }

  /** The program stores a picture of a page by itself, after somebody has looked at it. */
  async draw(device: SyncDevice): Promise<string | undefined> {
    const note = (await device.notes()).findLast(({ type }) => type === NOTE_TYPE.MIXTURE)
    if (note) await device.drawPage(note.noteId).catch(ifTooLate)
    return note?.noteId
  }

  async rename(device: SyncDevice): Promise<string | undefined> {
    const note = await this.someNote(device)
    if (!note) return undefined
    const noteName = `name ${this.random.below(1_000_000_000)}`
    await device.ask('/list/renameNote', { noteId: note.noteId, noteName })
    this.newNames.set(withoutCopyMark(note), noteName)
    return `${note.noteId} ${note.noteName} -> ${noteName}`
  }

  private isTakenBack(name: string, shown: readonly string[]): boolean {
    const next = this.newNames.get(name)
    if (next === undefined) return false
    return !shown.some((one) => one.startsWith(next)) && (!this.newNames.has(next) || this.isTakenBack(next, shown))
  }

  async queue(device: SyncDevice): Promise<string> {
    const other = this.otherThan(device)
    for (const { noteId } of await device.notes()) await device.ask('/list/setTop', { noteId }).catch(ifTooLate)
    this.cloud.control.fault({ path: 'v2/updateJmqNote', delay: SLOW_MS, count: 2 * AT_ONCE })
    const run = device.sync()
    await delay(SLOW_MS / 4)
    const renamed = [await this.rename(other), await this.rename(other), await this.rename(other)]
    await other.sync()
    await run
    await other.sync(ANNOUNCED)
    return renamed.join(', ')
  }

  async move(device: SyncDevice): Promise<string | undefined> {
    const note = await this.someNote(device)
    const { dirId, tempId, dirName, isDel } = this.random.pick(await device.folders())
    if (note && !isDel) await device.ask('/list/move', { noteId: note.noteId, dir: dirId || tempId, dirName })
    return note?.noteId
  }

  async makeFolder(device: SyncDevice): Promise<string> {
    const parent = this.random.pick(await device.folders())
    const dirName = `folder ${this.random.below(1_000_000)}`
    const { tempId } = await device.ask('/dir/create', { dirName, pid: parent.dirId || parent.tempId })
    return tempId
  }

  async changeFolder(device: SyncDevice): Promise<string | undefined> {
    const folders = (await device.folders()).filter((one) => one.dirId !== '0' && !one.isDel)
    if (!folders.length) return undefined
    const folder = this.random.pick(folders)
    const dirId = folder.dirId || folder.tempId
    if (this.random.below(3)) await device.ask('/dir/rename', { dirId, newName: `dir ${this.random.below(1_000_000)}` })
    else await device.ask('/dir/delete', { dirId })
    return dirId
  }

  async recycle(device: SyncDevice): Promise<string | undefined> {
    const note = await this.someNote(device)
    const route = note?.appDel ? '/recycle/recoverNote' : '/recycle/recycleNote'
    if (note) await device.ask(route, { noteId: note.noteId }).catch(ifTooLate)
    return note?.noteId
  }

  /** What the user sees in the note when he deletes it is meant to go; nothing else is. */
  async remove(device: SyncDevice): Promise<string | undefined> {
    const note = (await device.notes()).find((one) => one.appDel)
    if (!note || this.random.below(2)) return undefined
    const { noteId } = note
    const text = await this.readThen(device, noteId, () => device.ask('/recycle/removeNote', { noteId }))
    for (const one of this.written.keys()) if (text.includes(one)) this.written.delete(one)
    // Whoever goes on writing there brings the note back as he knows it.
    this.newNames.set(withoutCopyMark(note), '')
    return note.noteId
  }

  async startSync(device: SyncDevice): Promise<string> {
    const isWaiting = this.random.below(2) === 0
    if (isWaiting) return (await device.sync(this.has('queues') ? ANNOUNCED : {})).lastSyncError
    device.core.send('sync_all', { event: 'notes', source: 'manual' })
    return 'started'
  }

  async pushOne(device: SyncDevice): Promise<string | undefined> {
    const note = await this.someNote(device)
    if (!note) return undefined
    const push = device.ask('/sync/pushOneNote', { noteId: note.noteId })
    if (this.random.below(2)) return `${note.noteId} ${JSON.stringify(await push)}`
    this.pushes.add(push)
    void push.catch(() => undefined).then(() => this.pushes.delete(push)) // the computer may crash before the answer
    return `${note.noteId} started`
  }

  async fail(): Promise<string> {
    const more = [...(this.has('maps') ? MAP_PATHS : []), ...(this.has('notebook') ? NOTEBOOK_PATHS : [])]
    return this.failAt([...PATHS, ...more])
  }

  async crash(device: SyncDevice): Promise<undefined> {
    await device.crash()
  }

  /** In the middle of a sync; the user writes on, and sometimes the program starts again before there is room. */
  async fullDisk(device: SyncDevice): Promise<string> {
    const name = this.random.pick([JOURNAL, JOURNAL, 'db.json', 'nothing'])
    const room = (await sizeOf(device.core, name)) + this.random.below(name === JOURNAL ? 300 : 1)
    const run = this.random.below(2) ? device.sync() : this.pushOne(device)
    await this.rest()
    fillDisk(device.core, room)
    const refused = (error: unknown) => {
      if (!/^Error: \/note\/(save|create)\w+: 500/.test(String(error))) throw error
      return 'refused'
    }
    const saved = await (this.random.below(3) ? this.edit(device) : this.create(device)).catch(refused)
    await run
    const isRestarted = this.random.below(4) === 0
    if (isRestarted) await device.crash(undefined, { isDiskFull: true })
    freeDisk(device.core)
    return `at ${room} bytes: ${saved}${isRestarted ? ', restarted' : ''}`
  }

  async cutFiles(device: SyncDevice): Promise<string> {
    const cuts = Array.from(
      { length: 1 + this.random.below(3) },
      () => [this.random.pick(STORES), this.random.below(10) / 10] as const,
    )
    await device.crash(async () => {
      for (const [name, share] of cuts) await cutShort(device.core, name, share)
    })
    return cuts.join(' ')
  }

  async hollow(): Promise<string> {
    const data = this.random.pick([{ content: '{}' }, { content: '' }, { content: 'null' }, { content: undefined }])
    this.cloud.control.fault({ path: 'getNoteDetail', data, count: 1 + this.random.below(3) })
    return JSON.stringify(data)
  }

  async rest(): Promise<undefined> {
    await delay(this.random.below(100))
  }

  /**
   * Reads a note and changes it by a route that takes no revision. If a sync is under way meanwhile and pulls this note
   * before it ends, the change may have met texts that the user had not seen; only those are excused.
   */
  private async readThen(
    device: SyncDevice,
    noteId: string,
    change: (text: string) => Promise<unknown>,
  ): Promise<string> {
    const { core } = device
    const [first, isPushing, before] = [core.events.length, this.pushes.size > 0, await device.status()]
    const text = await device.textOf(noteId)
    await change(text)
    const last = core.events.length
    const after = await device.status()
    if (!isPushing && !before.running && !after.running && before.lastSyncStartedAt === after.lastSyncStartedAt)
      return text

    const unseen: string[] = []
    for (const [one, firstId] of this.written)
      if (!text.includes(one) && (await this.idsOf(firstId)).includes(noteId)) unseen.push(one)
    const isPull = ({ event, data }: { event: string; data: unknown }) => {
      const result = data as NoteSyncResult
      return event === 'pull_note_result' && result.noteId === noteId && result.data.startsWith('{"code":0')
    }
    const wasPulled = () => {
      const end = core.events.findIndex(({ event }, place) => place >= last && event === 'sync_done_all')
      // A core that was killed before the end of its run may have pulled without telling.
      return (end < 0 && core !== device.core) || core.events.slice(first, end < 0 ? undefined : end).some(isPull)
    }
    this.races.push({ texts: unseen, wasPulled })
    return text
  }

  /** What each computer calls the note that had this id when it was written. */
  private idsOf(firstId: string): Promise<string[]> {
    return Promise.all(
      this.devices.map(async (device) => (await device.ask('/note/getRealId', { noteId: firstId })).noteId),
    )
  }

  private async someNote(device: SyncDevice) {
    const notes = await device.notes()
    return notes.length ? this.random.pick(notes) : undefined
  }

  private newText(): string {
    return `text-${this.random.below(1_000_000_000)}-`
  }
}

const COPY_MARK = /（.*/
const withoutCopyMark = ({ noteName = '' }: StoredNote): string => noteName.replace(COPY_MARK, '')
