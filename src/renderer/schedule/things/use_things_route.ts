import { onActivated, onUnmounted, ref, watch } from 'vue'
import { mainRouter } from '../../shared/main_router.ts'
import { reloadTodoLists, setCurrentList, thingsDataStatus } from '../../things/things_state.ts'

/** Follows links and search hits to a list and its row. Answers the id of the to-do that is to be marked. */
export function useThingsRoute(scrollTo: (id: string) => Promise<void>) {
  const markedId = ref('')
  let followed = ''

  async function open(dirId: unknown, id: unknown): Promise<void> {
    markedId.value = ''
    if (!thingsDataStatus.todoLists.length) await reloadTodoLists()
    const list = thingsDataStatus.todoLists.find(({ localId }) => localId === dirId)
    if (list) await setCurrentList(list)
    if (typeof id !== 'string' || !id) return
    markedId.value = id
    await scrollTo(id)
  }

  /** Leaving and coming back does not open the link again. */
  function follow(): void {
    const { name, fullPath, params } = mainRouter.currentRoute.value
    if (name !== 'things' || fullPath === followed) return
    followed = fullPath
    if (params['dirId']) void open(params['dirId'], params['id'])
  }

  watch(() => mainRouter.currentRoute.value.fullPath, follow)
  onActivated(follow)
  onUnmounted(main.onEvent('THINGS_CHANGE_DIR', (dirId) => void open(dirId, '')))
  onUnmounted(main.onEvent('THINGS_SEARCH', ({ dirId, id }) => void open(dirId, id)))
  return markedId
}
