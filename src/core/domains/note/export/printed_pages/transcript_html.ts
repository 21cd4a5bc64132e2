import type { ExportParams } from '../../../../../base/note_export/export_messages.ts'
import { escapeHtmlEntities } from '../../../../../base/utils/string_utils.ts'
import { recordTimeFormat } from '../../../../../base/utils/time_utils.ts'
import type { TranscriptParagraph } from '../transcript_paragraphs.ts'

/** What was said, with who and when above each speaker's words unless that is switched off. */
export function transcriptHtml(
  paragraphs: readonly TranscriptParagraph[],
  { showRole, showTime, textIndent }: ExportParams,
): string {
  const name = textIndent === false ? 'covert-word text-indent0' : 'covert-word'
  const line = (html: string) => (html ? `<p class="${name}">${html}</p>` : '')
  return paragraphs
    .map((paragraph) => {
      if (paragraph.kind === 'text')
        return [paragraph.text, paragraph.translation].map((text) => line(escapeHtmlEntities(text))).join('')
      const time = showTime === false ? '' : `<span class="speaker-time">${recordTimeFormat(paragraph.seconds)}</span>`
      const speaker = `<span class="speaker-name">${escapeHtmlEntities(paragraph.name)}</span>`
      const head = time + (showRole === false ? '' : speaker)
      return head && `<p class="covert-word speaker">${head}</p>`
    })
    .join('')
}
