import { tryAgain } from './note_pictures.ts'
import type { BookNoteView } from './note_views.ts'

/** Draws the notes of one page over it, under the text that can be selected. */
export function drawMarks(page: HTMLElement, notes: readonly BookNoteView[]): void {
  page.querySelector('.pdf-marks')?.remove()
  if (!notes.length) return
  const layer = document.createElement('div')
  layer.className = 'pdf-marks'
  // rectangles are fractions of the page's width, down the page too
  const down = page.clientWidth / page.clientHeight
  const percent = (fraction: number) => `${fraction * 100}%`
  for (const { id, type, textLineDatas = [], pwImage } of notes) {
    for (const { left, top, right, bottom } of textLineDatas) {
      const mark = document.createElement('i')
      mark.className = type
      mark.dataset['note'] = id
      const [width, height] = [percent(right - left), percent((bottom - top) * down)]
      Object.assign(mark.style, { left: percent(left), top: percent(top * down), width, height })
      layer.append(mark)
    }
    if (pwImage) {
      const handwriting = Object.assign(new Image(), { className: type, alt: '', src: pwImage })
      handwriting.addEventListener('error', tryAgain)
      layer.append(handwriting)
    }
  }
  page.querySelector('.canvasWrapper')?.after(layer)
}

/** The note whose mark lies under the pointer; the text above it takes the click. */
export function noteAt({ clientX, clientY }: MouseEvent, area: HTMLElement): string | undefined {
  const marks = area.querySelectorAll<HTMLElement>('.pdf-marks > [data-note]')
  return [...marks].find((mark) => {
    const { left, top, right, bottom } = mark.getBoundingClientRect()
    return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
  })?.dataset['note']
}
