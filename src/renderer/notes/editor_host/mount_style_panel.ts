import { createApp, h } from 'vue'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import type { EditorStyle } from '../state/editor_styles.ts'
import { chosenStyle } from './chosen_style.ts'
import { hideStyleSidebar, showStyleSidebar } from './editor_panels.ts'
import RichNoteStylePanel from './rich_note_style_panel.vue'

export interface MountedStylePanel {
  show(): void
  hide(): void
  setMceStyle(style: EditorStyle): void
  unmount(): void
}

/** Puts the style panel into the editor's side bar, which is no part of any page's component. */
export function mountRichNoteStylePanel(options: {
  id: string
  mceStyle?: EditorStyle
  onMceStyle?: (style: EditorStyle) => void
  onMceStyleTab?: (tab: 1 | 2) => void
}): MountedStylePanel {
  const { id, mceStyle, onMceStyle, onMceStyleTab } = options
  const container = document.createElement('div')
  container.className = 'g-mcestyle-wrap'
  const app = createApp(() => h(RichNoteStylePanel, { modelValue: mceStyle, onMceStyle, onMceStyleTab }))
  document.getElementById(id)?.append(container)
  app.use(svgIconPlugin).mount(container)
  return {
    show: showStyleSidebar,
    hide: hideStyleSidebar,
    setMceStyle: (style) => void (chosenStyle.value = style),
    unmount() {
      app.unmount()
      container.remove()
    },
  }
}
