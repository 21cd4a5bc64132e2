import { hasVisibleWord, isBlank, type Block, type Paragraph, type Speaker, type Word } from './blocks.ts'
import {
  isBilingualDisplayMode,
  isSpeakerItem,
  isTranslationType,
  skippedInMode,
  timesOf,
  translationKeyOf,
  typeOf,
  type DisplayMode,
  type TranscriptItem,
} from './transcript_item.ts'

interface LayoutOptions {
  readonly mode: DisplayMode
  readonly isFusion: boolean
  readonly editable: boolean
}

interface Entry {
  readonly item: TranscriptItem
  readonly dataIndex: number
}

type View = 'original' | 'translate'

const PARAGRAPH_LENGTH = 100

export function layOutTranscript(items: readonly TranscriptItem[], options: LayoutOptions): Block[] {
  const { mode } = options
  const isBilingual = isBilingualDisplayMode(mode)
  const skipped = skippedInMode(items, mode)
  const entries = items.map((item, dataIndex) => ({ item, dataIndex })).filter((entry) => !skipped[entry.dataIndex])

  const blocks: Block[] = []
  for (const part of cutIntoParagraphs(entries, isBilingual)) {
    if (!Array.isArray(part)) blocks.push(speakerOf(part, options))
    else if (!isBilingual) blocks.push(paragraphOf(part, mode === 'all_translate' ? 'translate' : 'original', options))
    else {
      if (blocks.at(-1)?.kind === 'paragraph') blocks.push({ kind: 'gap' })
      blocks.push(...bilingualParagraphs(part, options))
    }
  }
  return blocks.map((block, index) =>
    block.kind === 'speaker' && shouldHideRoleBlock(blocks, index) ? { ...block, isHidden: true } : block,
  )
}

/** Speakers stand alone. Sentence ends close paragraphs only until the first item that marks one itself. */
function cutIntoParagraphs(entries: readonly Entry[], isBilingual: boolean): (Entry | Entry[])[] {
  const parts: (Entry | Entry[])[] = []
  let open: Entry[] = []
  let length = 0
  let followsFlags = false
  const close = () => {
    if (open.length > 0) parts.push(open)
    open = []
    length = 0
  }
  for (const entry of entries) {
    const { item } = entry
    if (isSpeakerItem(item) && item.content) {
      close()
      parts.push(entry)
      continue
    }
    if (item.p === 1) {
      followsFlags = true
      close()
    }
    open.push(entry)
    if (followsFlags) continue
    const text = String((!isBilingual && isTranslationType(typeOf(item)) ? item.translate : item.content) ?? '')
    if (shouldCloseParagraph(text, length)) close()
    else length += text.length
  }
  close()
  return parts
}

const shouldCloseParagraph = (text: string, lengthBefore: number): boolean =>
  lengthBefore > PARAGRAPH_LENGTH && /[.。！!？?]\s*$/.test(text)

function bilingualParagraphs(entries: readonly Entry[], options: LayoutOptions): Paragraph[] {
  const translated = entries.filter(({ item }) => typeof item.translate === 'string' && !isBlank(item.translate))
  const groups = [...Map.groupBy(translated, ({ item }) => translationKeyOf(item))].filter(([key]) => key)
  return [
    { ...paragraphOf(entries, 'original', options), isSeparated: true },
    ...groups.map(([translationKey, group]) => ({
      ...paragraphOf(group, 'translate', options),
      isSeparated: true,
      translationKey,
    })),
  ]
}

function speakerOf({ item, dataIndex }: Entry, options: LayoutOptions): Speaker {
  const text = String(item.content)
  return { kind: 'speaker', ...timesOf(item, options.isFusion), type: typeOf(item), dataIndex, text, isHidden: false }
}

function paragraphOf(entries: readonly Entry[], view: View, options: LayoutOptions): Paragraph {
  let previous = ''
  const words = entries.map(({ item, dataIndex }): Word => {
    const type = typeOf(item)
    const { begin, end } = timesOf(item, options.isFusion)
    const isTranslated = isTranslationType(type)
    const content = String(item.content ?? '')
    const translation = String(item.translate ?? '')
    const showsTranslation = isTranslated && view === 'translate'
    const text = showsTranslation ? joinTranslatedWord(previous, translation) : content
    if (showsTranslation && text) previous = text
    const counterpart = showsTranslation ? content : isTranslated ? translation : null
    const isHidden = !text || (view === 'translate' && !isTranslated)
    return { begin, end, type, dataIndex, text, counterpart, isHidden }
  })

  const [first] = words
  const isAllHidden = words.every((word) => word.isHidden)
  const isHidden = isAllHidden && view === 'translate' && !options.editable
  // The user needs a place to type.
  if (first && isAllHidden && !isHidden) words[0] = { ...first, isHidden: false }
  return { kind: 'paragraph', words, isSeparated: false, translationKey: null, isHidden }
}

function joinTranslatedWord(previous: string, next: string): string {
  const touch = /[\p{Script=Latin}\p{N}]$/u.test(previous) && /^[\p{Script=Latin}\p{N}]/u.test(next)
  const areNumbers = /\p{N}$/u.test(previous) && /^\p{N}/u.test(next)
  return touch && !areNumbers ? ` ${next}` : next
}

function shouldHideRoleBlock(blocks: readonly Block[], index: number): boolean {
  for (let at = index + 1; at < blocks.length; at++) {
    const block = blocks[at]
    if (block?.kind === 'speaker') break
    if (block?.kind === 'paragraph' && hasVisibleWord(block)) return false
  }
  return true
}
