import { onMounted, onUnmounted, type Ref } from 'vue'

/** A menu goes when the user turns to something else on the page. */
export function closeOnOutsidePress(menu: Readonly<Ref<HTMLElement | null>>, close: () => void): void {
  const onPress = ({ target }: PointerEvent) => {
    if (!(target instanceof Node && menu.value?.contains(target))) close()
  }
  onMounted(() => addEventListener('pointerdown', onPress, true))
  onUnmounted(() => removeEventListener('pointerdown', onPress, true))
}
