/** From what the page sent to the records that the prompt lists. */
import type { OrvelWorkspaceInfo } from '../../../../../base/assistant/assistant_turn_routes.ts'
import { errorMessage } from '../../../../../base/error_message.ts'
import { formatOrvelWorkspaceFileTimestamp } from '../../workspace/orvel_workspace.ts'
import { stagePromptAttachments } from '../attachments/attachment_stage.ts'
import { MAX_PROMPT_ATTACHMENTS, type PromptAttachment, readAttachments } from '../attachments/chat_attachment.ts'
import {
  collectFolderReferences,
  collectNoteReferences,
  stageFolderReferenceIdAttachments,
  stageNoteReferenceIdAttachments,
} from '../attachments/note_attachment_stage.ts'
import { MAX_USER_MESSAGE_CHARS, WHOLE_QUESTION_NAME } from '../prompt/prompt_markers.ts'
import type { UncheckedPayload } from './turn_input.ts'

/** Up to here a long question also travels inside the prompt, since the agent's `read` cuts long lines. */
const MAX_INLINE_QUESTION_CHARS = 50_000

type Workspace = Promise<OrvelWorkspaceInfo>

/** Notes, then folders, then the copies of files and pasted texts. */
export async function prepareAttachments(payload: UncheckedPayload, workspace: Workspace): Promise<PromptAttachment[]> {
  const references = [
    ...stageNoteReferenceIdAttachments(collectNoteReferences(payload)),
    ...stageFolderReferenceIdAttachments(collectFolderReferences(payload)),
  ]
  const files = readAttachments(payload.attachments)
    .filter(({ type, id, path, content }) => type !== 'note' && type !== 'folder' && !id && (path || content?.trim()))
    .slice(0, MAX_PROMPT_ATTACHMENTS)
  const records = [...references, ...(await stageInWorkspace(files, workspace))]
  if (records.length > MAX_PROMPT_ATTACHMENTS)
    throw new Error(`最多仅支持发送 ${MAX_PROMPT_ATTACHMENTS} 个附件（含笔记引用）`)
  return records
}

/** Undefined for a message that fits the prompt. Fails rather than let the model answer half a question. */
export async function stageWholeQuestion(message: string, workspace: Workspace): Promise<PromptAttachment | undefined> {
  if (message.length <= MAX_USER_MESSAGE_CHARS) return undefined
  const forcePromptFilePart = message.length <= MAX_INLINE_QUESTION_CHARS
  const question = { name: WHOLE_QUESTION_NAME, content: message, forcePromptFilePart }
  const [record] = await stageInWorkspace([question], workspace)
  if (!record) throw new Error('问题全文无法写入工作区文件夹，请检查磁盘空间或缩短问题后重试')
  return record
}

async function stageInWorkspace(files: readonly PromptAttachment[], workspace: Workspace) {
  if (!files.length) return []
  const { dailyPath } = await workspace.catch((error: unknown) => {
    throw new Error(`OrvelWorkspace 目录不可用，无法备份附件：${errorMessage(error) || '创建失败'}`, { cause: error })
  })
  return stagePromptAttachments('', files, '', {
    maxPromptAttachments: MAX_PROMPT_ATTACHMENTS,
    targetDir: dailyPath,
    fileTimestamp: formatOrvelWorkspaceFileTimestamp,
  })
}
