import { isRecord } from '../../base/is_record.ts'
import { LanguageEnum, roleSeparation } from '../../base/role_separation.ts'

/** A word, phrase or speaker's name as it is stored. Fields that are not named here are kept as they are. */
export interface TranscriptItem {
  readonly beginTimeMills?: number
  readonly endTimeMills?: number
  /** Mixture notes name the two times `bg` and `ed`. */
  readonly bg?: number
  readonly ed?: number
  readonly type?: number
  readonly content?: string
  readonly translate?: string
  /** 1: a paragraph begins here. */
  readonly p?: number
  readonly [field: string]: unknown
}

export interface TimeRange {
  readonly begin: number
  readonly end: number
}

export interface TranslationLanguages {
  readonly sourceLanguage: string
  readonly targetLanguage: string
}

/** "all_original", "all_translate", "all_content", or a translation key such as "Chinese_English". */
export type DisplayMode = string

export const isBilingualDisplayMode = (mode: DisplayMode): boolean =>
  mode !== 'all_original' && mode !== 'all_translate'
export const isTranslationKey = (mode: DisplayMode): boolean => isBilingualDisplayMode(mode) && mode !== 'all_content'

/** Throws if the text is not the JSON of a list. */
export function parseTranscript(text: string): TranscriptItem[] {
  const items: unknown = JSON.parse(text)
  if (!Array.isArray(items)) throw new TypeError('a transcript is a list')
  return items.filter(isRecord)
}

export const toInteger = (value: unknown): number => Math.trunc(Number(value)) || 0
export const typeOf = (item: TranscriptItem): number => toInteger(item.type)
export const isSpeakerItem = (item: TranscriptItem): boolean => roleSeparation.isRoleName(typeOf(item))
export const isTranslationType = (type: number): boolean =>
  roleSeparation.isTranslateModel(type) && !roleSeparation.isRoleName(type)

export function timesOf(item: TranscriptItem, isFusion: boolean): TimeRange {
  return isFusion && (item.bg !== undefined || item.ed !== undefined)
    ? { begin: toInteger(item.bg), end: toInteger(item.ed) }
    : { begin: toInteger(item.beginTimeMills), end: toInteger(item.endTimeMills) }
}

const LANGUAGE_BITS = Object.entries(LanguageEnum).toSorted(([, a], [, b]) => a - b)

export function getTranslationLanguages(type: number): TranslationLanguages | null {
  if (!roleSeparation.isTranslateModel(type)) return null
  const [lower, higher] = LANGUAGE_BITS.filter(([, bit]) => (type & bit) !== 0).map(([name]) => name)
  if (!lower || !higher) return null
  return (type & roleSeparation.FLAG_TYPE) !== 0
    ? { sourceLanguage: lower, targetLanguage: higher }
    : { sourceLanguage: higher, targetLanguage: lower }
}

export function getTranslationKey(type: number): string | null {
  const pair = getTranslationLanguages(type)
  return pair && `${pair.sourceLanguage}_${pair.targetLanguage}`
}

export const translationKeyOf = (item: TranscriptItem): string | null =>
  isSpeakerItem(item) ? null : getTranslationKey(typeOf(item))

/** For each item, whether the mode leaves it out. A speaker stays if a word of that turn does. */
export function skippedInMode(items: readonly TranscriptItem[], mode: DisplayMode): boolean[] {
  if (!isTranslationKey(mode)) return items.map(() => false)
  const skipped = items.map((item) => translationKeyOf(item) !== mode)
  let speaker = -1
  items.forEach((item, index) => {
    if (isSpeakerItem(item)) speaker = index
    else if (!skipped[index] && speaker >= 0) skipped[speaker] = false
  })
  return skipped
}

/** The runs of translated words that the mode shows. */
export function translatedRanges(items: readonly TranscriptItem[], mode: DisplayMode, isFusion: boolean) {
  const ranges: { bg: number; ed: number }[] = []
  if (mode === 'all_original') return ranges
  let runType: number | undefined
  for (const item of items) {
    const type = typeOf(item)
    const { begin, end } = timesOf(item, isFusion)
    const isShown = isTranslationType(type) && (!isTranslationKey(mode) || getTranslationKey(type) === mode)
    const counts = isShown && (begin > 0 || end > 0)
    const run = ranges.at(-1)
    if (counts && run && runType === type) run.ed = Math.max(run.ed, end)
    else if (counts) ranges.push({ bg: begin, ed: end })
    runType = counts ? type : undefined
  }
  return ranges
}
