import { onDeactivated, onScopeDispose, type Ref, watch } from 'vue'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { setDrag, setNoDrag } from '../state/list_values.ts'

/** A popover of a note's tool bar closes by Escape and by a press elsewhere, but not while one of its dialogs is used. */
export function usePopover(isOpen: Ref<boolean>, isInside: (target: Element) => boolean): void {
  const close = () => void (isOpen.value = false)
  watch(isOpen, (open) => (open ? setNoDrag() : setDrag()))
  listenToPage('click_mceditor', close)
  onDeactivated(close)

  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const isInDialog = ({ target }: Event) => target instanceof Element && target.closest('.el-overlay') !== null
  document.addEventListener('keydown', (event) => event.key === 'Escape' && !isInDialog(event) && close(), options)
  document.addEventListener(
    'pointerdown',
    (event) => isInside(event.target as Element) || isInDialog(event) || close(),
    options,
  )
  onScopeDispose(() => {
    listening.abort()
    if (isOpen.value) setDrag()
  })
}
