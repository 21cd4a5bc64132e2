import { isNoteResource } from '../../../base/note_resource.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { hostOf, rememberNote } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'

/** How long the host's work on a picture waits, so that the text is in place first. */
export const HOST_MS = 200

const ID = 'data-mce-jmq-id'
const LOCAL = /^(?:file:|[a-z]:|[\\/])/i

/**
 * Points the pictures of the editor's own HTML into the open note and has the host copy their files there. The
 * clipboard can be written by anyone: a local file that is no picture of this user's notes stays out.
 */
export function adoptPictures(editor: NoteEditor, profile: EditorProfile, content: DocumentFragment): void {
  const host = hostOf(profile)
  for (const image of content.querySelectorAll('img')) {
    const source = image.getAttribute('src') ?? ''
    const name = image.getAttribute(ID)
    const isLocal = LOCAL.test(source)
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
    if (profile.kind === 'pageText' && !image.hasAttribute('data-data')) addPageData(image, name)
  }
}

function addPageData(image: HTMLImageElement, name: string) {
  const pixels = (attribute: string) => Number.parseInt(image.getAttribute(attribute) ?? '', 10) || 0
  const data = { width: pixels('width'), height: pixels('height'), name }
  image.setAttribute('data-data', encodeURIComponent(JSON.stringify(data)))
}

function copyLater(editor: NoteEditor, profile: EditorProfile, source: string, name: string) {
  const isSameNote = rememberNote(editor, profile)
  setTimeout(() => {
    const copied = hostOf(profile).addImgFile?.(source, name)
    copied
      ?.then(({ code, data }) => {
        if (code !== 200 || !data || !isSameNote()) return
        const { objectName, imagePath, width = 0, height = 0 } = data
        const size = profile.kind === 'pageText' ? { width, height } : undefined
        editor.execCommand('jmqRefreshImage', false, { oldObjectName: name, objectName, src: imagePath, ...size })
      })
      .catch((error: unknown) => console.error('[editor] a pasted picture was not copied', error))
  }, HOST_MS)
}
