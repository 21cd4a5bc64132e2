/*
 * Holds the button words for each language and builds the root of a new map. One table is chosen
 * when the module loads, from the page's `language` parameter. The root's title is not stored as a
 * ready picture but drawn on a canvas whenever testData is read.
 */
import type { MindMapNode } from '../data/mind_map_node.ts'
import { createCanvas, PNG_PREFIX } from './pictures.ts'

interface NodeTexts {
  readonly edit: string
  readonly expand: string
  readonly fold: string
  readonly delete: string
  readonly copy: string
  readonly hasAlphabet: boolean
  /** The root of a new map. */
  readonly testData: MindMapNode
}

const DEFAULT_ROOT_UID = '6f1d2c84-5b0e-4c7a-9a53-0d8e7b41c2f9'
/**
 * Must stand above the tables, which use it while the module loads; the functions below are
 * hoisted and may follow.
 */
const CHINESE_TITLE = '中心主题'

export const NODE_TEXT_TABLES = {
  default: table(['编辑', '展开', '折叠', '删除', '复制'], false, CHINESE_TITLE),
  'zh-Hant': table(['編輯', '展開', '折疊', '刪除', '複製'], false),
  en: table(['Edit', 'Expand', 'Fold', 'Delete', 'Copy'], true),
  ko: table(['편집', '펼치기', '접기', '삭제', '복사'], false),
  ja: table(['編集', '展開', '折りたたみ', '削除', 'コピー'], false),
  de: table(['Bearbeiten', 'Ausklappen', 'Einklappen', 'Löschen', 'Kopieren'], true),
  es: table(['Editar', 'Desplegar', 'Plegar', 'Borrar', 'Copiar'], true, 'Central Thame'),
  ru: table(['Редактировать', 'Развернуть', 'Свернуть', 'Удалить', 'Копировать'], true),
  ar: table(['تحرير', 'فتح', 'طي', 'حذف', 'نسخ'], false, 'Central Thame'),
  nl: table(['Bewerken', 'Uitvouwen', 'Inklappen', 'Verwijderen', 'Kopiëren'], true),
  th: table(['แก้ไข', 'ขยาย', 'ยุบ', 'ลบ', 'คัดลอก'], true),
  ms: table(['Sunting', 'Kembangkan', 'Runtuhkan', 'Padam', 'Salin'], true),
}

export function nodeTextsFor(language: string): NodeTexts {
  // A two-letter name matches by prefix, so "en-US" takes `en`; a longer one must match exactly.
  // "zh-CN" matches none and gets the default.
  const matches = (name: string) => (name.length === 2 ? language.startsWith(name) : language === name)
  return Object.entries(NODE_TEXT_TABLES).find(([name]) => matches(name))?.[1] ?? NODE_TEXT_TABLES.default
}

export const nodeTexts = nodeTextsFor(new URLSearchParams(location.search).get('language') ?? '')

/**
 * The order is edit, expand, fold, delete, copy; the compiler checks the number of words but not
 * their order.
 */
type Words = readonly [string, string, string, string, string]

function table([edit, expand, fold, remove, copy]: Words, hasAlphabet: boolean, title = 'Central Theme'): NodeTexts {
  return {
    edit,
    expand,
    fold,
    delete: remove,
    copy,
    hasAlphabet,
    // A getter, so no canvas is drawn until a root is needed, and each read gives a new tree that
    // the caller may change.
    get testData() {
      return defaultRoot(title)
    },
  }
}

function defaultRoot(title: string): MindMapNode {
  const isChinese = title === CHINESE_TITLE
  // _showType 0 together with an image makes isShowImage true, so the title appears as
  // handwriting, while `text` is empty and the words are kept in _oldText.
  const data = {
    text: '',
    expand: true,
    isActive: false,
    uid: DEFAULT_ROOT_UID,
    imageSize: isChinese ? { width: 152, height: 49 } : { width: 334, height: 63, custom: false },
    _showType: 0,
    _bmpBase64: lettering(title, 1243, 458).slice(PNG_PREFIX.length),
    image: isChinese ? lettering(title, 385, 112) : lettering(title, 668, 126),
    _oldText: title,
  }
  return { data: isChinese ? data : { ...data, imageTitle: '', _isAmplifyPw: false }, children: [] }
}

function lettering(text: string, width: number, height: number): string {
  const context = createCanvas(width, height)
  Object.assign(context, { font: "92px 'LXGW WenKai', KaiTi, cursive", textAlign: 'center', textBaseline: 'middle' })
  // The last argument is a maximum width: a title too long for the canvas is condensed, not cut
  // off.
  context.fillText(text, width / 2, height / 2, width)
  // Without arguments toDataURL gives PNG, which defaultRoot relies on when it cuts PNG_PREFIX
  // off.
  return context.canvas.toDataURL()
}
