import { ref, watch } from 'vue'
import { mainRouter } from '../../shared/main_router.ts'
import { appStore } from '../../shared/store/app_store.ts'

/** How many things have arrived in the file station since the user last looked at it. */
export const unseenItems = ref(0)

/** The panel then shows everything itself. */
export const isFileStationOpen = (): boolean =>
  mainRouter.currentRoute.value.path.startsWith('/layout/book') &&
  appStore.activeMenu === 'book' &&
  appStore.activeBookMenu === 'book_fileport'

watch(isFileStationOpen, (isOpen) => {
  if (isOpen) unseenItems.value = 0
})
