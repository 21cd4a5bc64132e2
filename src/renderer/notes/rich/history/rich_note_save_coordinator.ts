import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import { takeEditorSnapshot } from '../../editor_host/editor_content.ts'
import { editorEdits } from '../../editor_host/editor_edits.ts'
import { peekRichNoteExtContent } from '../../editor_host/note_things.ts'
import type { RichEditorSession } from '../../editor_host/rich_editor_session.ts'
import { NoteHistoryCapture } from '../../history/note_history_capture.ts'

const NOTHING = (): void => undefined

/** Makes the versions of the text note that the editor holds for `getSession()`. */
export class RichNoteSaveCoordinator extends NoteHistoryCapture<RichNoteHistoryPayload> {
  constructor(getSession: () => RichEditorSession | undefined) {
    super({
      noteType: NOTE_TYPE.RICH,
      isDirty: () => window.JSHook?.getIsChanged?.() === true,
      getPayload() {
        const html = takeEditorSnapshot(getSession())?.html
        const title = window.JSHook?.getFinishedTitle?.() || '无标题'
        return html ? { title, html, extContent: peekRichNoteExtContent() } : undefined
      },
    })
  }

  /** Reads at once what `readSoon` has still to read, unless somebody has typed by now. */
  readShown = NOTHING

  /**
   * The editor spells a text in its own way, which a comparison with `stored` would show as changes. Reading it back
   * takes long, so that waits until the note is on screen, and has its to-dos (`isComplete`); `stored` serves if somebody
   * types sooner. `onRead` gets the note as the editor spells it.
   */
  startWith(
    noteId: string,
    stored: RichNoteHistoryPayload,
    isComplete: Promise<unknown>,
    onRead: (shown: RichNoteHistoryPayload) => void,
  ): void {
    this.start(noteId, () => stored)
    this.readSoon((shown) => {
      this.setInitialBaseline(() => shown)
      onRead(shown)
    }, isComplete)
  }

  /** The note shows something new that is not the user's. */
  readAgain(onRead: (shown: RichNoteHistoryPayload) => void): void {
    if (this.readShown === NOTHING) this.readSoon(onRead, Promise.resolve())
  }

  /** `onRead` gets the note as it is shown, once the page has the time. */
  private readSoon(onRead: (shown: RichNoteHistoryPayload) => void, isComplete: Promise<unknown>): void {
    const [session, edits] = [this.getSession(), editorEdits()]
    const read = () => {
      if (this.readShown !== read) return
      this.readShown = NOTHING
      const shown = this.getSession() === session && editorEdits() === edits && this.source.getPayload()
      if (shown) onRead(shown)
    }
    this.readShown = read
    void isComplete.then(() => requestIdleCallback(read))
  }
}
