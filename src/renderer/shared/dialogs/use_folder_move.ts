import { v1 as uuid } from 'uuid'
import { reactive } from 'vue'
import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import { coreApi } from '../clients/core_api.ts'
import { refusedNotes } from '../clients/refused_notes.ts'
import { buildFolderTree, type FolderNode, noteFolders } from '../note_folders.ts'
import { DoneMessage } from '../reset_message.ts'
import { folderNameValidate, FORBIDDEN_NAME_MESSAGE, hasForbiddenCharacter } from './folder_name_validate.ts'

export type MoveNode = FolderNode & { editable?: boolean; children: MoveNode[] }

type MoveCalls = Pick<typeof coreApi, 'createDir' | 'moveFolder'>

/** Choosing a folder for notes, and making a new one on the way. */
export function useFolderMove(calls: MoveCalls = coreApi) {
  const state = reactive({
    tree: [] as MoveNode[],
    chosen: undefined as MoveNode | undefined,
    expandedIds: [] as string[],
    /** The folder that is being named; nothing moves before it has a name or is gone. */
    newFolderId: '',
  })

  function open(): void {
    state.chosen = undefined
    state.newFolderId = ''
    state.expandedIds = []
    state.tree = buildFolderTree()
  }

  /** Answers whether a name field has appeared or is waiting for the focus. */
  function addFolder(): boolean {
    const pending = findNode(state.tree, state.newFolderId)
    if (pending) return pending.pid !== '0'
    const pid = state.chosen?.id || '0'
    const node: MoveNode = {
      id: `local${uuid()}`,
      label: '',
      name: '',
      type: 'Folder',
      pid,
      len: 0,
      level: 0,
      children: [],
      editable: true,
    }
    state.newFolderId = node.id
    const parent = pid === '0' ? undefined : findNode(state.tree, pid)
    if (parent) {
      parent.children.unshift(node)
      setExpanded(parent, true)
    } else {
      state.tree.splice(1, 0, node)
    }
    return true
  }

  function setExpanded({ id }: MoveNode, isExpanded: boolean): void {
    const others = state.expandedIds.filter((one) => one !== id)
    state.expandedIds = isExpanded ? [...others, id] : others
  }

  function checkTyping(name: string): void {
    if (hasForbiddenCharacter(name)) DoneMessage.error(FORBIDDEN_NAME_MESSAGE)
  }

  async function nameFolder(node: MoveNode, typed: string): Promise<void> {
    if (!node.editable) return
    node.editable = false
    const name = typed.trim()
    if (!name) DoneMessage.error('名字不能为空，请重试')
    if (!name || hasForbiddenCharacter(name)) return drop(node)
    node.label = node.name = name
    const answer = await calls.createDir(name, node.pid)
    if (answer.code !== 200 || !answer.data) {
      drop(node)
      DoneMessage.error(answer.msg)
      return
    }
    const folder: ListedFolder = { length: 0, ...answer.data }
    noteFolders.folderList = noteFolders.folderList.toSpliced(1, 0, folder)
    Object.assign(node, { label: folder.dirName, name: folder.dirName, id: folderId(folder) })
    // the tree knows its nodes by the ids that they had when it was given them
    state.tree = [...state.tree]
    state.newFolderId = ''
  }

  function drop(node: MoveNode): void {
    node.editable = false
    const siblings = (node.pid === '0' ? undefined : findNode(state.tree, node.pid)?.children) ?? state.tree
    const index = siblings.findIndex(({ id }) => id === node.id)
    if (index >= 0) siblings.splice(index, 1)
    state.newFolderId = ''
  }

  /** Answers whether the dialog is done. */
  async function move(noteId: string | undefined, batchNoteIds: readonly string[]): Promise<boolean> {
    if (state.newFolderId) return false
    const { chosen } = state
    if (!chosen?.label) {
      DoneMessage.warning('请选择文件夹')
      return false
    }
    await folderNameValidate(chosen.name)
    const target = [chosen.id || '0', chosen.name] as const
    if (!batchNoteIds.length) {
      const answer = await calls.moveFolder(noteId ?? '', ...target)
      if (answer.code !== 200) DoneMessage.error(answer.msg)
      return answer.code === 200
    }
    const refused = await refusedNotes(batchNoteIds, (noteIds) => calls.moveFolder(noteIds, ...target))
    if (refused.length) DoneMessage.error(`${refused.length} 篇笔记没有移动`)
    return true
  }

  return { state, open, addFolder, setExpanded, checkTyping, nameFolder, dropFolder: drop, move }
}

function findNode(nodes: readonly MoveNode[], id: string): MoveNode | undefined {
  if (!id) return undefined
  for (const node of nodes) {
    const found = node.id === id ? node : findNode(node.children, id)
    if (found) return found
  }
  return undefined
}
