import { ref } from 'vue'

/** For an area that takes files. Words may still be dropped into its fields, which is the browser's work. */
export function useFileDrop(take: (files: readonly File[]) => unknown) {
  const isOver = ref(false)
  const carriesFiles = ({ dataTransfer }: DragEvent) => !!dataTransfer?.types.includes('Files')
  const leave = () => void (isOver.value = false)
  const fileDrop = {
    dragover(event: DragEvent): void {
      if (!carriesFiles(event)) return
      event.preventDefault()
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'copy'
      isOver.value = true
    },
    dragleave: (event: DragEvent) => leavesArea(event) && leave(),
    // Comes only when no drag is under way. A program that ends in the middle of its drag reports nothing else.
    mousemove: leave,
    drop(event: DragEvent): void {
      leave()
      if (!carriesFiles(event)) return
      event.preventDefault()
      take([...(event.dataTransfer?.files ?? [])])
    },
  }
  return { isOver, fileDrop }
}

/** False while the drag only goes from one part of the area to another. */
export function leavesArea({ currentTarget, relatedTarget }: DragEvent): boolean {
  return !(currentTarget instanceof Node && relatedTarget instanceof Node && currentTarget.contains(relatedTarget))
}
