import { onActivated, onDeactivated, onMounted } from 'vue'
import { onPersonNotice } from '../window_state.ts'

/** Loads when the page is opened and whenever the user returns to it: the window only hides, and so does the page. */
export function whenShown(load: () => Promise<void>): void {
  let isShown = false
  let isLoading = false
  const run = async () => {
    if (!isShown || isLoading) return
    isLoading = true
    try {
      await load()
    } catch (error) {
      shell.logger.warn('[update] the page could not be loaded', error)
    }
    isLoading = false
  }
  const onShown = () => {
    isShown = true
    void run()
  }
  onMounted(onShown)
  onActivated(onShown)
  onDeactivated(() => (isShown = false))
  // each time the window is opened it is told to refresh
  onPersonNotice(({ event }) => {
    if (event === 'refresh-user-info') void run()
  })
}
