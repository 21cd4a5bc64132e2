import type { NoteEditor } from '../types.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import { pageToMarkdown } from '../model/markdown.ts'
import { keepTableRows } from '../model/nesting.ts'
import { dropDuplicateWrappers, moveImagesOut, normaliseStoredHtml } from '../model/normalise.ts'
import { PENDING_PICTURE } from './pending_pictures.ts'

/** Carries `data-mce-type` through saving, where the core drops it. */
const KEPT_TYPE = 'data-jmq-type'

/** Makes the schema of the profile and the stored form of notes hold on loading and saving. */
export function setupStoredForm(editor: NoteEditor, profile: EditorProfile): void {
  allowExtraAttributes(editor)

  editor.on('BeforeSetContent', (event) => {
    if (event.format === 'raw' || !event.content) return
    const body = new DOMParser().parseFromString(`<!DOCTYPE html><body>${event.content}</body>`, 'text/html').body
    if (event.selection) {
      keepTableRows(body)
      dropDuplicateWrappers(body)
      moveImagesOut(body)
    } else {
      normaliseStoredHtml(body)
    }
    event.content = body.innerHTML
  })

  // Of foreign HTML nothing may be left; there is always a line to write on.
  editor.on('SetContent', () => {
    const body = editor.getBody()
    if (!body.firstElementChild) body.append(editor.dom.create('p', {}, '<br data-mce-bogus="1">'))
  })

  editor.on('PreProcess', ({ node, selection }) => {
    if (profile.kind === 'rich')
      for (const temporary of node.querySelectorAll('[data-temp="false"]')) temporary.remove()
    for (const element of node.querySelectorAll('[data-mce-bogus="all"]')) element.remove()
    if (!selection) for (const picture of node.querySelectorAll(PENDING_PICTURE)) picture.remove()
    for (const item of node.querySelectorAll('[data-mce-enter-created]')) item.removeAttribute('data-mce-enter-created')
    dropCaretSpaces(node)
    for (const element of node.querySelectorAll('[data-mce-type]')) {
      const type = element.getAttribute('data-mce-type')
      if (!type || type === 'bookmark' || type === 'format-caret') continue
      element.removeAttribute('data-mce-type')
      element.setAttribute(KEPT_TYPE, type)
    }
    if (!selection) normaliseStoredHtml(node)
  })

  if (profile.kind === 'pageText') {
    leaveOutNumbers(editor)
    offerMarkdown(editor)
  }
  editor.on('PreInit', () => {
    setEmptyRules(editor)
    editor.serializer.addAttributeFilter(KEPT_TYPE, (nodes) => {
      for (const node of nodes) {
        const type = node.attr(KEPT_TYPE)
        if (type) node.attr('data-mce-type', type)
        node.attr(KEPT_TYPE, null)
      }
    })
  })
}

/** Zero-width spaces in numbered items, or alone, only hold a place for the caret and are no part of the note. */
function dropCaretSpaces(root: Element) {
  if (!root.textContent.includes('\u200B')) return
  const text = root.ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  while (text.nextNode()) {
    const node = text.currentNode as Text
    if (node.data === '\u200B' || node.parentElement?.closest('ol li')) node.data = node.data.replaceAll('\u200B', '')
  }
}

/** The content format "markdown" of page texts. */
function offerMarkdown(editor: NoteEditor) {
  const getContent = editor.getContent.bind(editor) as (args?: { format?: string }) => string
  const withMarkdown = (args?: { format?: string }) =>
    args?.format === 'markdown' ? pageToMarkdown(getContent()) : getContent(args)
  editor.getContent = withMarkdown as typeof editor.getContent
}

/** On the desktop the plain text of a page leaves out what is drawn beside its lines. */
function leaveOutNumbers(editor: NoteEditor) {
  let hidden: HTMLStyleElement | undefined
  editor.on('BeforeGetContent', ({ format }) => {
    if (format !== 'text' || window.deviceType !== 'electron') return
    hidden = editor.getDoc().createElement('style')
    hidden.textContent = '.samp-group { display: none !important }'
    editor.getDoc().head.append(hidden)
  })
  editor.on('GetContent', () => {
    hidden?.remove()
    hidden = undefined
  })
}

/** Folds `valid_attrs` into the element rules, the only place where the core looks for attributes. */
function allowExtraAttributes(editor: NoteEditor) {
  editor.options.register('valid_attrs', { processor: 'object', default: {} })
  const extra: Record<string, string> = editor.options.get('valid_attrs')
  const bars = (names: string) => names.split(',').join('|')
  const rules: string = editor.options.get('valid_elements') ?? ''
  const widened = rules.replace(/(^|,)([a-z][a-z0-9]*)(?:\[([^\]]*)\])?(?=,|$)/g, (_rule, comma, name, attributes) => {
    const all = [attributes, extra[name] && bars(extra[name])].filter(Boolean).join('|')
    return all ? `${comma}${name}[${all}]` : `${comma}${name}`
  })
  editor.options.set('valid_elements', extra['*'] ? `@[${bars(extra['*'])}],${widened}` : widened)
}

/** A schema given as text leaves open what happens to empty elements; these are the core's own defaults. */
function setEmptyRules(editor: NoteEditor) {
  const each = (
    names: string,
    change: (rule: NonNullable<ReturnType<typeof editor.schema.getElementRule>>) => void,
  ) => {
    for (const name of names.split(' ')) {
      const rule = editor.schema.getElementRule(name)
      if (rule) change(rule)
    }
  }
  each('p div h1 h2 h3 h4 h5 h6 li td th caption', (rule) => (rule.paddEmpty = true))
  each('strong b em i u s del strike span ol ul a table tbody', (rule) => (rule.removeEmpty = true))
  each('strong b em i u s del strike span', (rule) => {
    if (editor.options.get('format_empty_lines')) rule.paddInEmptyBlock = true
  })
  each('span', (rule) => (rule.removeEmptyAttrs = true))
}
