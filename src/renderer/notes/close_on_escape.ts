import { appEvent } from '../../base/event/app_event.ts'

/** The editor's frame keeps its keys to itself. What lies open around the text closes as after a click into the text. */
export function closeOnEscape({ key, isComposing }: KeyboardEvent): void {
  if (key === 'Escape' && !isComposing) appEvent.emit('click_mceditor')
}
