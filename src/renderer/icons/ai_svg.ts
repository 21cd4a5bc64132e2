import { type App, defineComponent, h, type PropType, type VNode } from 'vue'
import { ICON_TABLE } from './icon_table.ts'
import { prefixSvgIds } from './prefix_svg_ids.ts'

export type IconName = keyof typeof ICON_TABLE

declare module 'vue' {
  interface GlobalComponents {
    AiSvg: typeof AiSvg
  }
}

let instances = 0

/** Read once each; a list of a thousand icons then copies instead of reading markup a thousand times. */
const templates = new Map<string, DocumentFragment>()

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
    let shown = ''

    function draw({ el }: VNode): void {
      const wanted = `${props.name} ${props.size ?? ''}`
      if (wanted === shown) return
      shown = wanted
      const drawing = copyOf(props.name, prefix)
      const svg = drawing.firstElementChild
      if (props.size) for (const side of ['width', 'height']) svg?.setAttribute(side, String(props.size))
      ;(el as HTMLElement).replaceChildren(drawing)
    }

    return () => h('span', { class: 'ai-svg', onVnodeMounted: draw, onVnodeUpdated: draw })
  },
})

/** Registers `ai-svg` for all templates of a window. */
export const svgIconPlugin = {
  install(app: App): void {
    app.component('AiSvg', AiSvg)
  },
}

function copyOf(name: string, prefix: string): DocumentFragment {
  const markup = Object.hasOwn(ICON_TABLE, name) ? ICON_TABLE[name as IconName] : ''
  const scoped = prefixSvgIds(markup, prefix)
  if (scoped !== markup) return read(scoped)
  const template = templates.get(name) ?? read(markup)
  if (markup) templates.set(name, template)
  return document.importNode(template, true)
}

function read(markup: string): DocumentFragment {
  const template = document.createElement('template')
  template.innerHTML = markup
  return template.content
}
