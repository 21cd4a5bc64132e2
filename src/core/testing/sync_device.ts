/** One computer of an account in tests of the sync: a core whose data outlives it, used as its pages would. */
import { existsSync } from 'node:fs'
import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { RunningCloud } from '../../../dev/cloud/cloud.ts'
import type { SyncRequest } from '../../base/core_events.ts'
import { NOTE_TYPE, type NoteType } from '../../base/constants.ts'
import type { CoreRoute, CoreRoutes } from '../../base/core_routes.ts'
import type { NoteFolder } from '../../base/model/folder_model.ts'
import type { MixtureNoteContent } from '../../base/model/mixture_note_model.ts'
import type { MindNoteContent, StoredNote } from '../../base/model/note_model.ts'
import type { SyncStatus } from '../../base/model/sync_status.ts'
import { type CoreProcess, type CoreStart, startCore } from './core_process.ts'
import { TEXT_BLOCK, transcriptOf } from './notebook_notes.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

type Start = (once?: CoreStart) => Promise<CoreProcess>

export class SyncDevice {
  core: CoreProcess
  private readonly start: Start
  private readonly appData: string

  static async open(
    cloud: RunningCloud,
    userId: string,
    folder?: string,
    timeZone?: string,
    more: CoreStart = {},
  ): Promise<SyncDevice> {
    const appData = folder ?? (await mkdtemp(join(tmpdir(), 'sync-device-')))
    const { token, userToken, refreshToken } = cloud.control.logIn({ userId })
    const session = { token, userToken, refreshToken }
    const zone = timeZone ? { env: { TZ: timeZone } } : {}
    const start: Start = (once) => startCore({ userId, cloud: cloud.url, session, appData, ...zone, ...more, ...once })
    return new SyncDevice(start, await start(), appData)
  }

  private constructor(start: Start, core: CoreProcess, appData: string) {
    this.start = start
    this.core = core
    this.appData = appData
  }

  /** Fails for every answer that is no success. */
  async ask<R extends CoreRoute>(route: R, params?: CoreRoutes[R]['params']): Promise<CoreRoutes[R]['data']> {
    const { code, msg, data } = await this.core.call(route, params)
    if (code !== 200) throw new Error(`${route}: ${code} ${msg}`)
    return data as CoreRoutes[R]['data']
  }

  async status(): Promise<SyncStatus> {
    const response = await this.core.requestUnsigned('/sync/status')
    return ((await response.json()) as { data: SyncStatus }).data
  }

  /** One run from its start to its end. */
  async sync(request: Partial<SyncRequest> = {}): Promise<SyncStatus> {
    while ((await this.status()).running) await delay(10)
    const { lastSyncStartedAt } = await this.status()
    this.core.send('sync_all', { event: 'notes', source: 'manual', ...request })
    for (;;) {
      const status = await this.status()
      if (!status.running && status.lastSyncStartedAt > lastSyncStartedAt) return status
      await delay(10)
    }
  }

  /** The power fails, and the program starts again. */
  async crash(whileDown?: () => Promise<unknown>, start?: CoreStart): Promise<void> {
    await this.core.stop()
    await whileDown?.()
    this.core = await this.start(start)
  }

  async close(): Promise<void> {
    await this.core.stop()
    await removeFolder(this.appData)
  }

  /** Every note that the user can find, the recycle bin included. */
  async notes(): Promise<StoredNote[]> {
    return [...(await this.ask('/list/list')), ...(await this.ask('/recycle/listInRecycle'))]
  }

  folders(): Promise<NoteFolder[]> {
    return this.ask('/dir/listAll')
  }

  /** Of a note with files the one that `writeIn` writes; empty when it cannot be had now. */
  async textOf(noteId: string): Promise<string> {
    const { note, prop } = await this.ask('/note/getDetail', { noteId })
    const type = prop?.type as NoteType | undefined
    if (!prop || !type || type === NOTE_TYPE.RICH) return typeof note?.html === 'string' ? note.html : ''
    const text = await this.fileOf(prop.noteId, type, nameOfText(type, note?.content))
    if (text && type === NOTE_TYPE.MIND) return (JSON.parse(text) as { data: { text: string } }).data.text
    if (text && type === NOTE_TYPE.RECORD)
      return (JSON.parse(text) as { content: string }[]).map(({ content }) => content).join('')
    return text
  }

  /** As the editor of this kind of note does. With the `revision` that it has read, the core refuses what is too late. */
  async writeIn(type: string | undefined, noteId: string, text: string, revision?: string): Promise<void> {
    const read = { noteId, ...(revision === undefined ? {} : { revision }) }
    if (type === NOTE_TYPE.MIND)
      await this.ask('/note/saveMindNote', { ...read, mindData: JSON.stringify({ data: { text }, children: [] }) })
    else if (type === NOTE_TYPE.MIXTURE)
      await this.ask('/note/saveRichMixtureNote', { ...read, index: 0, content: text })
    else if (type === NOTE_TYPE.COMPLEX)
      await this.ask('/note/saveComplexNoteText', { ...read, filename: 'text.txt', html: text, blockId: TEXT_BLOCK })
    else if (type === NOTE_TYPE.RECORD)
      await this.ask('/note/saveRecordNote', { ...read, content: transcriptOf(text), summary: text })
    else await this.ask('/note/saveRichNote', { ...read, html: text, contentText: text.replace(/<[^>]*>/g, '') })
  }

  write(noteId: string, html: string): Promise<void> {
    return this.writeIn(NOTE_TYPE.RICH, noteId, html)
  }

  async deleteForGood(noteId: string): Promise<void> {
    await this.core.call('/recycle/recycleNote', { noteId })
    await this.ask('/recycle/removeNote', { noteId })
  }

  /** A mind map with this text in its middle. */
  writeMap(noteId: string, text: string): Promise<void> {
    return this.writeIn(NOTE_TYPE.MIND, noteId, text)
  }

  async createMap(text: string, noteName: string, dir: { dirId?: string; dirName?: string } = {}): Promise<string> {
    const { noteId } = await this.ask('/note/createMindNote', { noteName, ...dir })
    await this.writeMap(noteId, text)
    return noteId
  }

  async createPages(text: string, noteName: string, dir: { dirId?: string; dirName?: string } = {}): Promise<string> {
    return (await this.ask('/note/createMixtureNote', { noteName, contentText: text, ...dir })).noteId
  }

  async drawPage(noteId: string): Promise<void> {
    const filePath = join(this.core.folders.cacheRoot, 'page.png')
    await writeFile(filePath, 'drawn')
    await this.ask('/note/saveCaptureMixtureNote', { noteId, index: 0, filePath })
  }

  private async fileOf(noteId: string, noteType: string, name = ''): Promise<string> {
    const path = join(this.core.folders.data, noteId, 'res', name)
    if (name && !existsSync(path)) await this.ask('/sync/downloadNoteAttachments', { noteId, noteType })
    return name && existsSync(path) ? readFile(path, 'utf8') : ''
  }

  async create(html: string, noteName: string, dir: { dirId?: string; dirName?: string } = {}): Promise<string> {
    return (await this.ask('/note/createNote', { html, contentText: html, noteName, ...dir })).noteId
  }
}

function nameOfText(type: NoteType, content: unknown): string | undefined {
  if (type === NOTE_TYPE.MIND) return (content as MindNoteContent | undefined)?.src['mind_map.json']
  if (type === NOTE_TYPE.MIXTURE) return (content as MixtureNoteContent | undefined)?.pages[0]?.src?.['page.bin']
  if (type === NOTE_TYPE.RECORD) return (content as RecordContent | undefined)?.text.onlineTransferTextPath
  return (content as ComplexContent | undefined)?.pages[0]?.blocks[0]?.src['transfer.txt']
}

interface RecordContent {
  readonly text: { readonly onlineTransferTextPath?: string }
}

interface ComplexContent {
  readonly pages: readonly { readonly blocks: readonly { readonly src: Readonly<Record<string, string>> }[] }[]
}
