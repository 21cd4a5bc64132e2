/** What is written in the pane beside the chat, until it is stored: in the user's files, and with the answers. */
import { shallowReactive } from 'vue'
import type { EditedFile } from '../../../base/bridge_calls.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { ChatAttachment } from '../history_store/chat_attachments.ts'
import { chatStore } from '../history_store/page_chat_history.ts'

/** A file as it was last read or written. */
interface FilePlace {
  readonly path: string
  readonly text: string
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
    const { path, text: before } = places.get(opened) ?? base
    try {
      const saved = await shell.saveTextFile(path, before, text)
      places.set(opened, { path: saved.path, text })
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
})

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

export function saveOpenedFile(opened: string, text: string): void {
  const base = places.get(opened) ?? fileDrafts.unsaved(opened)?.base
  if (base && (base.text !== text || fileDrafts.unsaved(opened))) void fileDrafts.save(opened, { base, text })
}

interface NoteItemDraft {
  readonly chatId: string
  readonly sid: string
  readonly attachments: readonly ChatAttachment[]
}

const noteItemDrafts = defineOtherDrafts<NoteItemDraft>({
  type: 'note-item',
  async store(_key, draft) {
    const { success, isGone } = await chatStore.updateMessageAttachments(draft)
    return success || isGone ? { code: 200, msg: '' } : { code: 500, msg: '笔记没有保存' }
  },
})

/** Keeps the notes of an answer, as the user has changed them, with that answer. */
export function saveNoteItems(draft: NoteItemDraft): void {
  void noteItemDrafts.save(`answer:${draft.sid}`, draft)
}
