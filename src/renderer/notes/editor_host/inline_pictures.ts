import { PENDING_PICTURE } from '../../editor/behaviour/pending_pictures.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { filesOf } from '../open/conflict_copy.ts'
import { markEditorChanged } from './editor_edits.ts'
import { theEditor } from './editor_instance.ts'
import { withPictureFile } from './picture_files.ts'
import { pictureSource, registerPicture } from './picture_note.ts'
import { isRichEditorSessionActive, type RichEditorSession } from './rich_editor_session.ts'

const INLINE = /^data:image\/(png|jpe?g|gif|webp|bmp);base64,/i
const LIMIT_BYTES = 10 * 1024 * 1024

/**
 * Makes the pictures that stand in a text itself into files of the note. When one of them fails the text comes back as
 * it was; pictures stored before stay stored, and the next try finds them.
 */
export async function convertBase64ImagesToAttachments(
  session: RichEditorSession | undefined,
  html: string,
): Promise<{ html: string; changed: boolean; failed: boolean }> {
  const noteId = session?.noteId && filesOf(session.noteId)
  const isHere = () => isRichEditorSessionActive(session)
  if (!html || !noteId || !isHere()) return { html, changed: false, failed: false }
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  let changed = false
  let failed = false
  for (const image of body.querySelectorAll('img')) {
    const source = image.getAttribute('src') ?? ''
    if (!INLINE.test(source)) continue
    if (!isHere()) return { html, changed: false, failed: true }
    try {
      const stored = await store(noteId, source, isHere)
      for (const name of ['src', 'data-mce-src']) image.setAttribute(name, stored.src)
      image.setAttribute('data-mce-jmq-id', stored.objectName)
      changed = true
    } catch (error) {
      failed = true
      shell.logger.error('历史 Base64 图片附件化失败', noteId, error)
    }
  }
  return { html: changed && !failed ? body.innerHTML : html, changed, failed }
}

/** Tried again when the note is opened next, not with each save: decoding a large one holds up the typing. */
const tried = new WeakSet<HTMLImageElement>()

/**
 * Does the same for the text in the editor while it can be read and written in. A picture stays in the text until it is
 * stored; its new address is an edit.
 */
export async function attachInlinePictures(session: RichEditorSession): Promise<void> {
  const images =
    theEditor()?.getBody().querySelectorAll<HTMLImageElement>('img:is([src^="data:"], [src^="blob:"])') ?? []
  for (const image of images) {
    if (image.matches(PENDING_PICTURE)) continue
    const source = dataOf(image.getAttribute('src') ?? '')
    if (!source || tried.has(image)) continue
    tried.add(image)
    const { html, changed, failed } = await convertBase64ImagesToAttachments(session, `<img src="${source}">`)
    if (!isRichEditorSessionActive(session)) return
    if (failed) shell.logger.error('文字笔记 Base64 图片迁移失败，保留原正文等待重试', session.noteId)
    if (!changed || failed) continue
    const stored = new DOMParser().parseFromString(html, 'text/html').querySelector('img')
    for (const name of ['src', 'data-mce-src', 'data-mce-jmq-id'])
      image.setAttribute(name, stored?.getAttribute(name) ?? '')
    markEditorChanged()
  }
}

/** The editor shows pictures that came as data from its own memory. */
function dataOf(source: string): string {
  const kept = theEditor()?.editorUpload.blobCache.getByUri(source)
  return kept ? `data:${kept.blob().type};base64,${kept.base64()}` : source.startsWith('data:') ? source : ''
}

async function store(noteId: string, source: string, isHere: () => boolean) {
  const type = INLINE.exec(source)?.[1]?.toLowerCase() ?? 'png'
  const extension = type.startsWith('jp') ? 'jpg' : type
  const bytes = Uint8Array.from(atob(source.replace(INLINE, '').replace(/\s/g, '')), (sign) => sign.charCodeAt(0))
  if (bytes.length > LIMIT_BYTES) throw new Error('图片超过 10MB 限制')
  // the core takes files by their ending and names them as it is told
  return withPictureFile(bytes, 'png', async (path) => {
    const name = `${noteId}_${await shell.readFileMd5(path)}.${extension}`
    const { code, msg, data } = await coreApi.addImgFile(noteId, path, name)
    if (!isHere() || code !== 200 || !data?.imagePath) throw new Error(msg || '图片附件化失败')
    const objectName = data.objectName || name
    registerPicture(noteId, objectName)
    return { objectName, src: pictureSource(data.imagePath) }
  })
}
