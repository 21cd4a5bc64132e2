import { v1 as uuid } from 'uuid'
import { computed, nextTick, reactive, type Ref, watch } from 'vue'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { ListedFolder } from '../../../../base/model/folder_model.ts'
import { changePageModel, noteListState } from '../../../notes/state/note_list_state.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { FORBIDDEN_NAME_MESSAGE, hasForbiddenCharacter } from '../../../shared/dialogs/folder_name_validate.ts'
import { type FolderNode, noteFolders } from '../../../shared/note_folders.ts'
import { decodeName } from '../../../../base/note_name.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { folderNames } from './folder_name_drafts.ts'
import { findFolder, isFolder } from './folder_rows.ts'

interface NamingOptions {
  /** The name box, once its row is on screen. */
  readonly nameBox: Ref<HTMLInputElement | undefined>
  /** Brings the row on screen, so that its box is drawn. */
  readonly reveal: (id: string) => void
  readonly expand: (id: string) => void
  readonly refreshList: () => void
}

/**
 * Making and renaming folders in place. One name at a time is typed: whoever wants to type another one is led back to
 * it. Until its answer has come the folder is no part of the loaded list, so no reload can take the name away.
 */
export function useFolderNaming({ nameBox, reveal, expand, refreshList }: NamingOptions) {
  const naming = reactive({
    text: '',
    /** The core has been asked; the row shows the new name meanwhile. */
    isSaving: false,
  })
  /** The last name that the core was asked to take; the next one is typed after it. */
  let saving = Promise.resolve()
  const isTyping = (id: string): boolean => noteListState.editTree?.id === id && !naming.isSaving

  /** The loaded folders and the one that is being named, wherever a reload has left it. */
  const folders = computed<readonly ListedFolder[]>(() => {
    const { editTree } = noteListState
    const { folderList } = noteFolders
    if (!editTree || findFolder(folderList, editTree.id)) return folderList
    return [...folderList, { ...NEW_FOLDER, tempId: editTree.id, pid: editTree.pid, length: editTree.len }]
  })

  // only of a folder that exists: a second try would not know a new one, and make another
  watch([() => noteListState.editTree?.id, () => naming.text.trim()], ([id = '', name]) => {
    const folder = naming.isSaving ? undefined : findFolder(noteFolders.folderList, id)
    if (!folder || !hasForbiddenCharacter(name)) folderNames.keepTyped(id, name, folder && decodeName(folder.dirName))
  })

  async function focusNameBox(): Promise<void> {
    const id = noteListState.editTree?.id
    if (!id) return
    reveal(id)
    await nextTick()
    nameBox.value?.focus()
  }

  async function start(node: FolderNode): Promise<void> {
    noteListState.editTree = node
    naming.text = node.label
    naming.isSaving = false
    reveal(node.id)
    await nextTick()
    nameBox.value?.focus()
    nameBox.value?.select()
  }

  async function addFolder(pid?: string): Promise<void> {
    await saving
    if (noteListState.editTree) return focusNameBox()
    const { currentFolder } = noteListState
    const parent = pid || currentFolder?.dirId || currentFolder?.tempId || '0'
    const id = `local${uuid()}`
    noteFolders.newAddId = id
    if (parent !== '0') expand(parent)
    await start({ id, label: '', name: '', pid: parent, type: 'Folder', len: 0, level: 0, children: [] })
  }

  async function rename(node: FolderNode): Promise<void> {
    await saving
    if (noteListState.editTree) return focusNameBox()
    noteFolders.newAddId = ''
    await start({ ...node })
  }

  function checkTyping(): void {
    if (hasForbiddenCharacter(naming.text)) DoneMessage.error(FORBIDDEN_NAME_MESSAGE)
  }

  /** The name box has lost the focus. */
  async function commit(): Promise<void> {
    const { editTree } = noteListState
    // the whole window has lost the focus: the box has it back with the window
    if (!editTree || naming.isSaving || document.activeElement === nameBox.value) return
    // a name from another device may hold what cannot be typed here; it can be left as it is
    if (naming.text !== editTree.label && hasForbiddenCharacter(naming.text)) {
      DoneMessage.error(FORBIDDEN_NAME_MESSAGE)
      await nextTick()
      // unless another field was clicked, the typing goes on
      if (document.activeElement === document.body) nameBox.value?.focus()
      return
    }
    DoneMessage.close() // what was wrong with the name before
    const name = naming.text.trim()
    naming.text = name
    naming.isSaving = true
    saving = (noteFolders.newAddId ? create(name, editTree.pid) : changeName(name, editTree.id)).catch(
      (error: unknown) => {
        shell.logger.error('[folder_tree] the name could not be saved', error)
        DoneMessage.error('文件夹没有保存，请重试')
        end()
      },
    )
    await saving
  }

  function cancel(): void {
    naming.text = noteListState.editTree?.label ?? ''
    nameBox.value?.blur()
  }

  async function create(name: string, pid: string): Promise<void> {
    if (!name) return end()
    const answer = await coreApi.createDir(name, pid)
    if (answer.code !== 200) DoneMessage.error(answer.msg)
    // it stands there before the reload, so that its row does not vanish for a moment
    else if (answer.data) noteFolders.folderList = [...noteFolders.folderList, { length: 0, ...answer.data }]
    end()
  }

  async function changeName(name: string, id: string): Promise<void> {
    const folder = findFolder(noteFolders.folderList, id)
    if (!name) DoneMessage.error('名字不能为空，请重试')
    if (!name || !folder || name === decodeName(folder.dirName).trim()) return end()
    const { data: isTaken } = await folderNames.save(id, name, decodeName(folder.dirName))
    if (isTaken === false) return end()
    const renamed = { ...folder, dirName: name }
    noteFolders.folderList = noteFolders.folderList.map((one) => (isFolder(one, id) ? renamed : one))
    end()
    const { currentFolder } = noteListState
    if (currentFolder && isFolder(currentFolder, id)) changePageModel('folder', renamed)
  }

  /** Lists were not reloaded meanwhile, so they catch up however the naming has ended. */
  function end(): void {
    noteListState.editTree = undefined
    noteFolders.newAddId = ''
    naming.isSaving = false
    refreshList()
    appEvent.emit('update_list')
  }

  return { naming, isTyping, folders, addFolder, rename, checkTyping, commit, cancel }
}

const NEW_FOLDER: Omit<ListedFolder, 'tempId' | 'pid' | 'length'> = {
  dirId: '',
  dirName: '',
  createTime: 0,
  updateTime: 0,
  userId: '',
  sort: 0,
  encrypt: 0,
  isDel: 0,
  localAction: 0,
}
