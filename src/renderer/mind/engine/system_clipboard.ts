/*
 * Moves text, map nodes and pictures between the system clipboard and the engine. Reading gathers
 * all three forms at once and leaves the choice to the caller; a picture it returns can then be
 * turned into a data URL with its size in pixels. Markup is parsed in a separate document and
 * reduced to text.
 */
import { decodeClipboardHtml } from '../data/clipboard_text.ts'
import type { MindMapNode } from '../data/mind_map_node.ts'
import { loadImage } from './pictures.ts'

export type SystemClipboard = Pick<Clipboard, 'read' | 'write' | 'writeText'>

export interface ClipboardReading {
  readonly plainText: string
  /** When a map wrote the HTML. */
  readonly nodes?: MindMapNode[]
  readonly picture?: Blob
}

/** Plain text is preferred: the HTML of other programs has lost its lines and indents once the markup is gone. */
export async function readClipboardText(clipboard: SystemClipboard): Promise<ClipboardReading> {
  const items = await clipboard.read()
  const blobOf = async (type: string) => items.find((item) => item.types.includes(type))?.getType(type)
  const [text, html, picture] = await Promise.all(['text/plain', 'text/html', 'image/png'].map(blobOf))
  const markup = (await html?.text()) ?? ''
  const nodes = decodeClipboardHtml(markup)
  // An empty text counts as missing. The markup's text then steps in, unless it held nodes, whose
  // plain text stays empty.
  return { plainText: (await text?.text()) || (nodes ? '' : toSafeText(markup)), nodes, picture }
}

export function writeClipboard(
  clipboard: SystemClipboard,
  { text, html }: { text: string; html: string },
): Promise<void> {
  return clipboard.write([new ClipboardItem({ 'text/html': html, 'text/plain': text })])
}

export async function loadPastedPicture(picture: Blob): Promise<{ url: string; width: number; height: number }> {
  const url = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(typeof reader.result === 'string' ? reader.result : ''))
    reader.addEventListener('error', () => reject(new Error('the picture was not read')))
    reader.readAsDataURL(picture)
  })
  // Decoding the picture yields its size, and rejects when the data is no picture that the browser
  // can show.
  const { width, height } = await loadImage(url)
  return { url, width, height }
}

function toSafeText(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const unseen of body.querySelectorAll('script, style')) unseen.remove()
  // textContent knows no line breaks, so '<p>a</p><p>b</p>' would become 'ab'; with these it is
  // 'a' and 'b' on lines of their own.
  for (const block of body.querySelectorAll('br, p, div, li, tr, h1, h2, h3, h4, h5, h6')) block.after('\n')
  return (body.querySelector('pre') ?? body).textContent
}
