import { pageStorage } from '../../../base/page_storage.ts'
import { currentScrollTop, restoreScrollTop } from './editor_content.ts'

const KEY = 'remember_top'
const KEPT = 10

interface RememberedTop {
  readonly noteId: string
  readonly top: number
}

/** Where the last text notes were scrolled to, oldest first. */
export class NoteScrollMemory {
  rememberTopData: readonly RememberedTop[] = []

  loadData(): void {
    const stored = pageStorage.getJson(KEY)
    this.rememberTopData = Array.isArray(stored) ? (stored as RememberedTop[]) : []
  }

  saveData(): void {
    this.rememberTopData = this.rememberTopData.slice(-KEPT)
    pageStorage.setJson(KEY, this.rememberTopData)
  }

  saveNoteTop(noteId: string): void {
    const top = currentScrollTop()
    if (!noteId || top === (this.topOf(noteId) ?? 0)) return
    const others = this.rememberTopData.filter((one) => one.noteId !== noteId)
    this.rememberTopData = top ? [...others, { noteId, top }] : others
    this.saveData()
  }

  loadNoteTop(noteId: string): void {
    restoreScrollTop(this.topOf(noteId) ?? 0)
  }

  /** A note that got its cloud id is still where it was. */
  rename(oldId: string, noteId: string): void {
    this.rememberTopData = this.rememberTopData.map((one) => (one.noteId === oldId ? { ...one, noteId } : one))
    this.saveData()
  }

  private topOf(noteId: string): number | undefined {
    return this.rememberTopData.find((one) => one.noteId === noteId)?.top
  }
}

export const noteScrollMemory = new NoteScrollMemory()
noteScrollMemory.loadData()
