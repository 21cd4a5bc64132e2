import { type FunctionalComponent, h } from 'vue'
import { ASSISTANT_GLYPHS } from './assistant_glyphs.ts'

export { default as deleteWarningPicture } from './pictures/assistant-delete-warning.svg'
export { default as skillPicture, default as skillTokenPicture } from './pictures/assistant-skill.svg'
export { default as wechatPicture } from './pictures/assistant-wechat.svg'

export type MentraVidiIconName = keyof typeof ASSISTANT_GLYPHS

const BOX = 16
/** The line of all our icons, which `strokeWidth` 2 stands for. A larger icon keeps it. */
const LINE_PX = 1.25

/** An icon of the assistant's pages in the colour of the text around it, by night too. An unknown name draws nothing. */
export const MentraVidiIcon: FunctionalComponent<{ name: MentraVidiIconName; size?: number; strokeWidth?: number }> = ({
  name,
  size = BOX,
  strokeWidth = 2,
}) =>
  h(
    'svg',
    {
      class: 'mentra-vidi-icon',
      width: size,
      height: size,
      viewBox: `0 0 ${BOX} ${BOX}`,
      fill: 'none',
      stroke: 'currentColor',
      'stroke-width': (LINE_PX * strokeWidth) / 2 / Math.max(size / BOX, 1),
      'stroke-linecap': 'round',
      'stroke-linejoin': 'round',
      'aria-hidden': 'true',
    },
    Object.hasOwn(ASSISTANT_GLYPHS, name) ? [h('path', { d: ASSISTANT_GLYPHS[name] })] : [],
  )

MentraVidiIcon.props = ['name', 'size', 'strokeWidth']
