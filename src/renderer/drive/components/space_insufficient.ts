import { createApp } from 'vue'
import SpaceInsufficientDialog from './space_insufficient_dialog.vue'

/** Tells that the cloud space does not hold the chosen files; `onCancel` runs once the notice is dismissed. */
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
