/** From this width of the content area on, the cards take that much: one more column each. */
const WIDTHS = [
  [1462, '1450px'],
  [1231, '1219px'],
  [1000, '988px'],
  [769, '757px'],
] as const

/** Tells the card grid how wide it may be. */
export function updateWidthVar(area: HTMLElement): void {
  const [, width] = WIDTHS.find(([least]) => area.clientWidth >= least) ?? [0, '526px']
  area.style.setProperty('--main-wrap-width', width)
}
