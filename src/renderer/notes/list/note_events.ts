import { onActivated, onDeactivated, onScopeDispose } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { MainWindowEvent } from '../../../base/event/tables/main_window_events.ts'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { noticeKind } from '../../../base/page_notices.ts'
import { removeNotePasswords } from '../actions/encryption.ts'
import { copyNote, createNote } from '../actions/new_notes.ts'
import { moveNotes, removeToRecycle, setEncrypt, setStar } from '../actions/note_properties.ts'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { closeNoteAndGoHome } from '../open/open_note.ts'
import { createOnKey } from '../new_note_keys.ts'
import { getRecentList, submit } from '../state/list_loading.ts'
import { resetCheckedArr } from '../state/list_values.ts'
import { followModifierKeys, selectNote } from '../state/selection.ts'

/** What sidebar, menus and tool bars ask of the notes, while the list is shown. */
const WHILE_SHOWN: { readonly [K in MainWindowEvent]?: (payload: unknown) => unknown } = {
  CREATE_NOTE: (folder) => createNote(NOTE_TYPE.RICH, folder as ListedFolder | undefined),
  CREATE_MIND: (folder) => createNote(NOTE_TYPE.MIND, folder as ListedFolder | undefined),
  CREATE_MIXTURE: (folder) => createNote(NOTE_TYPE.MIXTURE, folder as ListedFolder | undefined),
  COPY_NOTE: forNote(copyNote),
  SET_STAR: forNote(setStar),
  SET_ENCRYPT: forNote(setEncrypt),
  REMOVE_TO_RECYCLE: forNote(removeToRecycle),
}

interface DroppedInFolder {
  readonly note?: StoredNote
  /** All that were dragged, when there are several. */
  readonly noteIds?: readonly string[]
  readonly dir?: ListedFolder
}

export function useNoteEvents(): void {
  listenToPage('goBackNote', closeNoteAndGoHome)
  let subscriptions: (() => void)[] = []
  const always = [
    main.onEvent('MOVE_FOLDER', (payload) => {
      const { note, noteIds, dir } = (read(payload) ?? {}) as DroppedInFolder
      // without a note, the move dialog has moved them already
      void (note && dir ? moveNotes(noteIds ?? [note.noteId], dir) : submit())
    }),
    shell.on('notify_main', (_record, notice) => {
      if (noticeKind(notice) === 'remove-note_pwd') void removeNotePasswords()
    }),
  ]

  onActivated(() => {
    end()
    appEvent.only('check_note', selectNote)
    document.addEventListener('keydown', onKey)
    document.addEventListener('keyup', resetCheckedArr)
    subscriptions = [
      ...Object.entries(WHILE_SHOWN).map(([event, act]) =>
        main.onEvent(event as MainWindowEvent, (payload) => void act(read(payload))),
      ),
      shell.on('notify_main', (_record, notice) => {
        if (noticeKind(notice) === 'refresh-recent__list') void getRecentList()
      }),
    ]
  })
  onDeactivated(end)
  onScopeDispose(() => {
    end()
    for (const stop of always) stop()
  })

  function end() {
    for (const stop of subscriptions) stop()
    subscriptions = []
    appEvent.offAll('check_note')
    document.removeEventListener('keydown', onKey)
    document.removeEventListener('keyup', resetCheckedArr)
  }
}

function onKey(event: KeyboardEvent): void {
  followModifierKeys(event)
  createOnKey(event)
}

function forNote(act: (note: StoredNote) => Promise<void>) {
  return (payload: unknown): Promise<void> | undefined => (payload ? act(payload as StoredNote) : undefined)
}

/** Payloads travel as JSON text. */
function read(payload: unknown): unknown {
  return typeof payload === 'string' && payload ? JSON.parse(payload) : payload || undefined
}
