import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { roleSeparation } from '../../../base/role_separation.ts'
import { listOf } from '../../../base/read_values.ts'

type TranscriptRow =
  | { readonly kind: 'speaker'; readonly name: string; readonly time: string }
  | { readonly kind: 'paragraph'; content: string; translate: string }

interface MindRow {
  readonly text: string
  /** 0 for the root. */
  readonly depth: number
}

/** A version of a transcript as speakers and paragraphs. */
export function transcriptRows(payload: unknown): TranscriptRow[] {
  const rows: TranscriptRow[] = []
  for (const item of recordsOf(fieldsOf(payload).transcript)) {
    const [content, translate, last] = [firstText(item.content), firstText(item.translate), rows.at(-1)]
    if (item.isRoleName === true || item.roleName || roleSeparation.isRoleName(Number(item.type) || 0)) {
      const name = firstText(content, item.roleName, item.speakerName, item.speaker, '说话人')
      rows.push({ kind: 'speaker', name, time: timeText(Number(item.beginTimeMills ?? item.startTime) || 0) })
    } else if (last?.kind === 'paragraph' && item.p !== 1) {
      last.content += content
      last.translate += translate
    } else rows.push({ kind: 'paragraph', content, translate })
  }
  return rows
}

/** A version of a mind map as an outline. */
export function mindRows(payload: unknown): MindRow[] {
  const mindData = fieldsOf(fieldsOf(payload).mindData)
  const root = fieldsOf(mindData.root ?? mindData)
  return Object.keys(root).length ? branchRows(root, 0) : []
}

function branchRows(node: Readonly<Record<string, unknown>>, depth: number): MindRow[] {
  const data = fieldsOf(node.data ?? node)
  const text = firstText(...['text', '_oldText', 'title'].map((name) => firstText(data[name]).trim()))
  return [
    { text, depth },
    ...recordsOf(node.children)
      .filter(isRecord)
      .flatMap((child) => branchRows(child, depth + 1)),
  ]
}

const firstText = (...values: unknown[]): string =>
  values.find((value): value is string => typeof value === 'string' && value !== '') ?? ''

function timeText(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000))
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
}

const recordsOf = (value: unknown) => listOf(value).filter(isRecord)
