import { pageStorage } from '../../../base/page_storage.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import type { DesktopTodoEditor } from './desktop_todo_editor.ts'
import { changesOf, type LineChange, inPlaces, lineOf, mergeLines, type TodoLine } from './todo_lines.ts'

const PLACES_KEY = 'desktop_note_places_'

/** Keeps the shown lines and the list in the core in step. */
export class DesktopNote {
  private readonly editor: DesktopTodoEditor
  private readonly dirId: string
  private readonly onRefusal: (reason: string) => void
  /** The lines as the core has them, as far as it has answered. */
  private saved: ReadonlyMap<string, TodoLine> = new Map()
  private running: Promise<boolean> | undefined

  constructor(editor: DesktopTodoEditor, dirId: string, onRefusal: (reason: string) => void) {
    this.editor = editor
    this.dirId = dirId
    this.onRefusal = onRefusal
  }

  /** Shows the list as it is now. What cannot be stored first stays, and the next call tries again. */
  async reload(): Promise<void> {
    await this.save()
    const { code, data } = await coreApi.getThings({ localId: this.dirId })
    // a word that is being composed would break off
    if (code !== 200 || !data || this.editor.isComposing) return
    const stored = inPlaces(data.map(lineOf), this.places)
    // the empty line with which the editor begins
    const shown = this.saved.size || this.editor.isChange ? this.editor.getData() : []
    this.editor.show(mergeLines(shown, this.saved, stored))
    this.saved = new Map(stored.map((line) => [line.id, line]))
    this.keepPlaces()
  }

  /** Answers whether everything is stored. */
  async save(): Promise<boolean> {
    while (this.running) await this.running
    if (!this.editor.isChange || this.editor.isComposing) return !this.editor.isChange
    this.running = this.send().finally(() => (this.running = undefined))
    return this.running
  }

  private async send(): Promise<boolean> {
    this.editor.isChange = false
    const changes = changesOf(this.saved, this.editor.getData())
    const refusals: (string | undefined)[] = []
    // One after the other: other views list to-dos by the time at which they were made.
    for (const change of changes) refusals.push(await this.sendOne(change))
    this.keepPlaces()
    const refusal = refusals.find((reason) => reason)
    if (refusal) {
      this.editor.isChange = true
      this.onRefusal(refusal)
    }
    if (refusals.includes(undefined))
      shell.send('notify_main', { event: 'update_things', data: { localId: this.dirId } })
    return !refusal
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

  private async sendOne({ id, kind, fields, line }: LineChange): Promise<string | undefined> {
    const { code, msg } = await (kind === 'add'
      ? coreApi.addThings({ ...fields, localId: this.dirId })
      : coreApi.updateThings({ ...fields, id }))
    if (code !== 200) return msg || '保存失败'
    const saved = new Map(this.saved)
    if (line) saved.set(id, line)
    else saved.delete(id)
    this.saved = saved
    return undefined
  }
}
