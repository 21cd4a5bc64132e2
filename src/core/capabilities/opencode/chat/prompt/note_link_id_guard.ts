/** Whether the note links of a text have ids of a possible form. It does not look the notes up. */
import { trimText } from '../../common/text_utils.ts'

/** For an answer whose note links have impossible ids. */
export const INVALID_STRIVO_NOTE_LINK_ERROR = '暂时无法确认笔记信息是否准确，请重试。'

export const isValidStrivoNoteId = (id: string): boolean =>
  /^(?:local.{36}|(?=.*[a-fA-F])[\da-fA-F]{32})$/.test(id.trim())

export const hasInvalidStrivoNoteLinkId = (text: string): boolean =>
  [...trimText(text, 60_000).matchAll(/strivo:\/\/note\/([^\s)）\]}，。；,;]+)/gi)].some(
    ([, id = '']) => !isValidStrivoNoteId(id),
  )
