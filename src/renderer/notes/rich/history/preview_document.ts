import { delay } from '../../../../base/async.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import { renderDocumentDiff, written } from './document_diff.ts'
import { renderInlineDiff } from './inline_diff.ts'
import style from './preview_document.css?raw'
import { type Comparison, escapeText, sanitizeHistoryHtml } from './safe_tree.ts'

const policy = (webPictures: string) =>
  `default-src 'none'; img-src ${webPictures} strivo-history-resource: strivo-current-note-resource:; ` +
  "style-src 'unsafe-inline'; script-src 'none';"
const SLICE_MS = 25
/** The frame is laid out on the window's thread, which more than this would hold for seconds. */
const MAX_SHOWN_TAGS = 24_000
const MAX_SHOWN_LENGTH = 1_500_000
const CUT_NOTICE = '内容很长，这里只显示前面的部分；恢复和创建新笔记会用到全部内容。'

interface PreviewOptions {
  /** Set when the selected state is this note's present content. */
  readonly currentNoteId?: string | undefined
  readonly isDark?: boolean
  /** While the note's own are not to load. */
  readonly hidesWebPictures?: boolean
  readonly signal?: AbortSignal
}

export function isRichPayload(payload: unknown): payload is RichNoteHistoryPayload {
  const { title, html, extContent } = fieldsOf(payload)
  return [title, html, extContent].every((field) => typeof field === 'string')
}

/** A document for a sandboxed frame: `selected`, marked where it differs from `baseline`. Made in slices. */
export async function buildHistoryPreviewDocument(
  selected: RichNoteHistoryPayload,
  baseline: RichNoteHistoryPayload | undefined,
  { currentNoteId, isDark = false, hidesWebPictures = false, signal }: PreviewOptions = {},
): Promise<string> {
  const comparison = createComparison(signal)
  const now = await sanitizeHistoryHtml(selected.html, comparison, currentNoteId)
  const old = baseline && (await sanitizeHistoryHtml(baseline.html, comparison))
  const body = old ? await renderDocumentDiff(old.nodes, now.nodes, comparison) : written(now.nodes)
  const shown = shownPart(body)
  const title = baseline ? renderInlineDiff(baseline.title, selected.title) : escapeText(selected.title)
  const notice = now.isCut || shown.length < body.length ? `<p class="history-notice">${CUT_NOTICE}</p>` : ''
  return (
    `<!doctype html><html lang="zh-CN" style="color-scheme:${isDark ? 'dark' : 'light'}"><head><meta charset="UTF-8">` +
    `<meta http-equiv="Content-Security-Policy" content="${policy(hidesWebPictures ? '' : 'strivo-history-remote:')}"><style>${style}</style></head>` +
    `<body><h1 class="history-document-title">${title || '无标题'}</h1>${notice}${shown || '<p></p>'}</body></html>`
  )
}

function createComparison(signal: AbortSignal | undefined): Comparison {
  const numbers = new Map<string, number>()
  let sliceEnd = performance.now() + SLICE_MS
  return {
    numberOf(text) {
      if (!numbers.has(text)) numbers.set(text, numbers.size)
      return numbers.get(text) ?? 0
    },
    async pause() {
      if (performance.now() < sliceEnd) return
      await delay(0)
      signal?.throwIfAborted()
      sliceEnd = performance.now() + SLICE_MS
    },
  }
}

/** Ends before a tag or within text; the frame's parser closes what is open. */
function shownPart(body: string): string {
  const head = body.slice(0, MAX_SHOWN_LENGTH)
  let end = -1
  for (let count = 0; count < MAX_SHOWN_TAGS; count++) {
    end = head.indexOf('<', end + 1)
    if (end < 0) return head.replace(/<[^>]*$/, '')
  }
  return head.slice(0, end)
}
