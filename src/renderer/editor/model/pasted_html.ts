import { HtmlCleaner } from '../../shared/html/clean_html.ts'

const WEB_ADDRESS = /^(?:https?|mailto|tel|strivo):/i
const cleanerWithout = (...attributes: string[]) =>
  new HtmlCleaner({
    moreAttributes: ['contenteditable'],
    withoutAttributes: ['data-thing-id', 'data-start-line', ...attributes],
  })
const ownCleaner = cleanerWithout()
const foreignCleaner = cleanerWithout('data-mce-jmq-id')

/**
 * HTML from the clipboard, which any page or program can write there: nothing in it runs, and no task of it belongs to
 * a to-do.
 */
export function cleanPastedHtml(html: string, isOwn: boolean): DocumentFragment {
  // The editor's own pictures lie on the disk; `adoptPictures` judges them.
  const content = isOwn ? ownCleaner.fragment(html, { allowsFile: () => true }) : foreignCleaner.fragment(html)
  if (!isOwn) {
    for (const link of content.querySelectorAll('a'))
      if (!WEB_ADDRESS.test(link.getAttribute('href') ?? '')) link.removeAttribute('href')
    for (const image of content.querySelectorAll('img'))
      if (!/^(?:https?:|data:image\/)/i.test(image.getAttribute('src') ?? '')) image.remove()
  }
  for (const image of content.querySelectorAll('img:not([src])')) image.remove()
  return content
}
