import DOMPurify from 'dompurify'

const SCHEMES = 'https?|mailto|tel|strivo'
/** The cleaner holds every value against this, numbers and words too, so all that names no scheme passes. */
const values = (schemes: string) => new RegExp(`^(?:(?:${schemes}):|[^a-z]|[a-z+.-]+(?:[^a-z+.:-]|$))`, 'i')
const FOREIGN_VALUES = values(SCHEMES)
/** The editor's own pictures lie on the disk. */
const OWN_VALUES = values(`${SCHEMES}|file|[a-z]`)
const WEB_ADDRESS = new RegExp(`^(?:${SCHEMES}):`, 'i')

/**
 * HTML from the clipboard, which any page or program can write there: nothing in it runs, and no task of it belongs to
 * a to-do.
 */
export function cleanPastedHtml(html: string, isOwn: boolean): DocumentFragment {
  const content = DOMPurify.sanitize(html, {
    RETURN_DOM_FRAGMENT: true,
    ALLOWED_URI_REGEXP: isOwn ? OWN_VALUES : FOREIGN_VALUES,
    ADD_ATTR: ['contenteditable'],
    FORBID_ATTR: ['data-thing-id', 'data-start-line', 'id', ...(isOwn ? [] : ['data-mce-jmq-id'])],
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select', 'svg', 'math', 'audio', 'video'],
  })
  if (!content) return document.createDocumentFragment()
  // An address without a scheme would mean a file beside the program's own pages.
  if (!isOwn) {
    for (const link of content.querySelectorAll('a'))
      if (!WEB_ADDRESS.test(link.getAttribute('href') ?? '')) link.removeAttribute('href')
    for (const image of content.querySelectorAll('img'))
      if (!/^(?:https?:|data:image\/)/i.test(image.getAttribute('src') ?? '')) image.remove()
  }
  for (const image of content.querySelectorAll('img:not([src])')) image.remove()
  return content
}

export function htmlOf(fragment: DocumentFragment): string {
  const holder = document.implementation.createHTMLDocument('').createElement('div')
  holder.append(fragment)
  return holder.innerHTML
}
