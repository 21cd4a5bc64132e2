/** A transcript is a list of words with their times; people read it in paragraphs. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { roleSeparation } from '../../../../base/role_separation.ts'
import { textOf } from '../../../../base/read_values.ts'

export type TranscriptParagraph =
  | { readonly kind: 'speaker'; readonly name: string; readonly seconds: number }
  | { readonly kind: 'text'; readonly text: string; readonly translation: string }

export interface ParagraphRules {
  /** The field with the time, in milliseconds, at which a word begins. */
  readonly beginField: string
  /** A paragraph ends after this many sentences, once it is longer than `minLength`. */
  readonly minSentences: number
  readonly minLength: number
  /** The last sentence counts towards `minLength`. */
  readonly countsLast: boolean
  /** Where the recording marks its own paragraphs, only those count from then on. */
  readonly keepsMarked: boolean
}

export const PARAGRAPH_RULES = {
  record: { beginField: 'beginTimeMills', minSentences: 3, minLength: 200, countsLast: true, keepsMarked: false },
  mixture: { beginField: 'bg', minSentences: 1, minLength: 100, countsLast: false, keepsMarked: true },
} as const satisfies Record<string, ParagraphRules>

export function transcriptParagraphs(items: readonly unknown[], rules: ParagraphRules): TranscriptParagraph[] {
  const paragraphs: TranscriptParagraph[] = []
  const fragments = items.filter(Boolean).map((item) => fragmentOf(item, rules.beginField))
  let open = { text: '', translation: '', sentences: 0 }
  let isMarked = false
  const flush = () => {
    const { text, translation } = open
    if (text || translation) paragraphs.push({ kind: 'text', text, translation })
    open = { text: '', translation: '', sentences: 0 }
  }
  for (const [place, { content, translation, isSpeaker, isStart, seconds }] of fragments.entries()) {
    if (isSpeaker) {
      flush()
      paragraphs.push({ kind: 'speaker', name: content, seconds })
      continue
    }
    if (isStart) {
      flush()
      isMarked = rules.keepsMarked
    }
    const before = open.text.length
    const isSentence = /[.。！!？?]\s*$/.test(content)
    open.text += content
    open.translation += translation
    if (isSentence) open.sentences++
    const length = rules.countsLast ? open.text.length : before
    const isLong = open.sentences >= rules.minSentences && length > rules.minLength
    if (isSentence && isLong && !isMarked && !fragments[place + 1]?.isSpeaker) flush()
  }
  flush()
  return paragraphs
}

function fragmentOf(item: unknown, beginField: string) {
  const fields = fieldsOf(item)
  const type = Number(fields['type']) || 0
  const content = textOf(fields['content'])
  return {
    content,
    translation: roleSeparation.isTranslateModel(type) ? textOf(fields['translate']) : '',
    isSpeaker: content !== '' && roleSeparation.isRoleName(type),
    isStart: Number(fields['p']) === 1,
    seconds: Math.trunc((Number(fields[beginField]) || 0) / 1000),
  }
}
