import { reactive } from 'vue'
import type { CloudChange } from '../../../base/page_notices.ts'
import { type CloudReply, isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { type CloudFile, type CloudFolder, fileCloudApi } from '../cloud_apis.ts'
import { downloadedPath, replaceDownloadedFiles, revealFile } from '../downloaded_files.ts'
import { isRefusedName, onlyName, proposeFolderName } from '../file_rules.ts'
import { downloadRows } from '../hand_over.ts'
import type { FileList } from './use_file_list.ts'
import { isFileHere } from '../../shared/local_files.ts'

const TOP_LEVEL: CloudFolder = { dirId: '0', dirName: '全部文件', parentId: '0' }

/** What changes the drive. A dialog keeps the rows that it asks about, whatever reloads the list behind it. */
export function useFileOperations(list: FileList) {
  const state = reactive({
    /** Proposed for the folder that the user is making; empty when there is none. */
    newFolderName: '',
    folders: [TOP_LEVEL],
    deleting: { isShown: false, rows: [] as CloudFile[], wording: '永久删除该文件' },
    moving: { isShown: false, rows: [] as CloudFile[], oldDir: '', dirId: '' },
    retry: { isShown: false, row: undefined as CloudFile | undefined },
  })
  let isBusy = false

  /** One change at a time, so that a double click sends it once. Undefined when it was not made. */
  async function change<T>(call: () => Promise<CloudReply<T>>, type: CloudChange): Promise<{ data: T } | undefined> {
    if (isBusy) return undefined
    isBusy = true
    const answer = await ask(call()).finally(() => (isBusy = false))
    // this page hears it too, and reloads then
    if (answer) shell.send('notify_cloud', { event: 'update_file_msg', data: { type } })
    return answer
  }

  async function readFolders(): Promise<boolean> {
    const folders = (await ask(fileCloudApi.getDocDirList(appStore.userId)))?.data
    if (folders) state.folders = [TOP_LEVEL, ...folders]
    return folders !== undefined
  }

  async function createFolder(): Promise<void> {
    if (state.newFolderName) return DoneMessage.warning('请先完成当前新建文件夹')
    if (await readFolders()) state.newFolderName = proposeFolderName(state.folders)
  }

  /** False when the name has to be typed again. */
  async function saveFolder(name: string): Promise<boolean> {
    if (isRefusedName(name)) {
      DoneMessage.error('文件名不能为空且不能包含下列任何字符:  / : * ? # " <> |')
      return false
    }
    const answer = await change(() => fileCloudApi.saveDocDir(appStore.userId, name.trim(), ''), 'refresh')
    if (!answer) return false
    state.newFolderName = ''
    if (state.moving.isShown && (await readFolders()))
      state.moving.dirId = String(answer.data?.dirId ?? answer.data?.tempId ?? answer.data?.localId ?? '')
    return true
  }

  async function rename(row: CloudFile, name: string): Promise<void> {
    if (name === onlyName(row)) return
    if (isRefusedName(name)) return DoneMessage.error('名称不能为空且不能包含下列任何字符:  / : * ? # " <> |')
    const fileName = row.fileType === 'dir' || !row.fileExt ? name : `${name}.${row.fileExt}`
    if (!(await ask(fileCloudApi.updateDirFile(appStore.userId, row.fileType, row.fileId, fileName)))) return
    list.rows.value = list.rows.value.map((one) => (one.fileId === row.fileId ? { ...one, fileName } : one))
    shell.send('notify_cloud', { event: 'update_file_msg', data: { type: 'rename' } })
  }

  function askDelete(rows: readonly CloudFile[]): void {
    const wording =
      rows.length > 1
        ? `永久删除这 ${rows.length} 项`
        : rows[0]?.fileType === 'dir'
          ? '永久删除该文件夹'
          : '永久删除该文件'
    state.deleting = { isShown: true, rows: [...rows], wording }
  }

  async function confirmDelete(): Promise<void> {
    const ids = (type: string) =>
      JSON.stringify(state.deleting.rows.filter(({ fileType }) => fileType === type).map(({ fileId }) => fileId))
    const call = () =>
      fileCloudApi.deleteDirFile(appStore.userId, ids('dir'), ids('office'), ids('ebook'), ids('image'))
    if (await change(call, 'delete')) state.deleting.isShown = false
  }

  async function askMove(rows: readonly CloudFile[]): Promise<void> {
    state.moving = { isShown: true, rows: [...rows], oldDir: rows[0]?.dirName || TOP_LEVEL.dirName, dirId: '' }
    await readFolders()
  }

  async function confirmMove(dirId: string): Promise<void> {
    const ids = JSON.stringify(state.moving.rows.map(({ fileId }) => fileId))
    if (!(await change(() => fileCloudApi.moveDocDir(appStore.userId, dirId, ids), 'refresh'))) return
    state.moving.isShown = false
    DoneMessage.success('移动成功')
  }

  const download = (rows: readonly CloudFile[]) =>
    downloadRows(rows, list.view.listType, () => (state.retry.isShown = false))

  /** Shows the local copy, or fetches one. */
  async function openFile(row: CloudFile): Promise<void> {
    const path = downloadedPath(appStore.userId, row.fileId)
    if (!path) return download([row])
    if (await isFileHere(path)) return revealFile(path)
    replaceDownloadedFiles(appStore.userId, [row.fileId])
    list.readMarks()
    state.retry = { isShown: true, row }
  }

  return { state, createFolder, saveFolder, rename, askDelete, confirmDelete, askMove, confirmMove, download, openFile }
}

/** The body of a good answer; any other is told to the user. */
async function ask<T>(call: Promise<CloudReply<T>>): Promise<{ data: T } | undefined> {
  const reply = await call.catch((error: unknown) => shell.logger.error('[drive] the cloud refused a call', error))
  if (reply && isCloudSuccess(reply)) return reply.data
  DoneMessage.error((reply && reply.data.message) || '网络连接失败')
  return undefined
}
