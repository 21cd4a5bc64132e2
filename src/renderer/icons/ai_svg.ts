import { type App, defineComponent, h, type PropType } from 'vue'
import { ICON_TABLE } from './icon_table.ts'
import { prefixSvgIds } from './prefix_svg_ids.ts'

export type IconName = keyof typeof ICON_TABLE

declare module 'vue' {
  interface GlobalComponents {
    AiSvg: typeof AiSvg
  }
}

let instances = 0

/** Draws one icon of the table inline, so that page styles reach its shapes. An empty or unknown name draws nothing. */
export const AiSvg = defineComponent({
  name: 'AiSvg',
  props: {
    name: { type: String as PropType<IconName | ''>, default: '' },
    /** Width and height in px; without it the drawing has its own. */
    size: { type: Number, default: undefined },
  },
  setup(props) {
    const prefix = `ai-svg-${(instances += 1)}`
    return () => h('span', { class: 'ai-svg', innerHTML: prefixSvgIds(iconMarkup(props.name, props.size), prefix) })
  },
})

/** Registers `ai-svg` for all templates of a window. */
export const svgIconPlugin = {
  install(app: App): void {
    app.component('AiSvg', AiSvg)
  },
}

function iconMarkup(name: string, size?: number): string {
  const markup = Object.hasOwn(ICON_TABLE, name) ? ICON_TABLE[name as IconName] : ''
  return size ? markup.replace(/width="\d+" height="\d+"/, `width="${size}" height="${size}"`) : markup
}
