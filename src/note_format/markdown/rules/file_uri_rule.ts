import type { DomElement } from '../../dom.ts'
import { escapeAttribute, escapeHtmlText, quoteHtml } from '../inline/escape_html.ts'
import type { FileMdItemToken, MarkdownBlockRule, ParsedBlock, Written } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'

const FILE_URI = /^file:\/\/\/[^\s<>"'`]+$/
const PICTURE = /\.(?:png|jpe?g|gif|webp|bmp|svg|avif|ico)$/i

/** Stands for a picture that is not there. */
export const missingImageDataUrl =
  'data:image/svg+xml;base64,' +
  btoa(
    '<svg xmlns="http://www.w3.org/2000/svg" width="160" height="120" viewBox="0 0 160 120">' +
      '<rect width="160" height="120" rx="8" fill="#f2f2ef"/>' +
      '<path d="M48 84l22-26 16 18 10-11 16 19z" fill="#c9c9c2"/><circle cx="104" cy="44" r="8" fill="#c9c9c2"/></svg>',
  )

const ON_MISSING =
  `this.onerror=null;this.src='${missingImageDataUrl}';` +
  `[this,this.closest('.file-md-image-preview')].forEach(e=>e&&e.setAttribute('data-file-md-image-missing','true'))`

/** The address of a local file, alone on its line. */
export class FileUriRule implements MarkdownBlockRule<FileMdItemToken> {
  isStandaloneFileUri(text: string): boolean {
    return FILE_URI.test(text)
  }

  parse(lines: readonly string[], index: number): ParsedBlock<FileMdItemToken> | undefined {
    const uri = lines[index] ?? ''
    if (!this.isStandaloneFileUri(uri)) return undefined
    const content = { uri, fileName: this.getFileName(uri) }
    return { token: { type: MarkdownBlockType.FileMdItem, text: uri, content }, index }
  }

  render({ content: { uri, fileName }, startLine = 0 }: FileMdItemToken): string {
    const address = escapeAttribute(uri)
    if (!this.isPreviewImageUri(uri))
      return `<div class="file-md-item" data-data="${address}">${escapeHtmlText(fileName)}</div>`
    return `<p data-start-line="${startLine}">${renderPicturePreview(uri, escapeHtmlText(fileName))}</p>`
  }

  serialize(element: DomElement): Written | undefined {
    const uri =
      dataOf(element, 'file-md-image-preview') ||
      dataOf(element, 'file-md-image') ||
      (element.classList.contains('file-md-item') && element.getAttribute('data-data'))
    return uri ? { text: `${uri}\n` } : undefined
  }

  getFileName(uri: string): string {
    const path = uri.replace(/#[^]*/, '').replace(/\?[^]*/, '')
    const name = path.split('/').findLast(Boolean) ?? ''
    if (!name) return uri
    try {
      return decodeURIComponent(name)
    } catch {
      return name // "100%.txt" is a name too
    }
  }

  isPreviewImageUri(uri: string): boolean {
    return PICTURE.test(this.getFileName(uri))
  }
}

/** A picture of this computer above its caption, which is text for HTML. */
export function renderPicturePreview(uri: string, caption: string): string {
  const [address, name] = [escapeAttribute(uri), quoteHtml(caption)]
  return (
    `<a class="file-md-image-preview" href="${address}" data-data="${address}" title="${name}">` +
    `<img class="file-md-image-preview__image" src="${address}" alt="${name}"` +
    ` data-data="${address}" onerror="${escapeAttribute(ON_MISSING)}"/>` +
    `<span class="file-md-image-preview__caption">${caption}</span></a>`
  )
}

function dataOf(element: DomElement, className: string): string | null | undefined {
  const holder = element.classList.contains(className) ? element : element.querySelector(`.${className}`)
  return holder?.getAttribute('data-data')
}
