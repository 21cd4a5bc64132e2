import { LIST_TYPE, NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { openNote } from '../open/detail_views.ts'
import {
  claimFirstWords,
  dropFirstWords,
  type FirstWords,
  giveFirstWords,
  isAwaited,
  refuseFirstWords,
} from '../open/first_words.ts'
import type { NotePlace } from '../open/left_notes.ts'
import { copySource, pushOneNoteSilent, saveCurrentNotePlain } from '../open/open_note.ts'
import { getEditorStyle } from '../state/editor_styles.ts'
import { getRecentList } from '../state/list_loading.ts'
import { noteListState, updateListNoteType } from '../state/list_values.ts'
import { putNote } from '../state/note_changes.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { verifyNotePwd } from './encryption.ts'
import { listClick } from './list_click.ts'
import { noteOpenEventFields, reportNoteEvent, noteKindOf } from '../open/note_kinds.ts'

interface NewKind {
  readonly create: (place: NotePlace) => Promise<CoreAnswer<StoredNote>>
  readonly failure: string
  readonly notice: string
}

const KINDS = {
  [NOTE_TYPE.RICH]: {
    create: (place) => coreApi.createNote({ ...place, mceStyle: getEditorStyle() }),
    failure: '新建小笔记失败:',
    notice: '新建失败',
  },
  [NOTE_TYPE.MIND]: {
    create: (place) => coreApi.createMindNote(place),
    failure: '新建思维导图笔记失败:',
    notice: '新建失败',
  },
  [NOTE_TYPE.MIXTURE]: {
    create: (place) => coreApi.createMixtureNote({ ...place, noteName: filterTime(Date.now()) }),
    failure: '新建融合笔记失败:',
    notice: 'Error',
  },
} satisfies Record<string, NewKind>

/** Makes a note where the user is, or in the given folder, and opens it. */
export async function createNote(type: keyof typeof KINDS, folder?: ListedFolder): Promise<void> {
  reportNoteEvent('note_create', noteOpenEventFields(type))
  const { create, failure, notice }: NewKind = KINDS[type]
  noteListState.searchVisible = false // it would hide the note
  const place = folder ? placeIn(folder) : currentPlace()
  const first = claimFirstWords(place)
  updateListNoteType(0)
  const made = await create(place).catch((error: unknown) => ({ code: 500, msg: String(error) }))
  await openNew(made, failure, notice, first)
}

/** "新建副本": an encrypted note gives its text only to who knows the password, or has it open. */
export function duplicateNote(item: StoredNote): void {
  const copy = () => {
    main.emitEvent('COPY_NOTE', JSON.stringify(item))
    reportNoteEvent('note_context_new_duplicate')
  }
  const isUnlocked = isSameNoteIdentity(item.noteId, noteListState.noteId) && !noteListState.showLock
  if (item.isEncrypt && !isUnlocked) {
    const text = '该笔记为加密笔记，请先输入阅读密码验证后新建副本'
    return verifyNotePwd((isRight) => isRight && copy(), '阅读密码', text)
  }
  // the copy is made here and need not wait for the cloud
  void pushOneNoteSilent(item.noteId)
  copy()
}

export async function copyNote({ noteId, type }: StoredNote): Promise<void> {
  const duplicate = noteKindOf(type)?.duplicate
  if (!duplicate) return
  // what was written a moment ago belongs to the copy
  if (isSameNoteIdentity(noteId, noteListState.noteId)) await saveCurrentNotePlain()
  Object.assign(copySource, { isCopy: true, noteId })
  try {
    const made = await duplicate(noteId)
    copySource.copyId = made.data?.noteId ?? ''
    await openNew(made, '新建副本失败:', '新建失败')
  } finally {
    Object.assign(copySource, { isCopy: false, noteId: '', copyId: '' })
  }
}

async function openNew(
  { code, msg, data }: CoreAnswer<StoredNote>,
  failure: string,
  notice: string,
  first?: FirstWords,
): Promise<void> {
  if (code !== 200 || !data) {
    if (first) void refuseFirstWords(first)
    shell.logger.error(failure, code, msg)
    return DoneMessage.error(notice)
  }
  openNote.newNoteId = data.noteId
  if (first) giveFirstWords(first, data)
  main.emitEvent('REFRESH_BAR')
  await getRecentList()
  if (!noteListState.noteList.some(({ noteId }) => isSameNoteIdentity(noteId, data.noteId))) putNote(data)
  if (!first || isAwaited(first)) {
    await listClick(data, true)
    appEvent.emit('note-created', data.noteId)
  }
  if (first && !isSameNoteIdentity(data.noteId, noteListState.noteId)) dropFirstWords(first)
}

function currentPlace(): NotePlace {
  const { pageModel, currentFolder } = noteListState
  if (pageModel.model === LIST_TYPE.STAR) return { isTop: 1 }
  return pageModel.model === LIST_TYPE.FOLDER && currentFolder ? placeIn(currentFolder) : {}
}

const placeIn = (folder: ListedFolder): NotePlace => ({ dirId: folderId(folder), dirName: folder.dirName })
