import { Parser } from 'htmlparser2'
import { isBareName } from '../../../../base/outside_names.ts'

/** A version's text as a tree of what may be shown: nothing in it runs, leads anywhere or names a file. */

export interface SafeNode {
  /** Empty for text. */
  readonly tag: string
  readonly attributes: Attributes
  readonly children: readonly SafeNode[]
  readonly text: string
  readonly html: string
  /** Equal for equal content and formatting, among the trees of one `Comparison`. */
  readonly signature: number
  readonly hasImage: boolean
}

export type Attributes = Readonly<Record<string, string>>

/** What the two sides of one comparison share. */
export interface Comparison {
  /** Equal numbers for equal texts, so that comparing two nodes costs the same however deep they are. */
  numberOf(text: string): number
  /** Lets the window draw if that is due. Rejects when the result is no longer wanted. */
  pause(): Promise<void>
}

const setOf = (names: string) => new Set(names.split(' '))
const TAGS = setOf(
  'p div span br hr strong b em i u s del ins ul ol li blockquote h1 h2 h3 h4 h5 h6 table thead tbody tr th td img a code pre',
)
const DROPPED_WHOLE = setOf('script style iframe object embed audio video source link')
const ATTRIBUTES = setOf(
  'class style src alt title colspan rowspan width height start value type reversed ' +
    'data-mce-type data-done data-mce-status data-mce-checked data-mce-jmq-id',
)
const STYLES = setOf(
  'color background-color font-size font-weight font-style text-decoration text-align width height max-width',
)
const OBJECT_NAME = 'data-mce-jmq-id'
const CHUNK_LENGTH = 16_384
/** Browsers draw nothing deeper, and the parser's time grows with the square of the depth. */
const MAX_DEPTH = 400

interface OpenElement {
  readonly tag: string
  readonly attributes: Attributes
  readonly children: SafeNode[]
  readonly isDropped: boolean
}

/** With `currentNoteId`, the note's own pictures are taken from its files. `isCut`: the rest is nested too deeply. */
export async function sanitizeHistoryHtml(html: string, comparison: Comparison, currentNoteId?: string) {
  const body: OpenElement = { tag: 'body', attributes: {}, children: [], isDropped: false }
  const open: OpenElement[] = []
  let text = ''
  let isCut = false

  function endText(): OpenElement {
    const parent = open.at(-1) ?? body
    if (text && !parent.isDropped) parent.children.push(textNode(text, comparison))
    text = ''
    return parent
  }
  function close(): void {
    const { tag, attributes, children, isDropped } = endText()
    open.pop()
    if (isDropped || !TAGS.has(tag)) return
    const parent = open.at(-1) ?? body
    parent.children.push(safeElement(tag, safeAttributes(tag, attributes, currentNoteId), children, comparison))
  }
  const parser = new Parser({
    ontext: (piece) => (text += piece),
    onclosetag: close,
    onopentag(tag, attributes) {
      const parent = endText()
      // the children of an unknown element take its place
      const children = TAGS.has(tag) ? [] : parent.children
      open.push({ tag, attributes, children, isDropped: parent.isDropped || DROPPED_WHOLE.has(tag) })
      isCut ||= open.length > MAX_DEPTH
      if (isCut) parser.pause()
    },
  })
  for (let start = 0; start < html.length; start += CHUNK_LENGTH) {
    parser.write(html.slice(start, start + CHUNK_LENGTH))
    if (isCut) break
    await comparison.pause()
  }
  if (!isCut) parser.end()
  while (open.length) close()
  endText()
  return { nodes: body.children, isCut }
}

const ESCAPES: Attributes = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
export const escapeText = (text: string): string => text.replace(/[&<>"']/g, (sign) => ESCAPES[sign] ?? sign)

export function writeElement(tag: string, attributes: Attributes, content: string): string {
  const written = Object.entries(attributes).map(([name, value]) => ` ${name}="${escapeText(value)}"`)
  const start = `<${tag}${written.join('')}>`
  return /^(?:br|hr|img)$/.test(tag) ? start : `${start}${content}</${tag}>`
}

/** Sorted. The address of a note's own picture differs between versions, so its name stands for it. */
export function attributeKey(attributes: Attributes, ignored = ''): string {
  const names = Object.keys(attributes).filter(
    (name) => name !== ignored && !(name === 'src' && attributes[OBJECT_NAME]),
  )
  return names.length ? JSON.stringify(names.toSorted().map((name) => [name, attributes[name]])) : ''
}

function textNode(text: string, comparison: Comparison): SafeNode {
  const signature = comparison.numberOf(`#text:${text}`)
  return { tag: '', attributes: {}, children: [], text, html: escapeText(text), signature, hasImage: false }
}

function safeElement(tag: string, attributes: Attributes, children: SafeNode[], comparison: Comparison): SafeNode {
  if (tag === 'img' && !attributes['src']) {
    const notice = textNode('[本地图片暂不可预览]', comparison)
    return safeElement('span', { 'data-history-image-missing': 'true' }, [notice], comparison)
  }
  const signature = comparison.numberOf(
    `${tag}${attributeKey(attributes)}(${children.map((one) => one.signature).join()})`,
  )
  // "+" links the strings; `join` would copy the whole text again at every level
  const text = children.reduce((all, child) => all + child.text, '')
  const content = children.reduce((all, child) => all + child.html, '')
  const hasImage = tag === 'img' || children.some((child) => child.hasImage)
  // an item that only holds a deeper list has no marker of its own
  const held = children.filter((one) => one.tag || one.text.trim())
  const isHolder = tag === 'li' && held.length > 0 && held.every((one) => one.tag === 'ul' || one.tag === 'ol')
  const shown = isHolder ? { ...attributes, class: 'history-list-holder' } : attributes
  return { tag, attributes: shown, children, text, html: writeElement(tag, shown, content), signature, hasImage }
}

function safeAttributes(tag: string, given: Attributes, currentNoteId: string | undefined): Attributes {
  const kept = Object.entries(given).filter(([name]) => ATTRIBUTES.has(name))
  const { style = '', src = '', ...others } = Object.fromEntries(kept)
  const safeStyle = style && filterStyle(style)
  return {
    ...others,
    ...(safeStyle && { style: safeStyle }),
    ...(tag === 'img' && { src: pictureAddress(src, others[OBJECT_NAME], currentNoteId) }),
    ...(tag === 'a' && { 'aria-disabled': 'true' }),
  }
}

function filterStyle(style: string): string {
  const kept = style.split(';').flatMap((declaration) => {
    const [name = '', ...rest] = declaration.split(':')
    const [property, value] = [name.trim().toLowerCase(), rest.join(':').replace(/[<>]/g, '').trim()]
    return value && STYLES.has(property) ? `${property}:${value}` : []
  })
  return kept.join(';')
}

/** One of the addresses that the main process serves, or none. */
function pictureAddress(src: string, objectName: string | undefined, noteId: string | undefined): string {
  const encode = (text: string) => encodeURIComponent(text.toWellFormed())
  if (noteId && objectName && isBareName(objectName))
    return `strivo-current-note-resource://image?noteId=${encode(noteId)}&objectName=${encode(objectName)}`
  if (/^https?:\/\//i.test(src)) return `strivo-history-remote://image?url=${encode(src)}`
  return /^strivo-(?:history|current-note)-resource:/i.test(src) ? src : ''
}
