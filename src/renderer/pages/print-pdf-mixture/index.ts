/** One page of a mixture note, as the exporter of the main process prints it or takes its picture. */
import { errorMessage } from '../../../base/error_message.ts'
import '../../shared/theme/tokens.css'
import { drawMixturePage } from './draw_mixture_page.ts'

declare global {
  interface Window {
    /** True once everything on the page is drawn; the exporter waits for it. */
    ready: boolean
    /** Why the page cannot be shown. The exporter ends with it, since an empty page would pass for the note. */
    exportError?: string
  }
}

window.ready = false
window.addEventListener('queryParamsReady', start, { once: true })

function start({ detail }: Event & { detail?: unknown }): void {
  drawMixturePage(parameters(detail)).then(
    () => (window.ready = true),
    (error: unknown) => {
      shell.logger.error('获取笔记详情失败', error)
      window.exportError = errorMessage(error) || '笔记解析失败-1'
    },
  )
}

/** What the exporter hands over comes before the address; an empty text counts only as a width. */
function parameters(detail: unknown) {
  const query = new URLSearchParams(location.search)
  const given = (typeof detail === 'object' && detail !== null ? detail : {}) as Record<string, string | undefined>
  const text = (name: string) => given[name] || query.get(name) || ''
  return {
    noteId: text('noteId'),
    pageIndex: Number(text('pageIndex')),
    pageId: text('pageId') ? Number(text('pageId')) : undefined,
    language: text('lang'),
    pageWidth: Number(given['pageWidth'] ?? query.get('pageWidth')),
    isFixed: query.get('captureMode') === 'fixed',
  }
}
