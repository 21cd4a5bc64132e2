import { ref, type ShallowRef } from 'vue'

const RIGHT_BUTTON = 2

/** Dragging with the right button moves the list, which takes `listeners`. Text areas keep that button for their menu. */
export function usePanning(list: Readonly<ShallowRef<HTMLElement | null>>) {
  const cursor = ref<'' | 'grab' | 'grabbing'>('')
  let last = { x: 0, y: 0 }
  const isInText = ({ target }: Event) => target instanceof HTMLElement && target.isContentEditable

  const listeners = {
    pointerdown(event: PointerEvent) {
      if (event.button !== RIGHT_BUTTON || isInText(event)) return
      last = { x: event.clientX, y: event.clientY }
      cursor.value = 'grab'
      list.value?.setPointerCapture(event.pointerId)
    },
    pointermove({ clientX: x, clientY: y }: PointerEvent) {
      if (!cursor.value) return
      cursor.value = 'grabbing'
      list.value?.scrollBy(last.x - x, last.y - y)
      last = { x, y }
    },
    lostpointercapture: () => (cursor.value = ''),
    contextmenu(event: MouseEvent) {
      if (!isInText(event)) event.preventDefault()
    },
  }
  return { cursor, listeners }
}
