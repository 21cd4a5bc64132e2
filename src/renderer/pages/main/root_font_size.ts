import { onMounted, onUnmounted } from 'vue'

const DESIGNED_WIDTH_PX = 1440

/** Sizes given in rem follow the width of the window. */
export function useRootFontSize(): void {
  const root = document.documentElement
  const event = 'onorientationchange' in window ? 'orientationchange' : 'resize'
  const apply = () => {
    root.style.fontSize = `${Math.trunc((root.clientWidth / DESIGNED_WIDTH_PX) * 10)}px`
  }
  onMounted(() => {
    apply()
    window.addEventListener(event, apply)
    document.addEventListener('DOMContentLoaded', apply)
  })
  onUnmounted(() => {
    window.removeEventListener(event, apply)
    document.removeEventListener('DOMContentLoaded', apply)
  })
}
