import { randomUUID } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { Constants, NOTE_TYPE } from '../../../../base/constants.ts'
import { type ByNoteType, ofNoteType } from '../../../../base/note_types.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import { type NimbleItem, mergeMixtureNimblesIntoContent, nimbleIdentity } from '../../../../base/model/nimble_model.ts'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import {
  type FileContent,
  type StagedFile,
  findStagedFile,
  readWholeFile,
  removeLeftover,
  stageWholeFile,
  textBlocks,
  writeFirstFile,
  writeWholeFile,
} from '../../../../base/node/whole_file.ts'
import { bareName } from '../../../../base/outside_names.ts'
import { decryptText, encryptPieces } from '../../../../base/node/aes_codec.ts'
import { jsonParts } from '../../../../base/node/json_parts.ts'
import { BaseDao } from '../../../platform/dao/base_dao.ts'
import { makeFolderBelow, makeNewFolder } from '../../../platform/dao/data_folder.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { noteFolder, noteFolderToWrite } from '../shared/note_paths.ts'
import { outsideNoteQueue } from '../shared/note_queue.ts'
import { withoutWrittenOn, withWrittenOn } from '../shared/written_on.ts'
import { NimbleDao } from './nimble_dao.ts'
import { LastLongNote } from './last_long_note.ts'
import { parseNoteJson } from './note_json.ts'

export const NOTE_JSON_NOT_FOUND = 'note_json_not_found'

declare module '../../../../base/event/app_event.ts' {
  interface AppEvents {
    [NOTE_JSON_NOT_FOUND]: [noteId: string]
  }
}

/** The content is there and cannot be understood; a file that cannot be read fails otherwise. */
export class DamagedNote extends Error {}

/** What is stored of a note's content, by kind. */
const CONTENT_FIELDS: ByNoteType<readonly (keyof NoteJson)[]> = {
  [NOTE_TYPE.RICH]: ['type', 'contentText', 'html', 'attachments', 'noteVersion', 'pages', 'extContent'],
  [NOTE_TYPE.COMPLEX]: ['type', 'content', 'html', 'extContent'],
  [NOTE_TYPE.RECORD]: ['type', 'content', 'html', 'extContent'],
  [NOTE_TYPE.MIXTURE]: ['type', 'content', 'extContent'],
  [NOTE_TYPE.MIND]: ['type', 'content', 'extContent'],
}

/** Stored with every kind, and never uploaded. */
const LOCAL_FIELDS = ['unsentEdit', 'sentWords', 'revision', 'recordCopy'] as const

/** Files that only this computer has; the cloud must not look for them. */
const LOCAL_ONLY_NAMES = /(?:local_|convertText_?)\d{13}\.json/g
const IMAGE_DATA_URL = /^data:image\/[^;,]*;base64,/

/**
 * What lies in a note's own folder: its encrypted content and its resource files. Ids are taken as they come; services
 * map them first. An id that is no valid folder name finds no note.
 */
export class NoteDao extends BaseDao {
  private static instance?: NoteDao

  static getInstance(): NoteDao {
    return (this.instance ??= new NoteDao())
  }

  private readonly lastLong = new LastLongNote()

  /** Null when the note has no content; a missing or damaged file can also be reported, for the list to let go of the note. */
  async getNoteJson(noteId: string, reportMissing = true): Promise<NoteJson | null> {
    const folder = noteFolder(this.basePath, noteId)
    if (!folder) return null
    const path = join(folder, Constants.NOTE_JSON_FILENAME)
    return this.lastLong.read(path, () => this.readNoteJson(noteId, path, reportMissing))
  }

  /** The same for who can go on without it: null also when it is damaged, and nobody is told. */
  getReadableNoteJson(noteId: string): Promise<NoteJson | null> {
    return this.getNoteJson(noteId, false).catch(() => null)
  }

  private async readNoteJson(noteId: string, path: string, reportMissing: boolean): Promise<NoteJson | null> {
    const bytes = await readWholeFile(path)
    if (!bytes) {
      if (reportMissing) outsideNoteQueue(() => appEvent.emit(NOTE_JSON_NOT_FOUND, noteId))
      return null
    }
    try {
      return parseNoteJson(await decryptText(bytes))
    } catch (cause) {
      if (reportMissing) outsideNoteQueue(() => appEvent.emit(NOTE_JSON_NOT_FOUND, noteId))
      throw new DamagedNote(`笔记内容已损坏 ${noteId}`, { cause })
    }
  }

  /** False for content of an unknown kind, which is not stored; a failed write fails. */
  async saveNoteJson(noteId: string, note: NoteJson): Promise<boolean> {
    const content = storedContent(note)
    if (content) await this.write(noteId, Constants.NOTE_JSON_FILENAME, content)
    return !!content
  }

  /** Puts the content on disk beside the present one, for a change that the list has to know of first. */
  async stageNoteJson(noteId: string, note: NoteJson): Promise<StagedFile> {
    const content = storedContent(note)
    if (!content) throw new Error(`笔记内容不存在 ${noteId}`)
    const folder = noteFolderToWrite(this.basePath, noteId)
    await makeFolderBelow(this.basePath, folder)
    return stageWholeFile(join(folder, Constants.NOTE_JSON_FILENAME), content)
  }

  /** After a crash between the two: the list knows of a staged content already, so that takes its place. */
  async commitStagedNoteJson(noteId: string): Promise<void> {
    const folder = noteFolder(this.basePath, noteId)
    const staged = folder && (await findStagedFile(join(folder, Constants.NOTE_JSON_FILENAME)))
    if (!staged) return
    const bytes = await readFile(staged.beside)
    try {
      parseNoteJson(await decryptText(bytes))
    } catch {
      return staged.discard() // it was still being written, and the list knows nothing of it
    }
    await staged.commit()
  }

  async getNoteQuickLook(noteId: string): Promise<unknown> {
    const folder = noteFolder(this.basePath, noteId)
    const bytes = folder && (await readWholeFile(join(folder, Constants.NOTE_JSON_QUICKLOOK)))
    return bytes ? (JSON.parse(await decryptText(bytes)) as unknown) : null
  }

  async saveNoteQuickLook(noteId: string, quickLook: unknown): Promise<true> {
    await this.write(noteId, Constants.NOTE_JSON_QUICKLOOK, this.encode(JSON.stringify(quickLook)))
    return true
  }

  /** The notes that have a content on this computer, listed or not. */
  async getStoredNoteIds(): Promise<string[]> {
    return (await readdir(this.basePath)).filter((name) => {
      const folder = !name.includes('.damaged-') && noteFolder(this.basePath, name)
      return folder && existsSync(join(folder, Constants.NOTE_JSON_FILENAME))
    })
  }

  async removeNoteDir(noteId: string): Promise<boolean> {
    const folder = noteFolder(this.basePath, noteId)
    return !!folder && removeLeftover(folder)
  }

  /** Writes the upload file of every kind but rich notes, with the stars as the user last set them. */
  genContentJson(record: StoredNote): Promise<string> {
    return this.writeUpload(record.noteId, (note) => {
      const content = withoutWrittenOn(note.content as object)
      this.putNimblesBack(content, record)
      const { syntime = 0, pulledSyntime = syntime } = record
      return withWrittenOn(JSON.stringify({ ...content, syntime }).replace(LOCAL_ONLY_NAMES, ''), pulledSyntime)
    })
  }

  genRichContentJson(record: StoredNote): Promise<string> {
    return this.writeUpload(record.noteId, (note) => jsonParts(withoutLocalFields(note)))
  }

  async removeContentJson(noteId: string): Promise<boolean> {
    const folder = noteFolder(this.basePath, noteId)
    return !!folder && removeLeftover(join(folder, UPLOAD_FILE))
  }

  /** Stores a resource under a new name and returns it; the version named `name` stays until nobody needs it. */
  renameAttach(noteId: string, name: string, data: FileContent, prefix?: string | number): Promise<string> {
    return this.storeResource(noteId, name, prefix, data)
  }

  copyAttach(noteId: string, name: string, sourcePath: string, prefix?: string | number): Promise<string> {
    return this.storeResource(noteId, name, prefix, () => createReadStream(sourcePath))
  }

  async renameImgAttach(noteId: string, name: string, base64: string, prefix?: string | number): Promise<string> {
    const image = Buffer.from(base64.replace(IMAGE_DATA_URL, ''), 'base64')
    if (!image.length) throw new Error('the picture is empty')
    return this.storeResource(noteId, name, prefix, image)
  }

  /** The path of a resource file. Fails for names that would leave the note's folder. */
  resourcePath(noteId: string, name: string): string {
    return join(noteFolderToWrite(this.basePath, noteId), 'res', bareName(name))
  }

  private async storeResource(
    noteId: string,
    name: string,
    prefix = '' as string | number,
    data: FileContent | (() => FileContent),
  ) {
    // Two computers may write on the same file at once, and each has to leave the other's alone in the cloud.
    const stored = `${prefix ? `${prefix}_` : ''}${randomUUID().replaceAll('-', '')}${extname(bareName(name))}`
    const path = this.resourcePath(noteId, stored)
    await makeFolderBelow(this.basePath, dirname(path))
    await writeWholeFile(path, data)
    return stored
  }

  private async write(noteId: string, name: string, data: FileContent): Promise<void> {
    const folder = noteFolderToWrite(this.basePath, noteId)
    const write = (await makeNewFolder(this.basePath, folder)) ? writeFirstFile : writeWholeFile
    await write(join(folder, name), data)
  }

  private async writeUpload(noteId: string, text: (note: NoteJson) => string | Iterable<string>): Promise<string> {
    try {
      await this.removeContentJson(noteId)
      const note = await this.getNoteJson(noteId)
      if (!note) throw new Error('the note has no content')
      const path = join(noteFolderToWrite(this.basePath, noteId), UPLOAD_FILE)
      await writeFile(path, text(note)) // made anew for each upload, so no crash can spoil it
      return path
    } catch (error) {
      LOG_ERR(`[note] no upload file noteId=${noteId}`, error)
      return ''
    }
  }

  private putNimblesBack(content: Record<string, unknown>, { noteId, type }: StoredNote): void {
    const dao = NimbleDao.getInstance()
    const records = dao.getAllInNote(noteId)
    if (!records.length) return
    // Marks without a record, such as one that the notebook has not read yet, stay as they are.
    const ofPage = (pageId: unknown, stored: readonly NimbleItem[] | null | undefined): NimbleItem[] => {
      const own = records.filter((one) => String(one.pageId) === String(pageId))
      const known = new Set(own.map((one) => nimbleIdentity(one.src)))
      return [
        ...own.map((one) => dao.genNoteNimble(one)).filter((item) => item !== undefined),
        ...(stored ?? []).filter((item) => !known.has(nimbleIdentity(item))),
      ]
    }
    if (type === NOTE_TYPE.MIXTURE) mergeMixtureNimblesIntoContent(content, records)
    if (type === NOTE_TYPE.COMPLEX)
      for (const page of (content['pages'] ?? []) as ContentPage[])
        page.nimbleStarInfoList = ofPage(page.id, page.nimbleStarInfoList)
    if (type !== NOTE_TYPE.RECORD) return
    for (const page of (content['record'] as { pageList?: ContentPage[] } | undefined)?.pageList ?? [])
      if (page.nimbleItems?.length) page.nimbleItems = ofPage(page.nimbleItems[0]?.['pageId'], page.nimbleItems)
  }
}

export function withoutLocalFields(note: NoteJson): NoteJson {
  const { unsentEdit: _edit, sentWords: _words, revision: _revision, recordCopy: _record, ...rest } = note
  return rest
}

/** What is stored of a content, encrypted: the fields of its kind. Nothing for an unknown kind. */
function storedContent(note: NoteJson): Iterable<Buffer> | undefined {
  const fields = ofNoteType(CONTENT_FIELDS, note.type)
  if (!fields) return undefined
  const stored = Object.fromEntries([...fields, ...LOCAL_FIELDS].map((field) => [field, note[field]]))
  if (fields.includes('html') && note.type !== NOTE_TYPE.RICH) stored['html'] = note.html || {}
  return encryptPieces(bytesOf(jsonParts(stored)))
}

function* bytesOf(parts: Iterable<string>): Generator<Buffer> {
  for (const part of parts) yield* textBlocks(part)
}

const UPLOAD_FILE = 'content.json'

interface ContentPage {
  id?: unknown
  nimbleStarInfoList?: NimbleItem[]
  nimbleItems?: NimbleItem[]
}
