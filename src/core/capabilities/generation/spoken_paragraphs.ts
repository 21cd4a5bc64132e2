import { fieldsOf } from '../../../base/is_record.ts'
import { roleSeparation } from '../../../base/role_separation.ts'
import { type ParagraphRules, transcriptParagraphs } from '../../domains/note/export/transcript_paragraphs.ts'

const RULES: ParagraphRules = {
  beginField: 'beginTimeMills',
  minSentences: 3,
  minLength: 199,
  countsLast: true,
  keepsMarked: false,
}

interface SpokenParagraph {
  readonly isSpeaker: boolean
  readonly text: string
}

/** A recording's transcript as paragraphs; what was translated stands in its translation only. */
export function spokenParagraphs(items: unknown): SpokenParagraph[] {
  return transcriptParagraphs((Array.isArray(items) ? items : []).map(inOneLanguage), RULES).map((paragraph) =>
    paragraph.kind === 'speaker'
      ? { isSpeaker: true, text: paragraph.name }
      : { isSpeaker: false, text: paragraph.text },
  )
}

function inOneLanguage(item: unknown): object {
  const { type, content, translate } = fieldsOf(item)
  const kind = Number(type) || 0
  const isTranslated = roleSeparation.isTranslateModel(kind) && !roleSeparation.isRoleName(kind)
  return {
    type: kind & (roleSeparation.ROLE_TYPE | roleSeparation.ROLE_NAME_TYPE),
    content: isTranslated ? translate : content,
  }
}
