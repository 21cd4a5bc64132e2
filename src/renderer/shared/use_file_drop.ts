import { ref } from 'vue'

/** For an area that takes files. Words may still be dropped into its fields, which is the browser's work. */
export function useFileDrop(take: (files: readonly File[]) => unknown) {
  const isOver = ref(false)
  const carriesFiles = ({ dataTransfer }: DragEvent) => !!dataTransfer?.types.includes('Files')
  const fileDrop = {
    dragover(event: DragEvent): void {
      if (!carriesFiles(event)) return
      event.preventDefault()
      isOver.value = true
    },
    dragleave(): void {
      isOver.value = false
    },
    drop(event: DragEvent): void {
      isOver.value = false
      if (!carriesFiles(event)) return
      event.preventDefault()
      take([...(event.dataTransfer?.files ?? [])])
    },
  }
  return { isOver, fileDrop }
}
