import { type NoteFolder, folderId } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { decodeName } from '../../../base/note_name.ts'
import {
  OPEN_MODEL_NOTE_ROUTES,
  type OpenModelHealth,
  type OpenModelNoteContent,
  type OpenModelNoteItem,
  type OpenModelNoteTimeRange,
} from '../../../base/open_model_routes.ts'
import { DirService } from '../../domains/note/service/dir_service.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { findNoteByAnyId } from '../../domains/note/sync/cloud_note_id.ts'
import { SYNC_CAPABILITY, capabilitiesOf, featureHealth } from '../health.ts'
import { CLI_NOTE_OUT_OF_RANGE_QUERY_MESSAGE, createOpenModelNoteCliAccessContext } from './access.ts'
import { ROOT_FOLDER_ID, ROOT_FOLDER_NAME, aliasesOf, collectChildFolderIds } from './folder_tree.ts'
import { OpenModelNoteContentHelper } from './helpers/content_helper.ts'
import { isReadableKind } from '../../domains/note/text/note_text.ts'
import { OpenModelNoteSearchHelper, matchesKeyword } from './helpers/search_helper.ts'
import { isLiveNote, mergeOpenModelNoteItems, toFolderItem, toNoteItem } from './items.ts'
import { isCreatedInTimeRange, isOpenModelNoteOutOfCliRange, toTime } from './range.ts'
import { OpenModelNoteIndexRuntime } from './search/runtime.ts'

const MAX_FOUND_ITEMS = 50

const OPEN_MODEL_NOTE_CAPABILITY_DETAILS = [SYNC_CAPABILITY, ...capabilitiesOf(OPEN_MODEL_NOTE_ROUTES)]

/** Lists, finds and reads notes for outside tools and the assistant. Failures are thrown with a text for the caller. */
export class OpenModelNoteService {
  private static instance?: OpenModelNoteService

  static getInstance(): OpenModelNoteService {
    return (this.instance ??= new OpenModelNoteService())
  }

  private readonly notes: NoteListService
  private readonly dirs: DirService
  private readonly index: OpenModelNoteIndexRuntime

  constructor(
    notes = NoteListService.getInstance(),
    dirs = DirService.getInstance(),
    index = OpenModelNoteIndexRuntime.getInstance(),
  ) {
    this.notes = notes
    this.dirs = dirs
    this.index = index
  }

  getHealth(): OpenModelHealth {
    return featureHealth('note', OPEN_MODEL_NOTE_CAPABILITY_DETAILS)
  }

  /** Folders, then notes. Without a parent: all of them; the root lists its notes only. */
  getList(
    parentId = '',
    options: OpenModelNoteTimeRange & { readonly recursive?: boolean | undefined } = {},
  ): OpenModelNoteItem[] {
    const context = createOpenModelNoteCliAccessContext()
    const { folders, notes } = this.contentsOf(parentId.trim(), options.recursive === true)
    return [
      ...folders.filter((folder) => isCreatedInTimeRange(folder, options)).map(toFolderItem),
      ...notes.filter((note) => isCreatedInTimeRange(note, options)).map((note) => toNoteItem(note, context)),
    ]
  }

  /** The notes created last; with keywords, separated by commas, those that hold one of them. */
  async getFileList(keywords = '', range: OpenModelNoteTimeRange = {}): Promise<OpenModelNoteItem[]> {
    const context = createOpenModelNoteCliAccessContext()
    const words = keywords.split(',').flatMap((word) => word.trim().toLocaleLowerCase() || [])
    const hits = words.length ? await this.index.search(words.join(' '), range, context) : []
    const matchers = words.map((word) => matchesKeyword(word, context))
    const candidates = this.liveNotes((note) => !words.length || matchers.some((matches) => matches(note)))
      .filter((note) => isCreatedInTimeRange(note, range))
      .toSorted((a, b) => toTime(b.createTime) - toTime(a.createTime))
      .slice(0, MAX_FOUND_ITEMS)
      .map((note) => toNoteItem(note, context))
    return mergeOpenModelNoteItems(hits, candidates).slice(0, MAX_FOUND_ITEMS)
  }

  /** The hits of the index, best first, then the folders and notes that only their name or summary finds. */
  async search(keyword: string, range: OpenModelNoteTimeRange = {}): Promise<OpenModelNoteItem[]> {
    if (!keyword.trim()) return []
    const context = createOpenModelNoteCliAccessContext()
    const hits = await this.index.search(keyword.trim(), range, context)
    const stored = { folders: this.dirs.listAll(), findLiveNotes: this.liveNotes.bind(this) }
    const named = OpenModelNoteSearchHelper.searchByName(stored, keyword, range, context)
    return mergeOpenModelNoteItems(hits, named).slice(0, MAX_FOUND_ITEMS)
  }

  async getFileContent(id: string): Promise<OpenModelNoteContent> {
    const note = await this.getExistingNote(id)
    if (!isOpenModelNoteOutOfCliRange(note.createTime, createOpenModelNoteCliAccessContext()))
      return this.getFileContentUnchecked(note)
    return {
      ...withText(note, CLI_NOTE_OUT_OF_RANGE_QUERY_MESSAGE),
      isEncrypted: note.isEncrypt === 1,
      isOutOfRange: true,
      accessStatus: 'out-of-range',
      accessMessage: CLI_NOTE_OUT_OF_RANGE_QUERY_MESSAGE,
    }
  }

  /** For the program's own readers, which the command line's range of days does not bind. */
  async getFileContentForInternalConsumer(id: string): Promise<OpenModelNoteContent> {
    return this.getFileContentUnchecked(await this.getExistingNote(id))
  }

  /** Accepts the note's former local id too. */
  async getExistingNote(id: string): Promise<StoredNote> {
    const note = await findNoteByAnyId(id)
    if (!note || !isLiveNote(note)) throw new Error('文件不存在')
    return note
  }

  private async getFileContentUnchecked(note: StoredNote): Promise<OpenModelNoteContent> {
    if (!isReadableKind(note.type)) throw new Error('暂不支持该笔记类型')
    if (note.isEncrypt === 1) return { ...withText(note, '该笔记已加密，无法读取内容'), isEncrypted: true }
    return {
      ...(await OpenModelNoteContentHelper.getFileContent(note)),
      parentId: note.dir || ROOT_FOLDER_ID,
      createTime: toTime(note.createTime),
      updateTime: toTime(note.updateTime),
    }
  }

  private contentsOf(parentId: string, isRecursive: boolean): { folders: NoteFolder[]; notes: StoredNote[] } {
    const folders = this.dirs.getDirList(true).filter((folder) => folderId(folder) !== ROOT_FOLDER_ID)
    const notes = this.liveNotes()
    if (!parentId) return { folders, notes }
    if (parentId === ROOT_FOLDER_ID) return { folders: [], notes: notes.filter(isDefaultFolderNote) }
    const ids = isRecursive ? collectChildFolderIds(folders, parentId).lookupIds : aliasesOf(folders, parentId)
    const filed = Map.groupBy(notes, (note) => note.dir)
    const parents = new Set(ids)
    return {
      folders: folders.filter((folder) => parents.has(folder.pid)),
      notes: ids.flatMap((id) => filed.get(id)?.toSorted((a, b) => toTime(a.createTime) - toTime(b.createTime)) ?? []),
    }
  }

  /** The one changed last comes first. Each id once: a list that another program wrote may hold one twice. */
  private liveNotes(isWanted: (note: StoredNote) => boolean = () => true): StoredNote[] {
    const seen = new Set<string>()
    return this.notes
      .getMatchingList((note) => isLiveNote(note) && isWanted(note))
      .filter((note) => !seen.has(note.noteId) && seen.add(note.noteId))
  }
}

function withText({ noteId, noteName, type = '' }: StoredNote, content: string): OpenModelNoteContent {
  return { id: noteId, name: decodeName(noteName), type, content }
}

function isDefaultFolderNote({ dir, dirName }: StoredNote): boolean {
  return !dir || dir === ROOT_FOLDER_ID || dirName?.trim() === ROOT_FOLDER_NAME
}
