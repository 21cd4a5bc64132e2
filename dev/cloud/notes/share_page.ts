/*
 * Builds the HTML body of a shared note as one self-contained text. `sharedPage` adds style and
 * title, and `bodyOf` picks the rendering by note type. The renderers fetch files through the
 * note's own `file` function and embed them as data addresses. Parts are loaded concurrently but
 * joined in their given order, and a picture or sound that the cloud lacks leaves nothing in the
 * page.
 */
import { NOTE_TYPE } from '../../../src/base/constants.ts'
import { fieldsOf, isRecord } from '../../../src/base/is_record.ts'
import { roleSeparation } from '../../../src/base/role_separation.ts'
import { htmlOfPage } from '../../../src/note_format/page_text/page_html.ts'

/** What a link shows of each kind of note. Pictures and sound stand in the page, so they need no address of their own. */

export interface SharedNote {
  readonly type: string
  readonly content: unknown
  /** Of a recording: the parts and the handwritten pages that were chosen. Undefined for all. */
  readonly modules?: readonly string[] | undefined
  /**
   * Positions in the recording's page list, counted from 0.
   */
  readonly pages?: readonly number[] | undefined
  /** One of the note's files; nothing when the cloud does not have it. */
  file(name: unknown): Promise<Buffer | undefined>
}

type Fields = Readonly<Record<string, unknown>>

const STYLE = `<style>main{max-width:720px;margin:40px auto;padding:0 20px;text-align:left;font:16px/1.8 sans-serif;color:#1f232a}
img,audio{max-width:100%}section{margin:24px 0}section>img{border:1px solid #d5d8d5}td,th{border:1px solid #d5d8d5}
table{border-collapse:collapse}h4{margin:16px 0 0;color:#575b62}li>img{height:40px;vertical-align:middle}</style>`

export async function sharedPage(title: string, note: SharedNote): Promise<string> {
  return `${STYLE}<main><h1>${escapeHtml(title)}</h1>${await bodyOf(note, fieldsOf(note.content))}</main>`
}

async function bodyOf(note: SharedNote, content: Fields): Promise<string> {
  if (note.type === NOTE_TYPE.RICH) return richText(note, textOf(content.html))
  if (note.type === NOTE_TYPE.RECORD) return recording(note, content)
  if (note.type === NOTE_TYPE.MIND)
    return `<ul>${branch(await json(note, fieldsOf(content.src)['mind_map.json']))}</ul>`
  // Types not handled above are made of pages; after them come the sound and its transcript for
  // the whole note.
  const pageOf = note.type === NOTE_TYPE.MIXTURE ? mixturePage : handwrittenPage
  const pages = await all(listOf(content.pages), async (page) => `<section>${await pageOf(note, page)}</section>`)
  const audioSrc = fieldsOf(content.audioSrc)
  const words = fieldsOf(await json(note, audioSrc['audio.json'])).recordFragmentList
  return pages + (await sound(note, audioSrc['audio.opus'])) + transcript(words)
}

async function richText(note: SharedNote, html: string): Promise<string> {
  // The capturing group makes `split` keep the tags: "a<img x>b" becomes "a", "<img x>" and "b",
  // so joining the pieces restores the text around the pictures.
  return all(html.split(/(<img\b[^>]*>)/i), async (piece) => {
    // Only an image that names a stored file is replaced, as a whole tag; other pieces pass
    // unchanged. If that file is missing, the image disappears.
    const name = /^<img\b[^>]*\sdata-mce-jmq-id="([^"]+)"/i.exec(piece)?.[1]
    return name ? picture(note, name) : piece
  })
}

async function recording(note: SharedNote, { record, audio, text, summaryContent }: Fields): Promise<string> {
  // No list of modules means that everything is shown, whereas an empty list shows none of them.
  const has = (module: string) => note.modules?.includes(module) ?? true
  // Filters by position: pages [0, 2] keep the first and the third.
  const pages = listOf(fieldsOf(record).pageList).filter((_page, index) => note.pages?.includes(index) ?? true)
  // Each summary is chosen singly, with its `tabId` standing among the module names.
  const summaries = listOf(fieldsOf(summaryContent).aiMapData).filter(({ tabId }) => has(String(tabId)))
  // `content` is tried as a file name first; when no such file exists, the text itself is shown.
  const summary = async ({ title, content }: Fields) =>
    `<h2>${escapeHtml(textOf(title))}</h2>${(await note.file(content))?.toString() ?? textOf(content)}`
  return [
    has('audio') ? await sound(note, fieldsOf(audio).audioPath) : '',
    has('trans') ? transcript(await json(note, fieldsOf(text).onlineTransferTextPath)) : '',
    has('handwrite')
      ? await all(pages, async ({ pngPath }) => `<section>${await picture(note, pngPath)}</section>`)
      : '',
    await all(summaries, summary),
  ].join('')
}

function handwrittenPage(note: SharedNote, { blocks }: Fields): Promise<string> {
  return all(listOf(blocks), async (block) => {
    const src = fieldsOf(block.src)
    // Blocks of type 2 show their text file. Other blocks show the background, then the image,
    // then their sound.
    if (Number(block.type) === 2) return `<p>${(await note.file(src['transfer.txt']))?.toString() ?? ''}</p>`
    const pictures = await all([src['background_image.png'], src['image.png']], (name) => picture(note, name))
    return `<div>${pictures}${await sound(note, src['audio.opus'])}</div>`
  })
}

/** The typed text, then the pictures and the handwriting. */
async function mixturePage(note: SharedNote, { src, attachmentSrc, hwSrc }: Fields): Promise<string> {
  const text = (await note.file(fieldsOf(src)['page.bin']))?.toString() ?? ''
  // Drops paragraphs that hold just an image or a line break, since the page's pictures are added
  // from its files below.
  const typed = htmlOfPage(text).replace(/<p[^>]*>(?:<img[^>]*>|<br>)<\/p>/g, '')
  // Where both lists use the same key, the entry of `hwSrc` wins. The key's ending tells whether
  // it is a picture, and the value is the name to fetch.
  const files = Object.entries({ ...fieldsOf(attachmentSrc), ...fieldsOf(hwSrc) })
  const pictures = files.filter(([key]) => /\.(?:png|jpe?g|gif|webp)$/i.test(key))
  return typed + (await all(pictures, ([, name]) => picture(note, name)))
}

/**
 * Renders a node and, by recursion, the nodes below it. A node "A" with one child "B" gives
 * `<li>A<ul><li>B</li></ul></li>`; a leaf gets no inner list. An empty `text` falls back to
 * `_oldText`.
 */
function branch(node: unknown): string {
  const { data, children } = fieldsOf(node)
  const { text, _oldText: recognised } = fieldsOf(data)
  const below = listOf(children).map(branch).join('')
  return `<li>${escapeHtml(textOf(text) || textOf(recognised))}${below && `<ul>${below}</ul>`}</li>`
}

function transcript(items: unknown): string {
  const pieces = listOf(items).map(({ type, content, p }) => {
    const words = escapeHtml(textOf(content))
    // Role names become headings, and a piece with `p` equal to 1 starts a paragraph. That
    // paragraph is left open so the following pieces join it; HTML closes it at the next
    // paragraph, heading or section end.
    return roleSeparation.isRoleName(Number(type) || 0) ? `<h4>${words}</h4>` : p === 1 ? `<p>${words}` : words
  })
  return pieces.length ? `<section>${pieces.join('')}</section>` : ''
}

async function picture(note: SharedNote, name: unknown): Promise<string> {
  const bytes = await note.file(name)
  // browsers tell the kinds of picture apart by their bytes
  return bytes ? `<img alt="" src="data:image/png;base64,${bytes.toString('base64')}">` : ''
}

async function sound(note: SharedNote, name: unknown): Promise<string> {
  const bytes = await note.file(name)
  return bytes ? `<audio controls src="data:audio/ogg;base64,${bytes.toString('base64')}"></audio>` : ''
}

async function json(note: SharedNote, name: unknown): Promise<unknown> {
  // A missing or empty file yields null instead of a parse error; text that is not JSON still
  // throws.
  return JSON.parse((await note.file(name))?.toString() || 'null')
}

const all = async <T>(items: readonly T[], html: (item: T) => Promise<string>) =>
  (await Promise.all(items.map(html))).join('')
/**
 * Anything but a list becomes an empty one, and elements that are not records are dropped, so
 * renderers can read fields without checks.
 */
const listOf = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isRecord) : [])
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
/**
 * The ampersand goes first, or the one in "&lt;" would be escaped again. Quotes stay as they are,
 * so the result suits text between tags, not attribute values.
 */
export const escapeHtml = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
