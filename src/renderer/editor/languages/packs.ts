import { CORE_TEXTS } from './core_texts.ts'
import { OWN_TEXTS } from './own_texts.ts'
import { REWORDED_TEXTS } from './reworded_texts.ts'

type Pack = Record<string, string>

const RICH_ONLY = new Set(['Add hyperlink', 'Edit hyperlink'])
/** Texts of the core's keys that its own Chinese pack lacks, or has in half a word. */
const CHINESE: Pack = {
  Crop: '裁剪',
  Delete: '删除',
  'Format painter': '格式刷',
  Indent: '缩进',
  Left: '左对齐',
  Center: '居中对齐',
  Right: '右对齐',
  // what a button says of the text at the cursor
  'Alignment {0}': '{0}',
  'Block {0}': '{0}',
  'Text color {0}': '文字颜色：{0}',
  'Background color {0}': '背景颜色：{0}',
}

/** What each build adds to its registry of texts, by language. Without an entry a text is shown as its key. */
export function textPacks(kind: 'rich' | 'pageText'): Readonly<Record<'en_US' | 'ms' | 'zh_CN', Pack>> {
  const english: Pack = {}
  const malay: Pack = {}
  const chinese: Pack = { ...CHINESE }
  for (const [key, [en, ms, zh]] of Object.entries(OWN_TEXTS)) {
    if (kind === 'pageText' && RICH_ONLY.has(key)) continue
    english[key] = en
    malay[key] = ms
    chinese[key] = zh
  }
  for (const [key, [en, ms]] of Object.entries(REWORDED_TEXTS)) {
    english[key] = en
    malay[key] = ms
  }
  for (const [key, ms] of Object.entries(CORE_TEXTS)) {
    english[key] = titleCase(key)
    malay[key] = ms
  }
  return { en_US: english, ms: malay, zh_CN: chinese }
}

const AS_IT_IS = new Set(['You are using {0}', '{0} words', 'Powered by {0}', 'Loading emoticons...', '{0} characters'])
const SMALL = /^(?:to|as|in|of)$/
const SHORT: Pack = { Ok: 'OK', Id: 'ID', Url: 'URL' }

/** "Select all" becomes "Select All". */
export function titleCase(key: string): string {
  if (AS_IT_IS.has(key)) return key
  const words = key.split(/([ /(]+)/)
  return words
    .map((word, index) => {
      const isBetween = index > 0 && index < words.length - 1
      if (index % 2 || (isBetween && SMALL.test(word))) return word
      return SHORT[word] ?? word.charAt(0).toUpperCase() + word.slice(1)
    })
    .join('')
}
