import { useNativeFrame } from '../../base/env.ts'

const CONTROLS = 'button, a, input, textarea, select, summary, [role="button"], [role="tab"], .el-input'
/** Of a notice of one line, with its distance to the window's edge. */
const HEIGHT_PX = 32
const STEP_PX = 8
/** Beside what stands in the lower right corner, as in `tokens.css`. */
const RIGHT_PX = 56
const LEFT_PX = 16

/**
 * Notices lie in the pages' title bar. Where the system draws it, they take the first place at the window's edge that
 * covers no control.
 */
export function noticePlace(width: number): 'top' | 'bottom' | 'bottom-left' | 'bottom-right' {
  if (!useNativeFrame) return 'top'
  const middle = (innerWidth - width) / 2
  const low = innerHeight - HEIGHT_PX
  if (isFree(innerWidth - RIGHT_PX - width, low, width)) return 'bottom-right'
  if (isFree(middle, low, width)) return 'bottom'
  if (isFree(LEFT_PX, low, width)) return 'bottom-left'
  return isFree(middle, 0, width) ? 'top' : 'bottom-right'
}

function isFree(left: number, top: number, width: number): boolean {
  for (let x = left; x <= left + width; x += STEP_PX)
    for (let y = top; y < top + HEIGHT_PX; y += STEP_PX)
      // also below a veil, which may go before the notice does
      if (document.elementsFromPoint(x, y).some((element) => element.closest(CONTROLS))) return false
  return true
}
