import { isNight } from '../../shared/theme/night.ts'

let isCopying = false

/**
 * The browser copies colours as well, so words of a dark page would stand light on a dark ground in a letter. What is
 * marked in an answer is therefore copied once more with the colours of the day, of which nothing is painted.
 */
export function copyAgainByDay(): void {
  if (!isNight.value || isCopying) return
  setTimeout(() => {
    const selection = getSelection()
    if (!selection || selection.isCollapsed || !selection.anchorNode?.parentElement?.closest('.answer')) return
    const { style } = document.documentElement
    isCopying = true
    style.setProperty('color-scheme', 'light', 'important')
    document.execCommand('copy')
    style.removeProperty('color-scheme')
    isCopying = false
  })
}
