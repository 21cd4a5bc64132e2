import { createApp } from 'vue'
import SpaceInsufficientDialog from './space_insufficient_dialog.vue'

/** For an upload that is larger than the free space in the cloud. `onCancel` runs when the notice is closed. */
export function showSpaceInsufficientDialog(onCancel?: () => void): void {
  const container = document.body.appendChild(document.createElement('div'))
  const app = createApp(SpaceInsufficientDialog, {
    modelValue: true,
    onCancel() {
      app.unmount()
      container.remove()
      onCancel?.()
    },
  })
  app.mount(container)
}
