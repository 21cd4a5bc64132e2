/*
 * Connects the mind map's engine with the tools around it. Page events show and hide it and report
 * zoom and history into `view`, from which the undo and redo states follow; `zoomTo` and
 * `chooseMode` go the other way, from the tools to the engine. Visibility, mode and theme live in
 * the shared `mindHost`, so other parts see them as well.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { appEvent } from '../../../../base/event/app_event.ts'
import { hostEngines, mindHost } from '../../../notes/hosts.ts'
import { listenToPage } from '../../../shared/listen_to_page.ts'
import { mainRouter } from '../../../shared/main_router.ts'

const SCALE = { least: 10, most: 400, step: 10 }
const MODE_MS = 20

/** The one mind map: shown for the note that asks for it, with its zoom, steps and two ways of looking at it. */
export function useMindHost() {
  const view = reactive({ scale: 100, currentIndex: 0, historyLength: 0 })
  // With three steps, index 0 allows only redo, index 2 only undo and index 1 both.
  const canUndo = computed(() => view.historyLength > 1 && view.currentIndex > 0)
  const canRedo = computed(() => view.historyLength > 1 && view.currentIndex < view.historyLength - 1)

  function show(): void {
    if (!mainRouter.currentRoute.value.fullPath.includes('/layout/list/')) {
      appEvent.emit('hide-mind')
      return
    }
    mindHost.mindHostVisible = true
  }

  function hide(): void {
    // Pending changes are handed over before the map disappears; the mode then falls back to '2'
    // for the next showing.
    hostEngines.mind?.flushMindChange()
    if (mindHost.mindViewMode === '1') hostEngines.mind?.hideMindOutline()
    Object.assign(mindHost, { mindHostVisible: false, mindShortcutPaneVisible: false, mindViewMode: '2' })
  }

  function zoomTo(percent: number): void {
    // Kept between 10 and 400: 5 becomes 10 and 450 becomes 400.
    view.scale = Math.min(SCALE.most, Math.max(SCALE.least, percent))
    hostEngines.mind?.setMindViewScale(view.scale)
  }

  function chooseMode(mode: '1' | '2'): void {
    if (mode === mindHost.mindViewMode) return
    mindHost.mindViewMode = mode
    // the tool bar shows the choice first; drawing the other view may take a moment
    window.setTimeout(() => {
      if (mode === '1') hostEngines.mind?.showMindOutline()
      else hostEngines.mind?.hideMindOutline()
    }, MODE_MS)
  }

  function takeTheme(theme: unknown): void {
    if (typeof theme !== 'string') return
    mindHost.mindTheme = theme
    hostEngines.mind?.setTheme(theme)
  }

  listenToPage('show-mind', show)
  listenToPage('hide-mind', hide)
  listenToPage('set-scale', (percent) => {
    // Zero or a missing value leaves the last zoom in place.
    if (percent) view.scale = Math.round(percent)
  })
  listenToPage('set-history', ({ currentIndex, historyLength }) => Object.assign(view, { currentIndex, historyLength }))
  const stopHearing = shell.on('notify_main', (_record, notice) => {
    if ('event' in notice && notice.event === 'theme') takeTheme(notice.data)
  })
  shell.invoke('theme-get').then(takeTheme, (error: unknown) => console.error('[mind_map_host] no theme', error))
  onScopeDispose(stopHearing)
  return { view, canUndo, canRedo, zoomTo, chooseMode, SCALE }
}
