import { fieldsOf } from '../../../base/is_record.ts'
import {
  hasRecordTranscript,
  recordPageCards,
  type RecordSummaryOption,
} from '../../shared/dialogs/record_export_content.ts'

/** One line of "分享内容". */
export interface ShareContentOption {
  readonly key: string
  readonly label: string
  /** The cloud's names for it. */
  readonly modules: readonly string[]
}

export const VALIDITIES = [
  { days: 36_500, label: '永久' },
  { days: 30, label: '30天' },
  { days: 7, label: '7天' },
  { days: 1, label: '1天' },
] as const

interface RecordShareChoice {
  readonly content: readonly ShareContentOption[]
  readonly pages: readonly number[]
  readonly days: number
  /** Empty for a link that needs none. */
  readonly code: string
}

export function shareContentOptions(content: unknown, summaries: readonly RecordSummaryOption[]): ShareContentOption[] {
  const { audio, audioSrc } = fieldsOf(content)
  const sounds = [fieldsOf(audio).audioPath, fieldsOf(audioSrc)['audio.opus']]
  const hasAudio = sounds.some((name) => typeof name === 'string' && name.trim())
  const spoken = [...(hasRecordTranscript(content) ? ['trans'] : []), ...(hasAudio ? ['audio'] : [])]
  return [
    { key: 'handwrite', label: '笔记原文', modules: recordPageCards(content).length ? ['handwrite'] : [] },
    { key: 'audioTrans', label: '音频与转写', modules: spoken },
    ...summaries.map(({ key, label, tabId }) => ({ key, label, modules: [tabId] })),
  ].filter(({ modules }) => modules.length)
}

/** The options of the share request. */
export function shareOptionsOf({ content, pages, days, code }: RecordShareChoice): Record<string, string | number> {
  const modules = [...new Set(content.flatMap((option) => option.modules))]
  const range = modules.includes('handwrite') ? pages.toSorted((a, b) => a - b).join(',') : ''
  return {
    days,
    needCode: code ? '1' : '0',
    modules: JSON.stringify(modules),
    ...(range && { pages: range }),
    ...(code && { code, password: code, accessCode: code }),
  }
}

export function drawAccessCode(): string {
  const [random = 0] = crypto.getRandomValues(new Uint32Array(1))
  return String(100_000 + (random % 900_000))
}

/** What is still offered of a choice; everything when nothing was chosen yet, or nothing of it is left. */
export function keptChoice<T>(chosen: readonly T[] | undefined, offered: readonly T[]): readonly T[] {
  const kept = offered.filter((one) => chosen?.includes(one))
  return kept.length || chosen?.length === 0 ? kept : offered
}

export const amountText = (chosen: number, offered: number): string =>
  chosen === 0 ? '无' : chosen === offered ? '全部' : '部分'
