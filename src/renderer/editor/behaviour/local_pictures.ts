import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'

/** Fails to load, so that the host looks for the picture by its stored name. */
const NO_PICTURE = 'about:invalid'
/** Stands before the address of a picture from the web until the user wants to see it; what is saved goes without. */
export const HIDDEN_PICTURE = 'about:blank#web:'
/** Any other address, a relative one too, names a file of this computer. */
export const NOT_LOCAL = /^(?:https?:|data:image\/|blob:)/i

/**
 * A note can come from anywhere, and its pictures can name any file of this computer. Only those that the host allows
 * are shown. The others keep their address in what is saved: on the device that wrote it, it may be a good one.
 */
export function setupLocalPictures(editor: NoteEditor, profile: EditorProfile): void {
  const waiting = new WeakSet<object>()
  editor.on('PreInit', () => {
    // markup that was taken from the editor as it stood there
    editor.parser.addNodeFilter('img', (images) => {
      for (const image of images) {
        const source = image.attr('src')
        if (source === NO_PICTURE) image.attr('src', image.attr('data-mce-src') ?? '')
        if (!source?.startsWith(HIDDEN_PICTURE)) continue
        waiting.add(image)
        image.attr('src', source.slice(HIDDEN_PICTURE.length))
        image.attr('data-mce-src', null)
      }
    })
    // behind the core's own filter, which copies `src` into `data-mce-src`, from where it is saved
    editor.parser.addAttributeFilter('src', (nodes) => {
      for (const node of nodes) {
        const source = node.attr('src')
        if (waiting.has(node)) node.attr('src', `${HIDDEN_PICTURE}${source}`)
        else if (
          source &&
          !source.startsWith('data:') &&
          !NOT_LOCAL.test(source) &&
          !hostOf(profile).isOwnPicture?.(source)
        )
          node.attr('src', NO_PICTURE)
      }
    })
  })
}

/** Copied HTML without the pictures that are not shown: the program that takes it would read their files. */
export function withoutHiddenPictures(editor: NoteEditor, html: string): string {
  const hidden = [...editor.getBody().querySelectorAll(`img[src="${NO_PICTURE}"]`)]
  if (!hidden.length) return html
  const sources = new Set(hidden.map((image) => image.getAttribute('data-mce-src')))
  const { body } = new DOMParser().parseFromString(`<!DOCTYPE html><body>${html}`, 'text/html')
  for (const image of body.querySelectorAll('img')) if (sources.has(image.getAttribute('src'))) image.remove()
  return body.innerHTML
}
