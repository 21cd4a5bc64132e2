import { isNoteResource } from '../../../base/note_resource.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { addressPath, fileAddress } from '../../../base/utils/path_text.ts'
import { hostOf, rememberNote } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { NOT_LOCAL } from './local_pictures.ts'
import { earlyPictures, PENDING_PICTURE } from './pending_pictures.ts'

/** How long the host's work on a picture waits, so that the text is in place first. */
const HOST_MS = 200

/** The addresses from which pasted pictures come, by their names. */
export type PictureSources = ReadonlyMap<string, string>

const ID = 'data-mce-jmq-id'

/**
 * Points the pictures of the editor's own HTML into the open note and has the host copy their files there. The
 * clipboard can be written by anyone: a local file that is no picture of this user's notes stays out.
 */
export function adoptPictures(editor: NoteEditor, profile: EditorProfile, content: DocumentFragment): PictureSources {
  const host = hostOf(profile)
  const sources = new Map<string, string>()
  for (const image of content.querySelectorAll('img')) {
    const stored = earlyPictures.get(image.getAttribute(ID) ?? '')
    if (!stored && image.matches(PENDING_PICTURE)) {
      // otherwise it is still on its way into this note
      if (!earlyPictures.has(image.getAttribute(ID) ?? '')) image.remove()
      continue
    }
    const source = stored?.src ?? image.getAttribute('src') ?? ''
    const name = stored?.objectName ?? image.getAttribute(ID)
    if (stored) image.setAttribute(ID, stored.objectName)
    const isLocal = !NOT_LOCAL.test(source)
    if (name === null && !isLocal) continue
    if (!isBareName(name) || !source) {
      image.remove()
      continue
    }
    // The host keeps count: one folder asked for, one file to copy.
    const folder = host.getResPath?.() ?? ''
    if (folder) copyLater(editor, profile, source, name)
    if (!folder || (isLocal && !isNoteResource(source, folder))) {
      image.remove()
      continue
    }
    const target = fileAddress(`${folder}/${name}`)
    for (const attribute of ['src', 'data-mce-src']) image.setAttribute(attribute, target)
    if (isLocal) sources.set(name, fileAddress(addressPath(source) ?? ''))
    const hasPageData = image.hasAttribute('data-data')
    if (profile.kind === 'pageText' && !hasPageData) addPageData(image, name)
    // A page has more room: in a narrower column only the width would shrink.
    if (profile.kind !== 'pageText' && hasPageData) image.removeAttribute('height')
  }
  return sources
}

/**
 * What is saved names the note's own file; until that has arrived, the picture is shown from where it comes. To be
 * called right behind the insertion, before the browser looks for the file.
 */
export function showSources(editor: NoteEditor, sources: PictureSources): void {
  for (const [name, source] of sources)
    for (const image of editor.getBody().querySelectorAll(`img[${ID}="${CSS.escape(name)}"]`)) {
      image.setAttribute('data-mce-src', image.getAttribute('src') ?? '')
      image.setAttribute('src', source)
    }
}

function addPageData(image: HTMLImageElement, name: string) {
  const pixels = (attribute: string) => Number.parseInt(image.getAttribute(attribute) ?? '', 10) || 0
  const data = { width: pixels('width'), height: pixels('height'), name }
  image.setAttribute('data-data', encodeURIComponent(JSON.stringify(data)))
}

/** The copy failed: the picture stands for its place in the note, where the host looks for it. */
function showOwnFile(editor: NoteEditor, name: string) {
  for (const image of editor.getBody().querySelectorAll(`img[${ID}="${CSS.escape(name)}"]`))
    image.setAttribute('src', image.getAttribute('data-mce-src') ?? '')
}

function copyLater(editor: NoteEditor, profile: EditorProfile, source: string, name: string) {
  const isSameNote = rememberNote(editor, profile)
  setTimeout(() => {
    const copied = hostOf(profile).addImgFile?.(source, name)
    copied
      ?.then(({ code, data }) => {
        if (!isSameNote()) return
        if (code !== 200 || !data) return showOwnFile(editor, name)
        const { objectName, imagePath, width = 0, height = 0 } = data
        const size = profile.kind === 'pageText' ? { width, height } : undefined
        const value = { oldObjectName: name, objectName, src: imagePath, ...size }
        editor.execCommand('jmqRefreshImage', false, value, { skip_focus: true })
      })
      .catch((error: unknown) => console.error('[editor] a pasted picture was not copied', error))
  }, HOST_MS)
}
