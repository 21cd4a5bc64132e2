/** What the prompt says of each attachment, and how much of their texts it can take. */
import { trimText } from '../../common/text_utils.ts'
import { type PromptAttachment, isFileRecord } from './chat_attachment.ts'

const STRIVO_NOTE_TYPE_NAME_MAP = new Map([
  ['1', '写作笔记'],
  ['2', '记录笔记'],
  ['10', '文字笔记'],
  ['20', '笔记'],
  ['21', '思维导图'],
])

export function formatPromptAttachmentLine(record: PromptAttachment, index: number): string {
  // A line break in a name would let it pass for a heading of the prompt.
  const name = trimText(record.name, 100).replace(/[\r\n]+/g, ' ') || `attachment-${index + 1}`
  const id = trimText(record.id, 120)
  const path = trimText(record.path, 1600)
  const isFile = isFileRecord(record)
  const item = (key: string, value = '') => (value ? [`${key}=${value}`] : [])
  const typeName = STRIVO_NOTE_TYPE_NAME_MAP.get(record.sourceType ?? '')
  const metadata = [
    ...(record.type === 'note' ? [`noteName=${name}`, ...item('noteId', id), ...item('noteTypeName', typeName)] : []),
    ...([record.type, record.sourceType].includes('folder') ? [`folderName=${name}`, ...item('folderId', id)] : []),
    ...(isFile ? [`fileName=${name}`, ...(record.localPathOnly ? ['localPathOnly'] : [])] : []),
    ...(record.parseAttempted
      ? [
          `parsed=${record.parseStatus ?? 'failed'}`,
          ...item('source', record.parseSource),
          ...(record.parseTruncated ? ['truncated'] : []),
          ...item('error', trimText(record.parseError, 120)),
        ]
      : []),
  ].join(', ')
  if (isFile && path) return `${index + 1}. filePath: ${path}\n   metadata: ${metadata}`
  return `${index + 1}. ${name}${metadata && ` [${metadata}]`}${path && ` (${path})`}`
}

/** Earlier records are served first. */
export function applyAttachmentTextBudget(records: readonly PromptAttachment[], limit: number): PromptAttachment[] {
  let remaining = Math.max(limit, 0)
  return records.map((record) => {
    const text = record.extractedText?.trim() ?? ''
    const allowed = remaining
    remaining = Math.max(remaining - text.length, 0)
    if (text.length <= allowed) return record
    const cut = { ...record, extractedText: text.slice(0, allowed).trim() }
    if (!record.parseAttempted) return cut
    const parseError = trimText([record.parseError, 'attachment text budget exceeded'].filter(Boolean).join('; '), 240)
    return { ...cut, parseStatus: 'partial', parseTruncated: true, parseError }
  })
}
