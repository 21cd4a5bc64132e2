import { isSpeakerItem, type TranscriptItem } from './transcript_item.ts'

/** "……", "——" and "https://" are doubled on purpose. */
const COLLAPSIBLE = /^(?![…—/])\p{P}$/u
const PUNCTUATION = /\p{P}/u

/** The recogniser repeats punctuation, also across words. A word that held nothing else is dropped. */
export function dedupeTranscriptPunctuation(items: readonly TranscriptItem[]): TranscriptItem[] {
  let lastInContent = ''
  let lastInTranslation = ''
  return items.flatMap<TranscriptItem>((item) => {
    if (isSpeakerItem(item) || item.p === 1) lastInContent = lastInTranslation = ''
    if (isSpeakerItem(item)) return item

    const source = collapsePunctuationRuns(String(item.content ?? ''), lastInContent)
    const translated =
      typeof item.translate === 'string' ? collapsePunctuationRuns(item.translate, lastInTranslation) : undefined
    lastInContent = source.lastPunctuation
    lastInTranslation = translated?.lastPunctuation ?? lastInTranslation

    if (source.text === item.content && (!translated || translated.text === item.translate)) return item
    if (!source.text && !translated?.text) return []
    return { ...item, content: source.text, ...(translated && { translate: translated.text }) }
  })
}

function collapsePunctuationRuns(text: string, lastPunctuation: string) {
  if (text && !PUNCTUATION.test(text)) return { text, lastPunctuation: '' }
  let kept = ''
  let last = lastPunctuation
  for (const character of text) {
    if (character !== last) kept += character
    last = COLLAPSIBLE.test(character) ? character : ''
  }
  return { text: kept, lastPunctuation: last }
}
