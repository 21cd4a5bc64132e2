import { onScopeDispose, ref, watch } from 'vue'
import { appStore } from '../../shared/store/app_store.ts'
import { currentNoteEditorStyle, applyNoteStyle } from './note_style.ts'
import { theEditor } from './editor_instance.ts'
import { hideEditorOutline, hideEditorTools, showEditorOutline, showEditorTools } from './editor_panels.ts'
import { markEditorChanged } from './editor_edits.ts'
import { STYLE_PANEL_ID } from './editor_setup.ts'
import { type MountedStylePanel, mountRichNoteStylePanel } from './mount_style_panel.ts'

type Tab = 1 | 2

/** "样式风格及大纲": the editor's tools, or the looks to choose from, beside the note. */
export function useStylePopover() {
  const isOpen = ref(false)
  let tab: Tab = 1
  let panel: MountedStylePanel | undefined

  /** Without the tools tab, only the styles are shown. */
  const hasTools = () => theEditor()?.plugins['jmqsidebar'] !== undefined

  function openTab(wanted: Tab): void {
    tab = hasTools() ? wanted : 2
    if (tab === 1) {
      panel?.hide()
      showEditorTools()
    } else showPanel()
    isOpen.value = true
  }

  function showPanel(): void {
    hideEditorTools()
    panel ??= mountRichNoteStylePanel({
      id: STYLE_PANEL_ID,
      mceStyle: currentNoteEditorStyle(),
      onMceStyle(style) {
        applyNoteStyle(style)
        markEditorChanged()
      },
      onMceStyleTab: openTab,
    })
    panel.setMceStyle(currentNoteEditorStyle())
    panel.show()
  }

  function close(): void {
    if (!isOpen.value) return
    hideEditorTools()
    panel?.hide()
    isOpen.value = false
  }

  watch([isOpen, () => appStore.viewShow], ([open, reading]) => {
    if (open || reading) hideEditorOutline()
    else showEditorOutline()
  })
  onScopeDispose(() => {
    close()
    panel?.unmount()
  })
  return { isOpen, close, openTab, toggle: () => (isOpen.value ? close() : openTab(tab)), showNoteStyle }

  /** The panel follows the note that is open. */
  function showNoteStyle(): void {
    if (isOpen.value) panel?.setMceStyle(currentNoteEditorStyle())
  }
}
