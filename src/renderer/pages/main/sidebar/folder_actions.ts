import { appEvent } from '../../../../base/event/app_event.ts'
import { folderId, type ListedFolder } from '../../../../base/model/folder_model.ts'
import { decodeName } from '../../../../base/note_name.ts'
import { storeStylesForCore } from '../../../notes/state/editor_styles.ts'
import { getNoteList, noteListState, verifyNotePwd } from '../../../notes/state/note_list_state.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { folderNameValidate } from '../../../shared/dialogs/folder_name_validate.ts'
import { noteFolders } from '../../../shared/note_folders.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { syncState } from '../../../shared/sync/sync_state.ts'
import { confirmDeletion } from '../../../shared/dialogs/confirm_deletion.ts'
import type { FolderExportType } from './folder_menu.ts'
import { findFolder, isFolder, withDescendants } from './folder_rows.ts'

interface DeletionOptions {
  readonly choose: (folder: ListedFolder) => void
  readonly refreshList: () => void
}

/** Moves the folder's notes to the recycle bin; a refused deletion puts the folder back. */
export async function deleteFolder(folder: ListedFolder, { choose, refreshList }: DeletionOptions): Promise<void> {
  if (syncState.inSync) return DoneMessage.warning('正在同步，请稍候')
  if (folder.dirId === '0') return DoneMessage.warning('默认文件夹不可删除')
  const isSure = await confirmDeletion({
    title: '删除',
    question: '你确定要删除该文件夹吗',
    hint: '此文件夹下的所有笔记移至回收站',
    action: '删除',
  })
  const id = folderId(folder)
  if (!isSure || !findFolder(noteFolders.folderList, id)) return

  const gone = withDescendants(noteFolders.folderList, id)
  const { currentFolder } = noteListState
  if (currentFolder && [...gone].some((one) => isFolder(one, folderId(currentFolder)))) {
    const next = findFolder(noteFolders.folderList, '0') ?? noteFolders.folderList[0]
    if (next) choose(next)
  }
  noteFolders.folderList = noteFolders.folderList.filter((one) => !gone.has(one))
  const answer = await coreApi.removeToRecycle(id)
  if (answer.code === 200) DoneMessage.success('删除成功')
  else {
    // the reload may fail as well
    const missing = [...gone].filter((one) => !findFolder(noteFolders.folderList, folderId(one)))
    noteFolders.folderList = [...noteFolders.folderList, ...missing]
    DoneMessage.error(answer.msg)
  }
  refreshList()
  appEvent.emit('update_list')
  main.emitEvent('CLEAR_RECYCLE')
}

/** Opens the export window for all notes of the folder; encrypted ones ask for the reading password first. */
export async function exportFolder(folder: ListedFolder, type: FolderExportType): Promise<void> {
  const isLocked = getNoteList(folder).some(({ isEncrypt }) => isEncrypt === 1)
  if (isLocked && !(await askReadingPassword())) return
  await folderNameValidate(folder.dirName)
  storeStylesForCore()
  appStore.getRoleSettings()
  const { showRole, showTime, textIndent } = appStore.roleSettings
  shell.send('new_window', {
    name: 'export',
    type,
    id: folderId(folder),
    folderName: decodeName(folder.dirName),
    exportType: 1,
    params: { showRole, showTime, textIndent },
  })
}

/** Settles with the right password only; never, when the user gives up. */
const askReadingPassword = (): Promise<boolean> =>
  new Promise((resolve) => {
    verifyNotePwd(
      (isRight) => isRight && resolve(true),
      '文件夹阅读密码',
      '该文件夹中包含加密笔记，请先输入阅读密码验证后导出',
    )
  })
