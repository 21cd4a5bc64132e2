import type { BookFiles } from '../types.ts'
import { parseHtml } from './book_markup.ts'
import { resolveHref, resolvePath } from './epub_package.ts'

interface ChapterDocument {
  readonly title: string
  readonly markup: string
  readonly styles: readonly string[]
}

/** A chapter document with its pictures, links and style sheets named from the book's root. Nothing outside is named. */
export async function readChapterDocument(
  path: string,
  text: string,
  files: BookFiles,
  readSheet: (path: string) => Promise<string>,
): Promise<ChapterDocument> {
  const document = parseHtml(text)
  const styles = [...document.querySelectorAll('link[rel~="stylesheet" i][href], style')].map(async (element) => {
    if (element.localName === 'style') return scopeStyles(path, element.textContent, document.body, files)
    const sheet = resolvePath(path, element.getAttribute('href') ?? '')
    return sheet ? scopeStyles(sheet, await readSheet(sheet), document.body, files) : ''
  })
  for (const element of document.body.querySelectorAll('style, link, script, title, meta')) element.remove()
  for (const picture of document.body.querySelectorAll('img, image')) namePicture(picture, path, files)
  for (const link of document.body.querySelectorAll('a[href]')) {
    const target = resolveHref(path, link.getAttribute('href') ?? '')
    // it stays visible as a link of the book, and leads nowhere
    link.setAttribute('href', target === undefined ? '#' : `/${target}`)
  }
  const sheets = [...(await Promise.all(styles)), pageSize(document.body.style)]
  return { title: document.title.trim(), markup: document.body.innerHTML, styles: sheets }
}

function namePicture(picture: Element, path: string, files: BookFiles): void {
  for (const name of ['src', 'href', 'xlink:href']) {
    const address = picture.getAttribute(name)
    if (address === null || address.startsWith('data:')) continue
    const file = resolvePath(path, address)
    if (file) picture.setAttribute(name, files.address(file))
    else picture.removeAttribute(name)
  }
}

/**
 * The sheet as it holds for a chapter's tree, which has neither html nor body. Sizes in pixels and points follow the
 * reader's font size. Reading it once brings every rule into one spelling.
 */
function scopeStyles(path: string, text: string, body: HTMLElement, files: BookFiles): string {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(text)
  // "|" leads to a name space, which only the sheet knows: asked about such a selector, the browser throws
  const isOfBody = (rule: CSSRule) =>
    rule instanceof CSSStyleRule && !rule.selectorText.includes('|') && body.matches(rule.selectorText)
  return [...sheet.cssRules]
    .map((rule) => rule.cssText + (isOfBody(rule) ? pageSize((rule as CSSStyleRule).style) : ''))
    .join('\n')
    .replaceAll(/[^{}]+(?=\{)/g, (selectors) =>
      selectors.trimStart().startsWith('@')
        ? selectors
        : selectors.replaceAll(/(?<![\w.#-])(?:html|body|:root)(?![\w-])/g, '.book-body'),
    )
    .replaceAll(/font-size: ([\d.]+)(px|pt)\b/g, (_all, size: string, unit: string) => {
      const share = Number(size) / (unit === 'px' ? 16 : 12)
      return `font-size: calc(var(--renderer-font-size, 16px) * ${share.toFixed(3)})`
    })
    .replaceAll(/url\("((?:[^"\\]|\\.)*)"\)/g, (_all, address: string) => {
      if (address.startsWith('data:')) return `url("${address}")`
      const file = resolvePath(path, address)
      return file ? `url("${files.address(file).replaceAll('"', '%22')}")` : 'none'
    })
}

/** The reader resets the body. The pages of a picture book need its size where they scroll, and find it here. */
function pageSize({ width, height }: CSSStyleDeclaration): string {
  const sizes = Object.entries({ width, height }).filter(([, size]) => /^[\d.]+[a-z]+$/.test(size))
  return `.book-body { ${sizes.map(([name, size]) => `--page-${name}: ${size}`).join('; ')} }`
}
