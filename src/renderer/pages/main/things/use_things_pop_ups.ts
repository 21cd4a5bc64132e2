import { onScopeDispose, reactive, watch } from 'vue'
import { isLinux } from '../../../../base/env.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { ThingRecord } from '../../../editor/types.ts'
import { hostEngines } from '../../../notes/hosts.ts'
import { saveTodo } from '../../../schedule/things/todo_drafts.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { listenToPage } from '../../../shared/listen_to_page.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { createTodoList, deleteTodo, moveTodo, reloadTodoLists, type TodoList } from '../../../things/things_state.ts'

type ThingsPopUp = 'date' | 'folder' | 'cancel'

/** What the page's own title bar adds to places that the editor tells. On Windows the system draws it. */
const TITLE_BAR_PX = 28
const GUARD_MS = 500
/** Where each pop-up stands beside the block that was clicked. */
const OFFSETS = { date: [66, -30], folder: [96, -55], cancel: [96, 0] } as const

/** The pop-ups beside a to-do in a note: its due date, its list, and its link with the note. */
export function useThingsPopUps() {
  const state = reactive({
    thing: undefined as ThingRecord | undefined,
    top: 0,
    right: 0,
    open: { date: false, folder: false, cancel: false },
    isMoving: false,
  })
  /** The click that opened the date pop-up arrives as one that would close it. */
  let isGuarded = false
  let guard: number | undefined

  function show(popUp: ThingsPopUp, request: string): void {
    const { rect, thing } = parse(request)
    if (!thing) return
    if (rect) {
      const [down, right] = OFFSETS[popUp]
      state.top = rect.top + down + (isLinux ? TITLE_BAR_PX : 0)
      state.right = rect.right + right
    }
    state.thing = thing
    state.open[popUp] = true
    if (popUp !== 'date') return
    isGuarded = true
    window.clearTimeout(guard)
    guard = window.setTimeout(() => (isGuarded = false), GUARD_MS)
  }

  listenToPage('layer-time', (request) => show('date', request))
  listenToPage('layer-folder', (request) => show('folder', request))
  listenToPage('layer-dialog-cancel', (request) => show('cancel', request))
  listenToPage('layer-things-update', (thing) => (state.thing = thing))
  listenToPage('click_mceditor', () => {
    if (!isGuarded) state.open.date = false
  })
  onScopeDispose(() => window.clearTimeout(guard))
  // whoever leaves a pop-up goes on writing
  watch(
    () => state.isMoving || Object.values(state.open).some(Boolean),
    (isOpen) => {
      if (!isOpen) hostEngines.rich?.focusEditor()
    },
  )

  /** The block shows the change at once; one that the core refuses goes back. */
  async function change(next: ThingRecord, save: () => Promise<string | undefined>): Promise<void> {
    const before = state.thing
    showInNote(next)
    if (!(await save())) return
    DoneMessage.error('任务没有保存，请重试')
    if (before) showInNote(before)
  }

  function showInNote(thing: ThingRecord): void {
    state.thing = thing
    hostEngines.rich?.runEditorCommand('updateSingleThing', thing)
  }

  /** 0 clears the date. */
  async function setDate(expireTime: number): Promise<void> {
    state.open.date = false
    const { thing } = state
    if (thing) await change({ ...thing, expireTime }, () => saveTodo({ id: thing.id, expireTime }, thing))
  }

  async function startMove(): Promise<void> {
    state.open.folder = false
    state.isMoving = true
    await reloadTodoLists()
  }

  async function moveTo({ localId, name }: Pick<TodoList, 'localId' | 'name'>): Promise<void> {
    const { thing } = state
    state.isMoving = false
    if (!thing) return
    await change({ ...thing, dirId: localId || '0', dirName: name }, () => moveTodo(thing.id, localId))
  }

  async function createList(name: string): Promise<void> {
    if (!name) return DoneMessage.error('请输入文件夹名称')
    const refusal = await createTodoList(name)
    if (refusal) DoneMessage.error(refusal)
  }

  /** The note keeps its line, the lists lose the to-do. */
  async function unlink(): Promise<void> {
    state.open.cancel = false
    const { thing } = state
    if (thing) await change({ ...thing, delFlag: 1 }, () => deleteTodo(thing.id))
  }

  /** Leaves the note for the to-do in its list. */
  async function openPanel(): Promise<void> {
    const isFromMenu = state.open.cancel
    state.open.folder = false
    state.open.cancel = false
    await hostEngines.rich?.buildRichNoteExtContent()
    appEvent.emit('hide-mce')
    appEvent.emit('hide-mind')
    const { data } = await coreApi.getThingsAll({})
    const things = (Array.isArray(data) ? data : []) as { id?: unknown; localId?: string }[]
    const found = things.find(({ id }) => id === state.thing?.id)
    if (!found) {
      await mainRouter.push('/layout/schedule/things')
      return
    }
    const fields = { schedule_type: 'task', source_page: 'note_detail' }
    if (isFromMenu) globalThis.VexoCollector?.onEvent('schedule_detail_view', fields, 'schedule')
    const dirId = found.localId || '0'
    await mainRouter.push(`/layout/schedule/things/${dirId}/${String(found.id)}`)
    main.emitEvent('THINGS_CHANGE_DIR', dirId)
  }

  return { state, setDate, startMove, moveTo, createList, unlink, openPanel }
}

function parse(request: string): { rect?: { top: number; right: number }; thing?: ThingRecord } {
  try {
    return (JSON.parse(request) ?? {}) as ReturnType<typeof parse>
  } catch {
    return {} // nothing that could be shown
  }
}
