import type { StoredNote } from '../../../base/model/note_model.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { refusedNotes } from '../../shared/clients/refused_notes.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { leaveRecord } from '../open/leave_record.ts'
import { pushOneNoteSilent } from '../open/open_note.ts'
import { openNotePasswordDialog } from '../passwords/open_note_password_dialog.ts'
import { getRecentList } from '../state/list_loading.ts'
import { noteListState } from '../state/list_values.ts'
import { patchNote } from '../state/note_changes.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

/** Locks a note behind the account's reading password, which is set first when there is none. */
export async function setNoteReadPassword({ noteId }: StoredNote): Promise<void> {
  // behind the lock a text that is being written for the open note ends
  if (isSameNoteIdentity(noteId, noteListState.noteId) && !(await leaveRecord())) return
  if (storag.getStorageNotePwd()) return encrypt(noteId)
  openNotePasswordDialog({
    type: 'Set',
    title: '设置笔记阅读密码',
    description: '长度4-20字符，可使用字母、数字及符号',
    onResult: async (isSet) => {
      if (!isSet) return
      await encrypt(noteId)
      shell.send('notify_person', { event: 'update-pwd' })
    },
  })
}

/** Takes the lock away, for who knows the reading password. */
export function cancelNoteReadPassword({ noteId }: StoredNote): void {
  const dialog = openNotePasswordDialog({
    type: 'Verify',
    title: '取消笔记阅读密码',
    onConfirm: async () => {
      dialog.showLoading()
      const answer = await coreApi.cancelEncrypt(noteId)
      if (answer.code === 200) {
        showEncrypted(noteId, 0, answer.data)
        await getRecentList()
        void pushOneNoteSilent(noteId)
      } else DoneMessage.error(answer.msg)
    },
  })
}

/** Calls back after each attempt; a wrong password leaves the dialog open. */
export function verifyNotePwd(
  onResult: (isRight: boolean) => unknown,
  title = '阅读密码',
  description = '该笔记为加密笔记，请先输入阅读密码验证后导出',
): void {
  openNotePasswordDialog({ type: 'Verify', title, description, onResult })
}

/** The account has no reading password any more: nothing could open its notes. */
export async function removeNotePasswords(): Promise<void> {
  const locked = noteListState.noteList.filter(({ isEncrypt }) => isEncrypt).map(({ noteId }) => noteId)
  const refused = await refusedNotes(locked, coreApi.cancelEncrypt)
  if (refused.length) shell.logger.error('[note_list] notes stay encrypted', refused.join())
  const { noteId, activeNoteItem } = noteListState
  if (activeNoteItem?.isEncrypt && !refused.includes(noteId)) patchNote(noteId, () => ({ isEncrypt: 0 }))
}

async function encrypt(noteId: string): Promise<void> {
  const answer = await coreApi.setEncrypt(noteId)
  if (answer.code !== 200) return DoneMessage.error(answer.msg)
  showEncrypted(noteId, 1, answer.data)
  await getRecentList()
  DoneMessage.success('加密成功')
  void pushOneNoteSilent(noteId)
}

function showEncrypted(noteId: string, isEncrypt: 0 | 1, updateTime: number | undefined): void {
  patchNote(noteId, () => ({ isEncrypt, ...(updateTime !== undefined && { updateTime }) }))
}
