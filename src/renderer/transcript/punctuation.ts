import { isSpeakerItem, type TranscriptItem } from './transcript_item.ts'

/** The marks that speech recognition sets. Three of them in a row, and other doubled signs, were written on purpose. */
const MARKS = '。，、！？；：,.!?;:'
const RUN = /([。，、！？；：,.!?;:])\1+/g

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
  const single = text.replace(RUN, (run, mark: string) => (run.length === 2 ? mark : run))
  const isRepeated = single !== '' && single[0] === lastPunctuation && single[1] !== lastPunctuation
  const last = single.at(-1) ?? lastPunctuation
  return { text: isRepeated ? single.slice(1) : single, lastPunctuation: MARKS.includes(last) ? last : '' }
}
