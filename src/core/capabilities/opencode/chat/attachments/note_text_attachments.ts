/** Notes and folders as text files, for a reader without our note tools. A chat's turn sends them by id instead. */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { DirService } from '../../../../domains/note/service/dir_service.ts'
import { NoteListService } from '../../../../domains/note/service/note_list_service.ts'
import { type NoteContext, resolveModelContextContentByNoteId } from '../../common/note_context_helper.ts'
import { createUnderFreeName } from '../../common/path/file_placement.ts'
import { trimText } from '../../common/text_utils.ts'
import {
  fitFileName,
  resolveNoteAttachmentStageRoot,
  sanitizeAttachmentName,
  toFolderName,
} from './attachment_stage.ts'
import { type PromptAttachment, codeText, recordsOf } from './chat_attachment.ts'
import {
  DEFAULT_FOLDER_ID,
  type FolderReference,
  type NoteReference,
  firstOfEachId,
  stageFolderReferenceIdAttachments,
  stageNoteReferenceIdAttachments,
} from './note_attachment_stage.ts'

const MAX_FOLDER_REFERENCE_NOTE_CONTENTS = 10
const MAX_NOTE_TXT_BYTES = 2 << 20
const MAX_NOTE_TXT_TOTAL_BYTES = 10 << 20

type Fields = Readonly<Record<string, unknown>>

interface TextStageOptions {
  readonly targetRoot?: string
  readonly noteId?: string
  readonly resolver?: (noteId: string, noteName: string) => Promise<NoteContext>
  readonly getFolderNotes?: (folderId: string) => readonly Fields[]
}

/** Writes the text of each referenced note into a file for the assistant; the resolver finds the notes. */
export async function stageNoteReferenceTxtAttachmentsWithResolver(
  sessionId: string,
  references: readonly NoteReference[],
  options: TextStageOptions = {},
): Promise<PromptAttachment[]> {
  const { resolver = resolveModelContextContentByNoteId } = options
  const texts: PromptAttachment[] = []
  for (const record of stageNoteReferenceIdAttachments(references)) {
    const note = await resolver(record.id ?? '', record.name ?? '')
    if (!note.ok) throw new Error(note.error || '引用笔记内容提取失败')
    texts.push({
      ...record,
      name: note.noteName,
      id: note.noteId,
      sourceType: note.noteType,
      content: note.contentText,
    })
  }
  return writeTexts(texts, sessionId, options)
}

/** Takes the newest notes over all folders, so some folders may get no record. */
export async function stageFolderReferenceTxtAttachmentsWithResolver(
  sessionId: string,
  references: readonly FolderReference[],
  options: TextStageOptions = {},
): Promise<PromptAttachment[]> {
  const { resolver = resolveModelContextContentByNoteId, getFolderNotes = storedNotesOf } = options
  const folders = stageFolderReferenceIdAttachments(references)
  const all = folders.flatMap((folder) => getFolderNotes(folder.id ?? '').map((note) => ({ folder, note })))
  const newest = firstOfEachId(all, ({ note }) => codeText(note.noteId))
    .toSorted((a, b) => timeOf(b.note) - timeOf(a.note))
    .slice(0, MAX_FOLDER_REFERENCE_NOTE_CONTENTS)
  const sections = new Map<PromptAttachment, string[]>(folders.map((folder) => [folder, []]))
  for (const { folder, note } of newest)
    sections.get(folder)?.push(sectionOf(await resolver(codeText(note.noteId), trimText(note.noteName, 200))))
  const texts = [...sections].flatMap(([folder, list]) =>
    list.length ? { ...folder, content: list.join('\n\n') } : [],
  )
  if (folders.length && !texts.length)
    throw new Error(`文件夹内容为空或不可读取：${folders.map(({ name }) => name).join('、')}`)
  return writeTexts(texts, sessionId, options)
}

/** The readable notes of a folder and of all below it, newest first. */
export function collectNoteItemsInFolderFromLists(folderId: string, folders: unknown, notes: unknown): Fields[] {
  const living = recordsOf(folders).filter(({ isDel }) => isDel !== 1)
  const idsOf = (...values: unknown[]) => values.map((value) => codeText(value)).filter(Boolean)
  const aliasesOf = ({ dirId, tempId }: Fields) => idsOf(dirId, tempId)
  const ids = new Set(living.map(aliasesOf).find((aliases) => aliases.includes(folderId)) ?? [folderId])
  // Top folders name the default folder as their parent, but do not lie in it.
  if (folderId !== DEFAULT_FOLDER_ID)
    for (const id of ids)
      for (const alias of living.filter(({ pid }) => codeText(pid) === id).flatMap(aliasesOf)) ids.add(alias)
  return recordsOf(notes)
    .filter(({ appDel, isDel, isEncrypt }) => ![appDel, isDel, isEncrypt].includes(1))
    .filter(({ dir }) => ids.has(codeText(dir) || DEFAULT_FOLDER_ID))
    .toSorted((a, b) => timeOf(b) - timeOf(a) || trimText(a.noteName).localeCompare(trimText(b.noteName), 'zh'))
}

const storedNotesOf = (folderId: string): Fields[] =>
  collectNoteItemsInFolderFromLists(
    folderId,
    DirService.getInstance().listAll(),
    NoteListService.getInstance().getAllList(),
  )

const timeOf = ({ updateTime, createTime }: Fields): number => Number(updateTime) || Number(createTime) || 0

function sectionOf({ ok, noteName, noteType, contentText, error }: NoteContext): string {
  if (ok && contentText) return `## ${noteName}\n\n${contentText}`
  return [
    `## ${trimText(noteName, 120) || '未命名笔记'}`,
    ...(noteType ? [`笔记类型：${noteType}`] : []),
    `正文状态：未提取到可读正文（${trimText(error, 240) || '未提取到可读正文'}）`,
  ].join('\n')
}

async function writeTexts(records: readonly PromptAttachment[], sessionId: string, options: TextStageOptions) {
  const folder = join(options.targetRoot || resolveNoteAttachmentStageRoot(options.noteId), toFolderName(sessionId))
  const written: PromptAttachment[] = []
  let total = 0
  for (const [position, record] of records.entries()) {
    const { type, name = '', content } = record
    const [kind, heading] = type === 'note' ? ['笔记', '标题'] : ['文件夹', '文件夹']
    const text = Buffer.from(`${heading}：${name}\n\n${content}`)
    if (text.length > MAX_NOTE_TXT_BYTES) throw new Error(`引用${kind}内容过大，无法发送：${name}`)
    if ((total += text.length) > MAX_NOTE_TXT_TOTAL_BYTES)
      throw new Error(`引用${kind}总内容过大，请减少${kind}数量后重试（总上限 ${MAX_NOTE_TXT_TOTAL_BYTES >> 20}MB）`)
    await mkdir(folder, { recursive: true })
    const stamp = Date.now()
    const wanted = join(
      folder,
      `${stamp}-${type}-${position}-${fitFileName(sanitizeAttachmentName(name))}-${stamp}.txt`,
    )
    const path = await createUnderFreeName(wanted, (free) => writeFile(free, text, { flag: 'wx' }))
    written.push({ ...record, path, size: text.length, mimeType: 'text/plain', isTemporary: true })
  }
  return written
}
