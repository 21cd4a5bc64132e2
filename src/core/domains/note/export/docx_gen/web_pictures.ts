import { NoteHistoryRemoteImageLoader } from '../../../../../base/node/note_history/remote_image_loader.ts'
import { limitConcurrency } from '../../../../../base/async.ts'
import { LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { type HtmlElement, parseHtml } from './html_tree.ts'
import type { WebPictures } from './pictures.ts'

const AT_ONCE = 6
const WEB_PICTURE = /<img\b[^>]*\ssrc\s*=\s*["']?\s*(?:https?|data):/i

/**
 * The pictures that a text holds itself, and those that it takes from the web if they may load. Those that cannot be had
 * are not in the answer.
 */
export async function fetchWebPictures(html: unknown, mayLoad: boolean): Promise<WebPictures> {
  const found = new Map<string, Uint8Array>()
  if (typeof html !== 'string' || !WEB_PICTURE.test(html)) return found
  const loader = new NoteHistoryRemoteImageLoader()
  await limitConcurrency(new Set(sourcesIn(parseHtml(html))), AT_ONCE, async (source) => {
    const [, content] = /^data:image\/[^,]*;base64,(.*)$/is.exec(source) ?? []
    if (!content && !mayLoad) return
    try {
      found.set(source, content ? Buffer.from(content, 'base64') : (await loader.load(source)).bytes)
    } catch (error) {
      LOG_WRN('[export_helper] a picture of a web page was not fetched', error)
    }
  })
  return found
}

function sourcesIn({ tag, attributes, children }: HtmlElement): string[] {
  const source = attributes['src']?.trim()
  if (tag === 'img' && source && /^(?:https?|data):/i.test(source)) return [source]
  return children.flatMap((child) => (typeof child === 'string' ? [] : sourcesIn(child)))
}
