import type { SelftestMenuLine } from '../../../base/selftest.ts'

/** The lines of a drawn menu and of its open submenus. */
export function menuLines(tree: ShadowRoot): SelftestMenuLine[] {
  return [...tree.querySelectorAll('[role=menu]')].flatMap((list, level) =>
    [...list.querySelectorAll('[role=menuitem]')].map((line) => {
      const { left, top, width, height } = line.getBoundingClientRect()
      const [x, y] = [Math.round(left + width / 2), Math.round(top + height / 2)]
      const isEnabled = !line.classList.contains('disabled')
      return { label: line.textContent, level, x, y, isEnabled, isInView: line.contains(tree.elementFromPoint(x, y)) }
    }),
  )
}
