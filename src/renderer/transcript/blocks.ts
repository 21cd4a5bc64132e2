/** What the editor shows, as immutable records: one block for each child of its container. */
import type { TimeRange } from './transcript_item.ts'

interface Timed extends TimeRange {
  readonly type: number
  /** The position of the loaded item that this came from; -1 if there is none. */
  readonly dataIndex: number
  readonly text: string
  readonly isHidden: boolean
}

export interface Word extends Timed {
  /** Of a translated word, the text that is not shown: its translation, or its source in a translated view. */
  readonly counterpart: string | null
}

export interface Speaker extends Timed {
  readonly kind: 'speaker'
}

export interface Paragraph {
  readonly kind: 'paragraph'
  readonly words: readonly Word[]
  /** Part of the bilingual layout. */
  readonly isSeparated: boolean
  /** Null unless the paragraph is a translation. */
  readonly translationKey: string | null
  readonly isHidden: boolean
}

export type Block = Paragraph | Speaker | { readonly kind: 'gap' }

export const PLACEHOLDER: Word = {
  begin: 0,
  end: 0,
  type: 0,
  dataIndex: -1,
  text: ' ',
  counterpart: null,
  isHidden: false,
}

export const isBlank = (text: string | null | undefined): boolean => !text?.trim()

export const hasVisibleWord = (paragraph: Paragraph): boolean =>
  paragraph.words.some((word) => !word.isHidden && !isBlank(word.text))

export const isSameWord = (a: Word, b: Word): boolean =>
  a.text === b.text &&
  a.begin === b.begin &&
  a.end === b.end &&
  a.type === b.type &&
  a.dataIndex === b.dataIndex &&
  a.counterpart === b.counterpart &&
  a.isHidden === b.isHidden

export function formatRoleTime(ms: number): string {
  const seconds = Math.floor(ms / 1000)
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  return (seconds >= 3600 ? parts : parts.slice(1)).map((part) => String(part).padStart(2, '0')).join(':')
}

export const speakerTime = (speaker: Speaker): string => (speaker.begin > 0 ? formatRoleTime(speaker.begin) : '')
