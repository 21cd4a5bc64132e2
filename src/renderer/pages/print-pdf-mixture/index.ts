/** Pages of a mixture note, as the exporter of the main process prints them, or one whose picture it takes. */
import { errorMessage } from '../../../base/error_message.ts'
import { LONGEST_SHEET_PX } from '../../../base/note_export/print_jobs.ts'
import '../../shared/theme/tokens.css'
import { drawMixturePage } from './draw_mixture_page.ts'

declare global {
  interface Window {
    /** True once everything on the page is drawn; the exporter waits for it. */
    ready: boolean
    /** Why the page cannot be shown. The exporter ends with it, since an empty page would pass for the note. */
    exportError?: string
    /** How many pictures are nowhere to be had; the exporter adds those that were not drawn. */
    missingPictures?: number
  }
}

window.ready = false
window.addEventListener('queryParamsReady', start, { once: true })

function start({ detail }: Event & { detail?: unknown }): void {
  draw(parameters(detail)).then(
    () => (window.ready = true),
    (error: unknown) => {
      shell.logger.error('获取笔记详情失败', error)
      window.exportError = errorMessage(error) || '笔记解析失败-1'
    },
  )
}

async function draw({ sheets, ...wanted }: ReturnType<typeof parameters>): Promise<void> {
  if (!sheets) return drawMixturePage({ ...wanted, id: 'mixture-detail-wrap' })
  document.getElementById('mixture-detail-wrap')?.remove()
  for (const [place, sheet] of sheets.split(',').entries()) {
    const [pageIndex = 0, pageId, tiles = 0] = sheet.split('.').map((part) => (part ? Number(part) : undefined))
    const box = document.body.appendChild(document.createElement('div'))
    box.id = `sheet-${place}`
    box.style.width = `${wanted.pageWidth}px`
    await drawMixturePage({ ...wanted, id: box.id, pageIndex, pageId })
    sizeSheet(box, wanted.pageWidth, tiles)
  }
}

/** One sheet for each page, as wide as is wanted and as high as its tiles and its text. A very long page goes on on others. */
function sizeSheet(box: HTMLElement, width: number, tiles: number): void {
  const { id } = box
  const text = box.querySelector('.text-layer')?.getBoundingClientRect().bottom ?? 0
  const height = Math.max(width * tiles, Math.ceil(text - box.getBoundingClientRect().top))
  const style = document.head.appendChild(document.createElement('style'))
  style.textContent = `
    @page ${id} { size: ${width}px ${Math.min(height + 1, LONGEST_SHEET_PX)}px; margin: 0; }
    #${id} { page: ${id}; height: ${height}px; overflow: hidden; }
    #${id} .fusion-scroll-container { overflow: visible; }`
  // sheets end where the page does before it is transformed
  if (height >= LONGEST_SHEET_PX)
    style.textContent += `#${id} .page-container { transform: none !important; zoom: var(--scale); }`
  else style.textContent += `#${id} { break-inside: avoid; }`
}

/** What the exporter hands over comes before the address; an empty text counts only as a width. */
function parameters(detail: unknown) {
  const query = new URLSearchParams(location.search)
  const given = (typeof detail === 'object' && detail !== null ? detail : {}) as Record<string, string | undefined>
  const text = (name: string) => given[name] || query.get(name) || ''
  return {
    /** "index.id.tiles" of each page, joined by commas. */
    sheets: text('sheets'),
    noteId: text('noteId'),
    pageIndex: Number(text('pageIndex')),
    pageId: text('pageId') ? Number(text('pageId')) : undefined,
    language: text('lang'),
    pageWidth: Number(given['pageWidth'] ?? query.get('pageWidth')),
    isFixed: query.get('captureMode') === 'fixed',
  }
}
