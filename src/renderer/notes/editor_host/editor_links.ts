import type { MainNotices } from '../../../base/page_notices.ts'
import { currentRichEditorSession, currentRichEditorSource, type RichEditorSession } from './rich_editor_session.ts'

const INNER_LINK = /^strivo:\/\/(note|schedule|thing)\/([^/?#]+)/i

type LinkKind = 'note' | 'schedule' | 'thing'

interface InnerLink {
  readonly source: string
  readonly session: RichEditorSession | undefined
  readonly href: string
  readonly target: LinkKind
  readonly id: string
}

let beforeInnerLink: ((link: InnerLink) => Promise<unknown>) | undefined

/** Lets the editor's owner save before a link navigates to another item. */
export function setInnerLinkHandler(handler: typeof beforeInnerLink): void {
  beforeInnerLink = handler
}

/** The link around an element, or nothing. */
export const linkElementOf = (element: unknown): HTMLAnchorElement | undefined =>
  // elements of the editor's frame are of another window's classes
  (element as Element | undefined)?.closest?.('a') ?? undefined

/** Links into the program open here, any other one outside. */
export async function openEditorLink(link: string): Promise<void> {
  const href = link.trim()
  if (!href) return
  const [, kind = '', rawId = ''] = INNER_LINK.exec(href) ?? []
  const id = decode(rawId)
  if (!id) return shell.openExternal(href)
  const target = kind.toLowerCase() as LinkKind
  const source = currentRichEditorSource()
  try {
    await beforeInnerLink?.({ source, session: currentRichEditorSession(), href, target, id })
  } catch (error) {
    return shell.logger.error('打开编辑器内链前保存当前编辑器内容失败', href, error)
  }
  const event: keyof MainNotices = `open-${target}__detail`
  const source_page = source === 'mentra-note-workspace' ? 'tessary' : 'note_detail'
  shell.send('notify_main', { event, data: { id, source_page } })
}

function decode(id: string): string {
  try {
    return decodeURIComponent(id)
  } catch {
    return id // written by hand
  }
}
