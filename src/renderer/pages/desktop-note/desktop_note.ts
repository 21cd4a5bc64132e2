import { pageStorage } from '../../../base/page_storage.ts'
import { lineDrafts, type StoredLines } from '../../schedule/things/todo_line_drafts.ts'
import { byId, inPlaces, lineOf, MAX_TITLE, mergeLines, type TodoLine } from '../../schedule/things/todo_lines.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import type { DesktopTodoEditor } from './desktop_todo_editor.ts'

const PLACES_KEY = 'desktop_note_places_'

/** Keeps the shown lines and the list in the core in step. */
export class DesktopNote {
  private readonly editor: DesktopTodoEditor
  private readonly dirId: string
  private readonly onRefusal: (reason: string) => void
  private stored: StoredLines = { lines: [] }

  constructor(editor: DesktopTodoEditor, dirId: string, onRefusal: (reason: string) => void) {
    this.editor = editor
    this.dirId = dirId
    this.onRefusal = onRefusal
  }

  /** Whether a title was written here that will be cut. */
  get hasLongTitle(): boolean {
    const { editor, stored } = this
    const isStored = (content: string) => stored.lines.some((line) => line.content === content)
    return editor.isChange && editor.getData().some(({ content }) => content.length > MAX_TITLE && !isStored(content))
  }

  /** Shows the list as it is now. What cannot be stored first stays, and is tried again. */
  async reload(): Promise<void> {
    await this.save()
    const { code, data } = await coreApi.getThings({ localId: this.dirId })
    // a word that is being composed would break off
    if (code !== 200 || !data || this.editor.isComposing) return
    const current = inPlaces(data.map(lineOf), this.places)
    // deleted elsewhere, a line stays until its writer has left it, and comes back with his next words
    const isGone = ({ id }: TodoLine) => id === this.editor.writtenId && current.every((line) => line.id !== id)
    const stored = [...current, ...this.stored.lines.filter(isGone)]
    // the empty line with which the editor begins
    const shown = this.stored.lines.length || this.editor.isChange ? this.editor.getData() : []
    this.editor.show(mergeLines(shown, byId(this.stored.lines), stored))
    this.stored = { lines: stored }
    this.keepPlaces()
  }

  /** Queues what has changed at once. Fulfilled when it is stored, or was refused once. */
  async save(): Promise<void> {
    const { editor, dirId, stored } = this
    if (!editor.isChange) return lineDrafts.settled(dirId)
    editor.isChange = false
    const { code, msg } = await lineDrafts.save(dirId, { dirId, lines: editor.finishedLines(), stored })
    this.keepPlaces()
    if (code !== 200) this.onRefusal(msg)
  }

  /** The core knows no places, and the note shows its lines where they were written when it is opened again. */
  private keepPlaces(): void {
    pageStorage.setJson(
      PLACES_KEY + this.dirId,
      this.editor.getData().map(({ id }) => id),
    )
  }

  private get places(): readonly unknown[] {
    const ids = pageStorage.getJson(PLACES_KEY + this.dirId)
    return Array.isArray(ids) ? ids : []
  }
}
