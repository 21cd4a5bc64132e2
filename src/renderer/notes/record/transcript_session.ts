import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { summaryOf } from '../../../base/transcript_summary.ts'
import { decodeName } from '../../../base/note_name.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { type TranscriptEditor, translationModesOf } from '../../transcript/transcript_editor.ts'
import { parseTranscript, type TranscriptItem } from '../../transcript/transcript_item.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { recordDrafts } from './record_drafts.ts'

/** From an edit to its save, whether or not typing goes on. It reads the whole transcript, which is felt in a long one. */
const SAVE_MS = 2000

let sessions = 0
/** The view that the user chose stays when the same recording is read anew. */
let chosen = { noteId: '', mode: 'all_content' }

/** One opening of one recording's transcript. Its words can only ever be saved into that note. */
export class TranscriptSession {
  readonly key = (sessions += 1)
  noteId: string
  /** Of the content that is shown. */
  revision: string
  private readonly note: StoredNote
  /** The items as they were read or last saved, as JSON. */
  private text: string
  private editor: TranscriptEditor | undefined
  /** The editor's revision and read-back at that time. Loading alone changes how the items read back. */
  private saved = { revision: 0, readBack: (): unknown => [] }
  private savesInFlight = 0
  private timer: number | undefined
  private readLoaded: (() => readonly TranscriptItem[]) | undefined

  constructor(note: StoredNote, revision: string, text: string) {
    this.note = note
    this.noteId = note.noteId
    this.revision = revision
    this.text = text
  }

  get isSaving(): boolean {
    return this.savesInFlight > 0
  }

  /** With every edit, saved or not. */
  items(): readonly TranscriptItem[] {
    return this.editor?.getTransData() ?? parseTranscript(this.text)
  }

  /** Before the first edit. */
  loadedItems(): readonly TranscriptItem[] {
    return this.readLoaded?.() ?? parseTranscript(this.text)
  }

  /** Shows the transcript in this editor, at first in the bilingual view if it has translations. */
  attach(editor: TranscriptEditor): void {
    const pairs = translationModesOf(parseTranscript(this.text)).map(({ key }) => key)
    if (!isSameNoteIdentity(chosen.noteId, this.noteId)) chosen = { noteId: this.noteId, mode: 'all_content' }
    const mode = ['all_original', ...pairs].includes(chosen.mode) ? chosen.mode : 'all_content'
    editor.setDisplayMode(pairs.length > 0 ? mode : 'all_original')
    editor.setTransData(this.text)
    this.editor = editor
    this.readLoaded ??= editor.snapshotTransData()
    this.markUnchanged(editor)
  }

  /** Another device has changed the transcript, and all that was written here is stored. */
  update(revision: string, text: string): void {
    this.revision = revision
    this.text = text
    if (!this.editor) return
    this.editor.update(text)
    this.readLoaded = this.editor.snapshotTransData()
    this.markUnchanged(this.editor)
  }

  /** Queues what is unsaved and locks the editor. */
  detach(): void {
    void this.save()
    this.editor?.setEditable(false)
    this.editor = undefined
  }

  setDisplayMode(mode: string): void {
    if (!this.editor) return
    void this.save()
    chosen = { noteId: this.noteId, mode }
    this.editor.setDisplayMode(mode)
    this.markUnchanged(this.editor)
  }

  saveSoon(): void {
    this.timer ??= window.setTimeout(() => void this.save({ isSilent: true }), SAVE_MS)
  }

  /**
   * Takes the edits before it first waits. A refused draft stays queued and is retried. A silent save shows no notice
   * and is not in the way of Ctrl+S. With `asFile` it stores the transcript even if nothing was edited.
   */
  async save({ isSilent = false, asFile = false } = {}): Promise<void> {
    const { editor } = this
    // reading the revision reports a last edit, which starts the timer
    const isEdited = editor !== undefined && editor.revision !== this.saved.revision
    window.clearTimeout(this.timer)
    this.timer = undefined
    if (!isEdited && !asFile) return
    const items = this.items()
    if (items.length === 0) return shell.logger.info('[record_note] an empty transcript is not saved', this.noteId)
    if (isEdited) {
      const edited = JSON.stringify(items)
      const isChanged = edited !== JSON.stringify(this.saved.readBack())
      this.saved = { revision: editor.revision, readBack: () => items }
      if (isChanged) this.text = edited
      else if (!asFile) return
    }
    const transcript = this.text

    const { activeNoteItem, currentNoteDetail } = noteListState
    const isOpen = isSameNoteIdentity(activeNoteItem?.noteId, this.noteId)
    const note = (isOpen && activeNoteItem) || this.note
    const content = isOpen ? currentNoteDetail?.content : undefined
    const forCopy = { noteName: decodeName(note.noteName), isEncrypt: note.isEncrypt === 1, content }
    const draft = { transcript, summary: summaryOf(items), revision: this.revision, ...forCopy }
    if (!isSilent) this.savesInFlight += 1
    const { code, msg } = await recordDrafts.save(resolveNoteIdAlias(this.noteId), draft)
    if (!isSilent) this.savesInFlight -= 1
    if (isSilent) return
    if (code === 200) reportNoteEvent('note_edit', { note_type: 'record_note' }, 'note_detail')
    else if (code === 500) DoneMessage.error(msg)
  }

  /** Saves, waits for every save, and tries a refused one again. Code 200 when all words are stored. */
  async flush({ asFile = false } = {}): Promise<CoreAnswer<unknown>> {
    await this.save({ asFile })
    return recordDrafts.settle(this.noteId)
  }

  private markUnchanged(editor: TranscriptEditor): void {
    this.saved = { revision: editor.revision, readBack: editor.snapshotTransData() }
  }
}
