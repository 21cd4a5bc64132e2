/** What is written in the pane beside the chat, until it is stored: in the user's files, and with the answers. */
import { shallowReactive } from 'vue'
import type { EditedFile } from '../../../base/bridge_calls.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { MessageChange } from '../history_store/chat_store.ts'
import { chatStore } from '../history_store/page_chat_history.ts'
import { linesToParagraphHtml } from '../messages/reply_html.ts'

/** A file as it was last read or written. The drafts that wait share it: each is based on what the one before has stored. */
interface FilePlace {
  path: string
  text: string
}

interface FileDraft {
  /** What the edit was made in. */
  readonly base: FilePlace
  readonly text: string
}

/** By the path that was opened. A file that was changed elsewhere leaves it to its copy. */
const places = shallowReactive(new Map<string, FilePlace>())
/** Their failure was shown. */
const failing = new Set<string>()

const fileDrafts = defineOtherDrafts<FileDraft>({
  type: 'markdown-file',
  async store(opened, { base, text }) {
    const { path, text: before } = base
    try {
      // Of an earlier run. While the file stands in the pane, its folder may come back.
      if (!places.has(opened) && !shell.existsFolderSync(shell.dirname(path))) return await saveAsNote(path, text)
      const saved = await shell.saveTextFile(path, before, text)
      Object.assign(base, { path: saved.path, text })
      places.set(opened, { ...base })
      failing.delete(opened)
      if (saved.path !== path)
        DoneMessage.warning(`文件已在别处修改，你的改动另存为同一文件夹中的“${shell.basename(saved.path)}”`)
      return { code: 200, msg: '' }
    } catch (error) {
      if (!failing.has(opened)) DoneMessage.error('保存 Markdown 文件失败')
      failing.add(opened)
      return { code: 500, msg: errorMessage(error) }
    }
  },
  async follow({ base }, { text }) {
    const file = await shell.readTextFile(base.path)
    if (file?.text === text) base.text = text
    return { code: 200, msg: '' }
  },
})

/** Nobody would find it again by its file. The note has the file's own signs. */
async function saveAsNote(path: string, text: string): Promise<CoreAnswer<unknown>> {
  const noteName = shell.basename(path)
  const answer = await coreApi.createNote({ noteName, html: linesToParagraphHtml(text), contentText: text })
  if (answer.code === 200) DoneMessage.warning(`“${noteName}”所在的文件夹已不在，你写的内容存成了同名笔记`)
  return answer
}

/** The file that an opened one is written to. */
export const placeOfFile = (opened: string): string => places.get(opened)?.path ?? opened

export interface OpenedFile extends EditedFile {
  /** It is newer than what stands in the file. */
  readonly isDraft: boolean
}

/** The file's text, or what is not stored in it yet. */
export async function readOpenedFile(opened: string): Promise<OpenedFile | undefined> {
  const file = fileDrafts.unsaved(opened) ? undefined : await shell.readTextFile(opened)
  const draft = fileDrafts.unsaved(opened)
  if (draft) return { text: draft.text, isWritable: true, isDraft: true }
  return file && { ...file, isDraft: false }
}

/** From now on edits are made in this text, which was just read. */
export function beginFile(opened: string, { text, isDraft }: OpenedFile): void {
  if (!isDraft) places.set(opened, { path: opened, text })
}

export function saveEditedMarkdownFile(opened: string, text: string): void {
  const waiting = fileDrafts.unsaved(opened)
  const base = waiting?.base ?? places.get(opened)
  if (base && (waiting || base.text !== text)) void fileDrafts.save(opened, { base, text })
}

const noteItemDrafts = defineOtherDrafts<MessageChange>({
  type: 'note-item',
  async store(_key, message) {
    const isStored = await chatStore.updateMessageAttachments(message)
    return isStored ? { code: 200, msg: '' } : { code: 500, msg: '笔记没有保存' }
  },
})

/** Keeps the notes of an answer, as the user has changed them, with that answer. */
export function saveNoteItems(message: MessageChange): void {
  void noteItemDrafts.save(`answer:${message.sid}`, message)
}
