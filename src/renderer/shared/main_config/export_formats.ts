import { NOTE_TYPE } from '../../../base/constants.ts'
import { type ByNoteType } from '../../../base/note_types.ts'
import type { IconName } from '../../icons/ai_svg.ts'

export interface ExportFormat {
  /** What the export request calls the format. */
  readonly value: 'pdf' | 'word' | 'mp3' | 'opus' | 'image' | 'md'
  readonly label: string
  readonly icon: IconName
  readonly sublable?: string
}

const EVENT_NAMES: Readonly<Record<string, string>> = {
  pdf_hw: 'export_pdf_with_handwrite',
  pdf: 'export_pdf_no_handwrite',
  word: 'export_word',
  txt: 'export_txt',
  opus: 'export_opus',
  mp3: 'export_mp3',
}

/** What usage reports call an export in this format; some formats are not reported. */
export const exportEventName = (format: string): string | undefined => EVENT_NAMES[format]

/** What the page of a recording shows, and with it which formats it offers. */
export const RECORD_VIEW = { RECORDING: '0', SUMMARY: '1' } as const

const PDF: ExportFormat = { value: 'pdf', label: 'PDF', icon: 'SVG_export_pdf_icon' }
const WORD: ExportFormat = { value: 'word', label: 'Word', icon: 'SVG_export_word_icon' }
const MP3: ExportFormat = { value: 'mp3', label: '音频（MP3）', icon: 'SVG_export_mp3_icon' }
const OPUS: ExportFormat = { value: 'opus', label: '音频（OPUS）', icon: 'SVG_export_mp3_icon' }

const WITH_SOUND: readonly ExportFormat[] = [PDF, WORD, MP3, OPUS]

export const EXPORT_FORMATS = {
  [NOTE_TYPE.COMPLEX]: WITH_SOUND,
  [NOTE_TYPE.RECORD]: {
    [RECORD_VIEW.RECORDING]: WITH_SOUND,
    [RECORD_VIEW.SUMMARY]: [PDF, WORD],
  },
  [NOTE_TYPE.RICH]: [PDF, WORD, { value: 'image', label: '长图', icon: 'SVG_export_image_icon' }],
  [NOTE_TYPE.MIXTURE]: [
    { value: 'pdf', label: 'PDF', icon: 'SVG_exportPDF' },
    { value: 'word', label: 'Word', icon: 'SVG_exportDOC' },
    { value: 'mp3', label: '音频（MP3）', icon: 'SVG_exportMP3' },
    OPUS,
  ],
  [NOTE_TYPE.MIND]: [
    {
      value: 'md',
      label: 'Markdown格式文件',
      icon: 'SVG_export_md_icon',
      sublable: '可导入Xmind、MindMaster等软件继续编辑',
    },
    { value: 'image', label: 'PNG格式图片', icon: 'SVG_export_image_icon' },
  ],
} as const satisfies ByNoteType<readonly ExportFormat[] | Record<string, readonly ExportFormat[]>>
