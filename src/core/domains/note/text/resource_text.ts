/** The plain text in a note's resource files: transcripts, recognised handwriting, mind maps. No shape makes it fail. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { roleSeparation } from '../../../../base/role_separation.ts'
import { listOf, parseJson, textOf } from '../../../../base/read_values.ts'
import type { TextForm } from './note_text.ts'

type Fields = Readonly<Record<string, unknown>>

const SENTENCE_END = /[.。！!？?]\s*$/

/** A transcript; a file that holds no list of segments is plain text. For searches, a translation is added to what was said. */
export function readRecordLikeTextFile(file: string, form: TextForm): string {
  const segments = readSegments(file)
  if (!segments) return file
  const said = formatRecordItems(segments, () => 'content', form)
  if (!segments.some(isTranslated)) return said
  const shown = formatRecordItems(segments, (item) => (isTranslated(item) ? 'translate' : 'content'), form)
  return form === 'plain' ? joinParts([said, shown]) : shown
}

/** What it was written down in, in the order of its text for searches. */
export function transcriptSegments(file: string): string[] {
  const segments = readSegments(file)
  if (!segments) return [file]
  const said = segments.map(({ content }) => textOf(content))
  if (!segments.some(isTranslated)) return said
  return [...said, ...segments.map((item) => textOf(item[isTranslated(item) ? 'translate' : 'content']))]
}

function readSegments(file: string): Fields[] | undefined {
  const parsed = parseJson(file)
  const items = Array.isArray(parsed) ? parsed : fieldsOf(parsed)['recordFragmentList']
  return Array.isArray(items) ? items.map(fieldsOf) : undefined
}

const isTranslated = (item: Fields): boolean => roleSeparation.isTranslateModel(Number(item['type']))

export const readOcrJson = (file: string): string => extractStructuredText(parseJson(file))

export function readWordsJson(file: string): string {
  return joinWords(listOf(fieldsOf(parseJson(file))['words']))
}

/** The map as an indented list; its bare texts for searches. */
export function readMindMarkdown(file: string, form: TextForm): string {
  const map = parseJson(file)
  const lines: string[] = []
  const stack = [{ node: fieldsOf(map)['root'] ?? map, depth: 0 }]
  for (let next = stack.pop(); next; next = stack.pop()) {
    const { data, children } = fieldsOf(next.node)
    const text = textOf(fieldsOf(data)['text']) || textOf(fieldsOf(data)['_oldText'])
    if (text) lines.push(form === 'plain' ? text : `${'  '.repeat(next.depth)}- ${text}`)
    for (const node of listOf(children).toReversed()) stack.push({ node, depth: next.depth + 1 })
  }
  return lines.join('\n')
}

/** Recognised text, in any of the shapes that notebooks and the cloud have written. */
export function extractStructuredText(value: unknown): string {
  if (typeof value === 'string') {
    const inner = /^\s*["[{]/.test(value) ? parseJson(value) : undefined
    return inner === undefined ? value.trim() : extractStructuredText(inner)
  }
  if (Array.isArray(value)) return uniqueTextParts(value.map(extractStructuredText))
  const { content, text, ocr, words, lines, pages, paragraphs, sentenceList, word_units } = fieldsOf(value)
  const plain = textOf(content).trim() || textOf(text).trim()
  if (plain) return plain
  if (textOf(ocr).trim()) return extractStructuredText(ocr)
  if (Array.isArray(words)) return joinWords(words)
  const parts = [lines, pages, paragraphs, sentenceList].find(Array.isArray)
  return parts ? joinParts(parts.map(extractStructuredText)) : joinWords(listOf(word_units))
}

export const joinParts = (parts: readonly string[], separator = '\n'): string => parts.filter(Boolean).join(separator)

export const uniqueTextParts = (parts: readonly string[]): string => joinParts([...new Set(parts)])

/** One line for each sentence and each speaker's name; for searches, all sentences of a speaker read on in one. */
function formatRecordItems(segments: readonly Fields[], fieldOf: (item: Fields) => string, form: TextForm): string {
  const lines: string[] = []
  let sentence = ''
  const endSentence = () => {
    lines.push(sentence.trim())
    sentence = ''
  }
  for (const item of segments) {
    const text = textOf(item[fieldOf(item)])
    if (!text) continue
    const isName = roleSeparation.isRoleName(Number(item['type']))
    if (isName) endSentence()
    const isNextWord = /[.!?]$/.test(sentence) && /^\p{Script=Latin}/u.test(text)
    sentence += isNextWord ? ` ${text}` : text
    if (isName || (form !== 'plain' && SENTENCE_END.test(text))) endSentence()
  }
  endSentence()
  return joinParts(lines)
}

const joinWords = (words: readonly unknown[]): string => words.map(extractOcrWordText).join('')

function extractOcrWordText(entry: unknown): string {
  const { content, text, word, value } = fieldsOf(entry)
  return [entry, content, text, word, value].map(textOf).find(Boolean) ?? ''
}
