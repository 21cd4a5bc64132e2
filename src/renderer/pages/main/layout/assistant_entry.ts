/*
 * Keeps the assistant's sidebar entry in step with its feature switch and leads to its page. The
 * entry is checked again at each opening, so a page event cannot get there while the feature is
 * off.
 */
import { onScopeDispose, ref } from 'vue'
import { appEvent } from '../../../../base/event/app_event.ts'
import { listenToPage } from '../../../shared/listen_to_page.ts'
import { mainRouter } from '../../../shared/main_router.ts'
import { isMentraVidiEnabled } from '../../../shared/mentra_vidi_feature.ts'
import { watchNavSwitch } from '../global_nav.ts'

/** Whether the sidebar has the assistant's entry. */
export const hasAssistantEntry = ref(false)

export const mayOpenAssistant = (): boolean => isMentraVidiEnabled()

/** Follows the switch in the personal centre; the assistant's page is left when she is switched off. */
export function useAssistantEntry(): void {
  hasAssistantEntry.value = mayOpenAssistant()
  listenToPage('open-mentra-vidi-chat', () => openAssistant())
  const stop = shell.on('mentra-vidi-feature-config-changed', (_record, { enabled }) => {
    hasAssistantEntry.value = enabled
    // Replaced rather than pushed, so that going back does not return to the page that was
    // switched off.
    if (!enabled && isOnAssistant()) void mainRouter.replace('/layout/list')
  })
  onScopeDispose(stop)
}

export async function openAssistant({ isFromTab = false } = {}): Promise<void> {
  hasAssistantEntry.value = mayOpenAssistant()
  if (!hasAssistantEntry.value || isOnAssistant()) return
  // Taken before the navigation, while menu and sidebar still show where the user comes from.
  const reportSwitch = watchNavSwitch()
  appEvent.emit('clear-current-folder')
  appEvent.emit('hide-mce')
  appEvent.emit('hide-mind')
  // The router resolves to a failure when the navigation did not take place; then nothing is
  // reported.
  if (await mainRouter.push({ name: 'mentra' })) return
  if (isFromTab) reportSwitch('tessary')
  globalThis.VexoCollector?.onEvent('tessary_entry_click', { entry_type: 'sidebar', context_type: 'none' }, 'tessary')
}

const isOnAssistant = (): boolean => mainRouter.currentRoute.value.name === 'mentra'
