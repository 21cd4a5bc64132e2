import DOMPurify from 'dompurify'

const WEB_ADDRESS = /^(?:https?|mailto|tel|strivo):/i
/** The editor's own pictures lie on the disk. */
const OWN_ADDRESS = /^(?:https?|mailto|tel|strivo|file):|^(?:[a-z]:)?[\\/](?![\\/])/i

/**
 * HTML from the clipboard, which any page or program can write there: nothing in it runs, and no task of it belongs to
 * a to-do.
 */
export function cleanPastedHtml(html: string, isOwn: boolean): DocumentFragment {
  const content = DOMPurify.sanitize(html, {
    RETURN_DOM_FRAGMENT: true,
    ALLOWED_URI_REGEXP: isOwn ? OWN_ADDRESS : WEB_ADDRESS,
    ADD_ATTR: ['contenteditable'],
    FORBID_ATTR: ['data-thing-id', 'data-start-line', 'id', ...(isOwn ? [] : ['data-mce-jmq-id'])],
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select', 'svg', 'math', 'audio', 'video'],
  })
  if (!content) return document.createDocumentFragment()
  for (const image of content.querySelectorAll('img:not([src])')) image.remove()
  return content
}

export function htmlOf(fragment: DocumentFragment): string {
  const holder = document.implementation.createHTMLDocument('').createElement('div')
  holder.append(fragment)
  return holder.innerHTML
}
