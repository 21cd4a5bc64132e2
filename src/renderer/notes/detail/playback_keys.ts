import { onActivated, onDeactivated, onMounted, onUnmounted } from 'vue'
import { isMac } from '../../../base/env.ts'

interface Player {
  startPlayOrPause(): void
  handlePrev(): void
  handleNext(): void
}

/** While the component is on screen, F1 plays and pauses; with `hasStepKeys`, Ctrl or Command and an arrow steps. */
export function usePlaybackKeys(player: { readonly value: Player | null }, hasStepKeys = true): void {
  function onKey(event: KeyboardEvent) {
    if (!player.value || event.isComposing) return
    const isStep = hasStepKeys && (isMac ? event.metaKey : event.ctrlKey)
    if (isStep && event.key === 'ArrowLeft') player.value.handlePrev()
    else if (isStep && event.key === 'ArrowRight') player.value.handleNext()
    else if (event.key === 'F1') {
      event.preventDefault()
      if (!event.repeat) player.value.startPlayOrPause()
    }
  }
  for (const hook of [onMounted, onActivated]) hook(() => window.addEventListener('keydown', onKey))
  for (const hook of [onDeactivated, onUnmounted]) hook(() => window.removeEventListener('keydown', onKey))
}
