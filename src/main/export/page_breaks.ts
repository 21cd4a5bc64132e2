const END_MARGIN = 8
const LEAST_ADVANCE = 160
const LEAST_FILL = 0.7

/** Where the page that starts at `start` ends: at the last safe offset in its lower part, else right before `limit`. */
export function pickPageBreak(start: number, limit: number, breakpoints: readonly number[], height: number): number {
  const end = limit >= height ? limit : limit - END_MARGIN
  const upper = Math.min(height, Math.max(start + 1, Math.floor(end)))
  const lower = Math.min(upper, Math.max(start + LEAST_ADVANCE, Math.floor(start + (upper - start) * LEAST_FILL)))
  const cut = breakpoints.findLast((point) => point <= upper && point > lower) ?? upper
  return cut > start ? cut : Math.min(height, Math.max(start + 1, upper))
}
