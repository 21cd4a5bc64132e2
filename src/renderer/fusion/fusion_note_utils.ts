import { delay } from '../../base/async.ts'
import { fieldsOf } from '../../base/is_record.ts'
import type { MixturePage } from '../../base/model/mixture_note_model.ts'
import { mergeLi } from './merge_lists.ts'
import type { AttachmentMiss } from './types.ts'

export interface PageBinHeader {
  readonly version?: number | string
  /** Who wrote the file. */
  readonly updateSN: string
  readonly bg_layer?: string
  readonly updateTime: number
}

/** For a page's text that is written here. */
export const ownHeader = (): PageBinHeader => ({ updateSN: 'jmq-pc', updateTime: Date.now() })

const LETTER_LANGUAGES = new Set(['en_US', 'es', 'ru', 'ar', 'de'])
const FONT_RETRIES = 10
const FONT_RETRY_MS = 100

let notifier: ((miss: AttachmentMiss) => void) | undefined

export const FusionNoteUtils = {
  onAttachmentSrcFallback(listener: typeof notifier): void {
    notifier = listener
  },

  notifyAttachmentSrcFallback(miss: AttachmentMiss): void {
    notifier?.(miss)
  },

  /** The object name of an attachment. A picture that the page does not list is tried under its own name. */
  getUrl(name: string, type: string, dataType: string, { attachmentSrc, index }: MixturePage): string {
    if (!attachmentSrc) return ''
    if (type === 'mind_map') {
      if (dataType === 'image') return fileByRole(attachmentSrc, `mm_pic_${name}.png`)
      return dataType === 'json' ? fileByRole(attachmentSrc, `mm_json_${name}.json`) : ''
    }
    if (dataType !== 'image' || !name) return ''
    const listed = fileByRole(attachmentSrc, name)
    if (!listed) FusionNoteUtils.notifyAttachmentSrcFallback({ key: name, type, dataType, pageIdx: index })
    return listed || name
  },

  getDefaultTransparentImage: (): string =>
    'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNk+A8AAQUBAScY42YAAAAASUVORK5CYII=',

  createContentHeader: ({ version, updateSN, bg_layer: label, updateTime }: PageBinHeader): string =>
    `---\nversion:${version || 0}\nupdateSN:${updateSN}\nbg_layer:${label || '初版使用'}\nupdateTime:${updateTime}\n---\n`,

  isLetterLanguage: (language: string): boolean => LETTER_LANGUAGES.has(language),

  async isFontLoaded(language: string): Promise<boolean> {
    if (FusionNoteUtils.isLetterLanguage(language)) return true
    // the font comes in slices, of which only those of the shown characters are ever loaded
    const isLoaded = () => document.fonts.check('1em NotoSansCJKsc') || document.fonts.status === 'loaded'
    for (let retry = 0; retry < FONT_RETRIES && !isLoaded(); retry++) await delay(FONT_RETRY_MS)
    return isLoaded()
  },

  /** `<p><b></b></p>` becomes `<p></p>`; headings likewise. */
  replaceEmptyTagContent: (html: string): string =>
    html.replace(/(<(p|h[1-6])(?:\s[^>]*)?>)(.*?)(<\/\2>)/gi, (all, open: string, _tag, inner: string, close: string) =>
      /<(?:img|br|hr)\b/i.test(inner) || inner.replace(/<[^>]*>/g, '').trim() ? all : open + close,
    ),

  /** Keeps runs of blanks visible. */
  replaceSpace: (html: string): string =>
    html
      .replaceAll('\u00A0', ' ')
      .replace(/>[^<>]*(?=<)/g, (text) =>
        text.replace(/ {2,}/g, ({ length }) => '&nbsp; '.repeat(length >> 1) + (length % 2 ? '&nbsp;' : '')),
      ),

  mergeLi,
}

/** An entry of one of a page's tables of files; a note may lack the table, or hold anything in it. */
export function fileByRole(files: unknown, role: string): string {
  const name = fieldsOf(files)[role]
  return typeof name === 'string' ? name : ''
}

/** The empty text for what is not URI-encoded. */
export function decodeAnswer(answer: string): string {
  try {
    return decodeURIComponent(answer)
  } catch {
    return ''
  }
}
