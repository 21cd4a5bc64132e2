/*
 * Decides whether and where the single rich-text editor is seen. Page events call `show` and
 * `hide`, which set the refs that the returned style is computed from and pass commands to the
 * engine, if one is registered. A view can lend a rectangle of its own; otherwise the position
 * follows from the route and the widths of sidebar and list. Notices from the core bring style
 * changes and cloud pictures, and everything that runs on is stopped with the owning scope.
 */
import { computed, type CSSProperties, onScopeDispose, ref, watch } from 'vue'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { EditorPlacement, WindowRect } from '../../../../base/event/tables/editor_events.ts'
import { editorHost, hostEngines } from '../../../notes/hosts.ts'
import { updateOpenNote } from '../../../notes/open/open_note_value.ts'
import {
  isSameNoteIdentity,
  noteListState,
  showNoteListView,
  touchNoteUpdateTime,
} from '../../../notes/state/note_list_state.ts'
import { calendarDataStatus } from '../../../schedule/calendar_state.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { listenToPage } from '../../../shared/listen_to_page.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { editorLeft, workspaceRect } from './placement.ts'

/**
 * Compared as parts of the full path, so whatever follows these prefixes is accepted too.
 */
const EDITOR_ROUTES = ['/layout/list/', '/layout/schedule/calendar', '/layout/mentra']
const PROGRESS_MS = 600
/** The rest is the task's own to report. */
const LAST_GUESS = 95

/** The one rich-text editor: shown where the current view wants it, hidden when that view goes. */
export function useEditorHost() {
  const isVisible = ref(false)
  // The path at the moment of showing; the position keeps to it until the next `show`, even if the
  // route changes in between.
  const shownPath = ref('')
  const workspace = ref<WindowRect>()
  const takesPointer = ref(true)
  let progress: number | undefined

  // A borrowed rectangle fixes all four measures, whereas the usual place sets just the left edge.
  // Widths are read inside the computation, so folding the sidebar moves the editor at once.
  const style = computed<CSSProperties>(() => {
    const rect = workspace.value
    if (rect) {
      const { left, top, width, height } = rect
      return { position: 'fixed', left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` }
    }
    return { left: editorLeft(layoutWidths(), shownPath.value, editorHost.doubleViewShown) }
  })

  function show(placement?: EditorPlacement): void {
    // A placement that is missing or has no size clears an earlier rectangle, which returns the
    // editor to its usual place.
    workspace.value = placement && workspaceRect(placement.rect)
    const { fullPath } = mainRouter.currentRoute.value
    if (!EDITOR_ROUTES.some((route) => fullPath.includes(route))) {
      // Sent without a source, so `hide` does not stop at its check for the workspace.
      appEvent.emit('hide-mce')
      return
    }
    if (fullPath.includes('/layout/schedule/calendar')) {
      // This pane of the calendar has no use for the editor, so its visibility stays as it was.
      if (calendarDataStatus.calendarPane === 'calendar') return
      updateOpenNote({ isLocked: false }) // of the note that was open last; a report has none
    }
    shownPath.value = fullPath
    isVisible.value = true
    if (editorHost.aiTaskRunning) startProgress()
    hostEngines.rich?.setEditorDesignMode()
    if (!workspace.value) hostEngines.rich?.showEditorOutline()
  }

  function hide(request?: Pick<EditorPlacement, 'source'>): void {
    // the workspace hides only what it has placed itself
    if (request && !workspace.value) return
    workspace.value = undefined
    isVisible.value = false
    stopProgress()
    const { rich } = hostEngines
    rich?.blurEditor()
    rich?.setEditorReadOnly()
    showNoteListView()
    rich?.hideSearchReplace()
  }

  function startProgress(): void {
    // `show` may come repeatedly while a task runs; without this, each call would leave another
    // timer behind.
    stopProgress()
    progress = window.setInterval(() => {
      if (editorHost.aiTaskProgress >= LAST_GUESS) return
      // A step adds between 0.2 and 1.2. From 94.5 the next one may reach 95 and is held there.
      editorHost.aiTaskProgress = Math.min(LAST_GUESS, editorHost.aiTaskProgress + 0.2 + Math.random())
    }, PROGRESS_MS)
  }

  function stopProgress(): void {
    window.clearInterval(progress)
  }

  /** Pictures that were chosen in the cloud, one after the other. */
  async function addCloudPictures(list: unknown): Promise<void> {
    for (const name of parseNames(list)) {
      // Read afresh for each picture and kept across the request, as another note may be opened
      // while it runs.
      const { noteId } = noteListState
      const { code, data } = await coreApi.addCloudeFileToNote(noteId, name)
      const added = data as { imagePath?: string; updateTime?: number } | undefined
      if (code !== 200 || !added?.imagePath) {
        shell.logger.error('云端图片插入失败', name)
        // One picture that fails does not keep the following ones from being added.
        continue
      }
      shell.logger.info('云端图片插入', added.imagePath)
      // The text is changed only if the same note is still open, but the update time below belongs
      // to the note that was asked for, open or not.
      if (isSameNoteIdentity(noteId, noteListState.noteId)) hostEngines.rich?.insertEditorImage(name, added.imagePath)
      if (added.updateTime) touchNoteUpdateTime(noteId, added.updateTime)
    }
  }

  // Applies a change only if it is meant for the style that the editor has now. With `cmd` it is a
  // single command, without it `value` is a whole set of styles.
  function applyStyle(data: unknown): void {
    const { style: wanted, cmd, value } = (data ?? {}) as { style?: unknown; cmd?: string; value?: unknown }
    const { rich } = hostEngines
    if (!rich || wanted !== rich.currentNoteEditorStyle()) return
    if (cmd) rich.runEditorCommand(cmd, value)
    else rich.applyAllEditorStyle(value as object)
  }

  listenToPage('show-mce', show)
  listenToPage('hide-mce', hide)
  listenToPage('update_editarea_pointer_events', (isOn) => (takesPointer.value = isOn))
  // This subscription is made directly on the shell, so it has to be ended by hand when the scope
  // goes.
  const stopHearing = shell.on('notify_main', (_record, notice) => {
    if ('event' in notice && notice.event === 'set-mceBase_style') applyStyle(notice.data)
    if ('what' in notice && notice.what === 'add_image2') void addCloudPictures(notice.list)
  })
  watch(
    () => appStore.viewShow,
    (isReading) => {
      const { rich } = hostEngines
      rich?.setAutoHeightLayout(Boolean(isReading), rich.currentNoteEditorStyle())
    },
  )
  onScopeDispose(() => {
    stopHearing()
    stopProgress()
  })
  return { isVisible, style, workspace, shownPath, takesPointer }
}

/**
 * `hideSidebar` takes away both columns, whatever their own switches say.
 */
export const layoutWidths = () => ({
  widthData: noteListState.widthData,
  noteListWidth: noteListState.noteListWidth,
  isSidebarShown: Boolean(appStore.sidebarShow) && !appStore.hideSidebar,
  isListLayout: noteListState.noteListFilter.show === 1,
  isListColumnShown: Boolean(appStore.sidebarNoteList) && !appStore.hideSidebar,
})

/**
 * Anything but a JSON array in a string gives an empty list, and entries that are not strings are
 * dropped: `["a.png", 3]` becomes `["a.png"]`.
 */
function parseNames(list: unknown): string[] {
  try {
    const names: unknown = JSON.parse(typeof list === 'string' ? list : '[]')
    return Array.isArray(names) ? names.filter((name) => typeof name === 'string') : []
  } catch {
    return [] // no list, no pictures
  }
}
