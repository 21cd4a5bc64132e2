/*
 * Finds notes in two passes over one list, or a single note by its link. The first pass compares
 * names and summaries and collects the ids it finds; the second reads the contents of the unlocked
 * notes that are left. Both passes share `searchIndex` and `noteList`, so these change together
 * when the passes do. Callers keep asking for pages until one says it is the end, as a page may be
 * empty before that.
 */
import type { StoredNote } from '../../../base/model/note_model.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { type KindPage, type SearchHit, SearchHelper, type SearchRequest } from '../search_helper.ts'
import { NoteContents } from './note_contents.ts'

/**
 * The whole keyword has to be the link; with other text before it, it is searched as ordinary
 * words.
 */
const LINK = /^strivo:\/\/note\/(.+)$/i

/** Searches the notes: first all titles and summaries, then the contents of the others. */
export class NoteSearchHelper extends SearchHelper {
  private static instance?: NoteSearchHelper

  static getInstance(): NoteSearchHelper {
    return (this.instance ??= new NoteSearchHelper())
  }

  noteList: readonly StoredNote[] = []
  searchTitleFlag = true
  directNoteIdSearch = false
  /** Found by title; their contents are not searched again. */
  resultList = new Set<string>()
  private contents = new NoteContents([], this.keywordsReg)
  private readonly notes = NoteListService.getInstance()

  next = (): Promise<KindPage> => this.search()

  search(): Promise<KindPage> {
    // A link was answered in full by the first page, so any further page is empty and the last.
    if (this.directNoteIdSearch) return Promise.resolve(this.page([], true))
    return this.searchTitleFlag ? this.searchTitles() : this.searchContents()
  }

  protected doStart({ keyword, orderType = 1, ascType = 1 }: SearchRequest): Promise<KindPage> {
    this.searchTitleFlag = true
    this.resultList = new Set()
    // Empty for an ordinary keyword, which then goes on to the list below.
    const linkedId = noteIdOfLink(keyword)
    this.directNoteIdSearch = !!linkedId
    if (linkedId) {
      this.noteList = []
      const note = this.notes.getNoteByNoteId(linkedId)
      return Promise.resolve(this.page(note && !note.isDel && !note.appDel ? [hitOf(note, note.summary)] : [], true))
    }
    this.noteList = this.notes.getRecentList(Number(orderType), Number(ascType))
    return this.search()
  }

  private async searchTitles(): Promise<KindPage> {
    // The titles are done. This call only prepares the second pass and gives an empty page that is
    // not the end, even when no note is left to read.
    if (this.searchIndex >= this.noteList.length) {
      this.searchTitleFlag = false
      this.searchIndex = 0
      // hits would give the text of a locked note away letter by letter
      this.noteList = this.noteList.filter(({ noteId, isEncrypt }) => !isEncrypt && !this.resultList.has(noteId))
      // Made from the filtered list, because `find` is asked by the place of a note in it.
      this.contents = new NoteContents(this.noteList, this.keywordsReg)
      return this.page([], false)
    }
    const { resultList } = this
    const data = await this.findHits(this.noteList, (note) => {
      // Of a locked note only the name is compared, so its summary cannot be probed.
      if (!this.keywordsReg.matches((note.noteName ?? '') + (note.isEncrypt ? '' : (note.summary ?? ''))))
        return undefined
      resultList.add(note.noteId)
      return hitOf(note, note.summary)
    })
    return this.page(data, false)
  }

  private async searchContents(): Promise<KindPage> {
    const { noteList, contents } = this
    const data = await this.findHits(noteList, async (note, place) => {
      const summary = await contents.find(place)
      return summary === undefined ? undefined : hitOf(note, summary)
    })
    return this.page(data, this.searchIndex >= this.noteList.length)
  }
}

/** A locked note shows that it was found, and nothing of its text. */
function hitOf(note: StoredNote, searchSummary = ''): SearchHit {
  if (!note.isEncrypt) return { item: note, code: true, searchSummary, type: 0 }
  // A copy is emptied, so the note in the list keeps its summary and picture.
  return { item: { ...note, summary: '', thumbInfo: {} }, code: true, searchSummary: '', type: 0 }
}

function noteIdOfLink(keyword: string): string {
  const rest = LINK.exec(keyword.trim())?.[1]?.trim() ?? ''
  try {
    return decodeURIComponent(rest).trim()
  } catch {
    return rest
  }
}
