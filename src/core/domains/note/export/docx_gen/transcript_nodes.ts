import type { ExportParams } from '../../../../../base/note_export/export_messages.ts'
import { recordTimeFormat } from '../../../../../base/utils/time_utils.ts'
import type { TranscriptParagraph } from '../transcript_paragraphs.ts'
import type { RunStyle, TextNode, WordJsonNode } from './word_json.ts'

type TextBlock = Extract<WordJsonNode, { type: 'text' }>

interface TranscriptLook {
  readonly body: RunStyle
  /** The line above what a speaker says; what the user does not want to see is empty. */
  readonly speaker: (name: string, time: string) => TextBlock
}

export function transcriptNodes(
  paragraphs: readonly TranscriptParagraph[],
  { showRole, showTime, textIndent }: ExportParams,
  { body, speaker }: TranscriptLook,
): WordJsonNode[] {
  const indented = (block: TextBlock): TextBlock[] => {
    if (!block.children.some(({ val }) => val)) return []
    return [textIndent === false ? block : { ...block, children: [INDENT, ...block.children] }]
  }
  return paragraphs.flatMap((paragraph) => {
    if (paragraph.kind === 'text')
      return [paragraph.text, paragraph.translation].flatMap((val) => indented(textBlock([{ val, opt: body }])))
    const [name, time] = [paragraph.name, recordTimeFormat(paragraph.seconds)]
    const line = speaker(showRole === false ? '' : name, showTime === false ? '' : time)
    return showRole === false ? (line.children.length ? [line] : []) : indented(line)
  })
}

export const textBlock = (children: readonly TextNode[]): TextBlock => ({ type: 'text', children })

const INDENT: TextNode = { val: '    ', opt: { font_face: 'Arial', font_size: 12 } }
