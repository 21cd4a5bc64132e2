import { cutText } from '../../../base/utils/string_utils.ts'

/** In 16-bit units, as the notebook counts. */
export const MAX_NODE_TEXT_LENGTH = 200

/**
 * What stays of a change from `accepted` to `changed`, whose insertion ends at `caret`: of the insertion only what
 * there is room for. A text that was too long before may always become shorter.
 */
export function limitChange(accepted: string, changed: string, caret: number): { text: string; caret: number } {
  const limit = Math.max(MAX_NODE_TEXT_LENGTH, accepted.length)
  if (changed.length <= limit) return { text: changed, caret }
  const tail = changed.slice(caret)
  const head = cutText(changed.slice(0, caret), limit - tail.length)
  return { text: head + tail, caret: head.length }
}
