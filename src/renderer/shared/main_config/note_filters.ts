import type { IconName } from '../../icons/ai_svg.ts'

interface NoteTypeChoice {
  readonly label: string
  /** A note kind as a number; 0, -1 and -2 are all, flagged and encrypted notes. */
  readonly value: number
  readonly icon: IconName
  readonly isnew?: true
}

export const NOTE_TYPE_FILTER: readonly NoteTypeChoice[] = [
  { label: '所有类型', value: 0, icon: 'SVG_allNotes' },
  { label: '旗标', value: -1, icon: 'SVG_noteFlagHollow' },
  { label: '加密', value: -2, icon: 'SVG_noteEncryptHollow' },
  { label: '记录', value: 2, icon: 'SVG_recordIconHollow' },
  { label: '写作', value: 1, icon: 'SVG_complexIconHollow' },
  { label: '文字', value: 10, icon: 'SVG_richIconHollow' },
  { label: '思维导图', value: 21, icon: 'SVG_mindIconHollow' },
  { label: '笔记', value: 20, icon: 'SVG_fusionIconHollow', isnew: true },
]

/** `enName` is the field of a note's record that the list is sorted by. */
export const NOTE_SORT_OPTIONS = [
  { label: '创建时间', value: 1, icon: 'create', enName: 'createTime' },
  { label: '修改时间', value: 2, icon: 'update', enName: 'updateTime' },
] as const
