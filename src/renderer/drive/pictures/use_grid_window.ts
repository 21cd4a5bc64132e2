import { computed, onMounted, onUnmounted, type Ref, ref } from 'vue'

const SPARE_ROWS = 2

/** Which cells of a grid of equal ones can be seen, so that only their pictures are fetched. */
export function useGridWindow(box: Readonly<Ref<HTMLElement | null>>, count: () => number, cell: number) {
  const columns = ref(1)
  const firstRow = ref(0)
  const endRow = ref(0)

  function measure(): void {
    const grid = box.value
    if (!grid) return
    const { top } = grid.getBoundingClientRect()
    columns.value = Math.max(1, Math.floor(grid.clientWidth / cell))
    firstRow.value = Math.max(0, Math.floor(-top / cell) - SPARE_ROWS)
    endRow.value = Math.ceil((window.innerHeight - top) / cell) + SPARE_ROWS
  }

  const observer = new ResizeObserver(measure)
  onMounted(() => {
    if (box.value) observer.observe(box.value)
    window.addEventListener('scroll', measure, { capture: true, passive: true })
    window.addEventListener('resize', measure)
  })
  onUnmounted(() => {
    observer.disconnect()
    window.removeEventListener('scroll', measure, { capture: true })
    window.removeEventListener('resize', measure)
  })

  return {
    measure,
    first: computed(() => firstRow.value * columns.value),
    end: computed(() => Math.max(0, endRow.value) * columns.value),
    /** Of the whole grid, and of the cells left out above. */
    height: computed(() => Math.ceil(count() / columns.value) * cell),
    offset: computed(() => firstRow.value * cell),
  }
}
