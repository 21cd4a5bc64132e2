import { isBlank, type Block, type Speaker, type Word } from './blocks.ts'
import {
  isBilingualDisplayMode,
  isTranslationKey,
  isTranslationType,
  skippedInMode,
  type DisplayMode,
  type TranscriptItem,
} from './transcript_item.ts'

export interface Loaded {
  /** The items that the blocks were laid out from. */
  readonly data: readonly TranscriptItem[]
  readonly mode: DisplayMode
  readonly isFusion: boolean
}

type Draft = { -readonly [Field in keyof TranscriptItem]: TranscriptItem[Field] }

interface Read {
  readonly dataIndex: number
  readonly item: Draft
}

/** The items that the blocks stand for. Each starts as a copy of its loaded item, so unknown fields survive. */
export function readBack(blocks: readonly Block[], loaded: Loaded): TranscriptItem[] {
  const translations = getInlineTranslateDataMap(blocks)
  const inSource = new Set(blocks.flatMap((block) => sourceWords(block).map((one) => one.dataIndex)))
  const seen = new Set<number>()
  /** Speakers, and the words of each paragraph. */
  const groups: (Read | Read[])[] = []
  let words: Read[] = []

  const read = (word: Word): Read => {
    const isRepeat = seen.has(word.dataIndex)
    if (word.dataIndex >= 0) seen.add(word.dataIndex)
    return { dataIndex: word.dataIndex, item: wordItem(word, loaded, isRepeat, translations.get(word.dataIndex)) }
  }

  for (const block of blocks) {
    if (block.kind === 'speaker') {
      groups.push({ dataIndex: block.dataIndex, item: { ...timedItem(block, loaded), content: block.text } })
      groups.push((words = []))
    } else if (block.kind === 'paragraph' && block.translationKey === null) {
      groups.push((words = []))
      for (const word of block.words)
        if (!(seen.has(word.dataIndex) && isBlank(word.text) && isBlank(word.counterpart))) words.push(read(word))
    } else if (block.kind === 'paragraph') {
      if (groups.length === 0) groups.push(words)
      // A translation that is still shown stays, although its source word was deleted.
      for (const word of block.words) {
        if (word.dataIndex < 0 || inSource.has(word.dataIndex) || seen.has(word.dataIndex) || isBlank(word.text))
          continue
        const next = words.findIndex((one) => one.dataIndex > word.dataIndex)
        words.splice(next < 0 ? words.length : next, 0, read({ ...word, text: '' }))
      }
    }
  }

  const all = groups.flatMap((group) => {
    if (Array.isArray(group)) for (const [index, { item }] of group.entries()) item.p = index === 0 ? 1 : 0
    return group
  })
  return isTranslationKey(loaded.mode) ? mergeIntoLoaded(all, loaded) : all.map(({ item }) => item)
}

const sourceWords = (block: Block): readonly Word[] =>
  block.kind === 'paragraph' && block.translationKey === null ? block.words : []

function timedItem({ dataIndex, begin, end, type }: Word | Speaker, { data, isFusion }: Loaded): Draft {
  if (!isFusion) return { ...data[dataIndex], beginTimeMills: begin, endTimeMills: end, type }
  const { beginTimeMills: _begin, endTimeMills: _end, ...stored } = data[dataIndex] ?? {}
  return { ...stored, bg: begin, ed: end, type }
}

/** `isRepeat`: the word is a later part of one that Enter or a paste has split. */
function wordItem(word: Word, loaded: Loaded, isRepeat: boolean, shownTranslation: string | undefined): Draft {
  const item = timedItem(word, loaded)
  const counterpart = word.counterpart ?? ''
  const write = (field: 'content' | 'translate', text: string) => {
    // An item of a mixture note gains a text field only for words that the user typed.
    if (field in item || (loaded.isFusion ? !isBlank(text) : text !== '')) item[field] = text
  }

  if (!isTranslationType(word.type)) write('content', word.text)
  else if (isBilingualDisplayMode(loaded.mode)) {
    item.content = word.text
    if (isRepeat) delete item.translate
    else if (shownTranslation === undefined) write('translate', counterpart)
    else item.translate = shownTranslation
  } else {
    const showsTranslation = loaded.mode === 'all_translate'
    item.content = showsTranslation ? counterpart : word.text
    write('translate', showsTranslation ? word.text : counterpart)
  }
  return item
}

/** The texts of the translation paragraphs, by item. The parts of a split word are joined by a line feed. */
function getInlineTranslateDataMap(blocks: readonly Block[]): Map<number, string> {
  const texts = new Map<number, string>()
  const lastBlock = new Map<number, Block>()
  for (const block of blocks) {
    if (block.kind !== 'paragraph' || block.translationKey === null) continue
    for (const { dataIndex, text, counterpart } of block.words) {
      if (dataIndex < 0) continue
      const before = texts.get(dataIndex)
      const piece = text === ' ' && counterpart === null ? '' : text
      const joint = lastBlock.get(dataIndex) === block ? '' : '\n'
      texts.set(dataIndex, before === undefined ? text : before + joint + piece)
      lastBlock.set(dataIndex, block)
    }
  }
  return texts
}

/** Items that the mode does not show stay in their places; words without a loaded item come last. */
function mergeIntoLoaded(reads: readonly Read[], { data, mode }: Loaded): TranscriptItem[] {
  const skipped = skippedInMode(data, mode)
  const byIndex = Map.groupBy(reads, (read) => read.dataIndex)
  const itemsOf = (index: number) => byIndex.get(index)?.map(({ item }) => item) ?? []
  return [...data.flatMap((item, index) => (skipped[index] ? [{ ...item }] : itemsOf(index))), ...itemsOf(-1)]
}
