import { api as showViewer } from 'v-viewer'
import { fileAddress } from '../../base/utils/path_text.ts'
import { isPageBuilt } from '../shared/built_pages.ts'

/** Shows a picture of a note large. `path` is where its file lies. */
export function showPicture(noteId: string, name: string, path: string): void {
  if (isPageBuilt('custom-prev')) return main.previewImageComplex(noteId, name)
  const options = { backdrop: true, button: false, keyboard: true, className: 'complex-preview' }
  showViewer({ images: [fileAddress(path)], options })
}
