import { NOTE_TYPE } from '../../../base/constants.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { webapi } from '../../shared/clients/web_api.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { touchNoteUpdateTime } from '../state/note_changes.ts'
import {
  findPicture,
  hasPicture,
  isOutdated,
  type PictureNote,
  pictureSource,
  registerPicture,
  writableNote,
} from './picture_note.ts'

interface PicturePath {
  readonly path: string
  /** The picture has been renamed. */
  readonly isNeedChange: boolean
  readonly objectName: string
}

const NOTHING: PicturePath = { path: '', isNeedChange: false, objectName: '' }

/** Where a picture of the note in the editor is: here, under the note's or its own other name, or in the cloud. */
export async function getImagePath(objectName: string): Promise<PicturePath> {
  const note = writableNote()
  if (!note) return NOTHING
  const { currentNoteId } = note
  let name = objectName
  let file = await findPicture(currentNoteId, objectName)
  const isNeedChange = !file
  if (!file) {
    name = (await coreApi.getObjectNameByOldId(currentNoteId, objectName)).data?.objectName ?? ''
    file = await (name ? findPicture(currentNoteId, name) : findUnderRealId(currentNoteId, objectName))
  }
  if (file) {
    if (isOutdated(note, '忽略过期会话的图片路径结果')) return NOTHING
    const path = pictureSource(file)
    await ensureAttachment(note, name || objectName, true)
    return isOutdated(note, '忽略过期会话的图片路径返回') ? NOTHING : { path, isNeedChange, objectName: name }
  }
  const path = await findInCloud(objectName)
  if (!path || isOutdated(note, '忽略过期会话的图片下载结果')) return NOTHING
  await ensureAttachment(note, objectName, false)
  return isOutdated(note, '忽略过期会话的图片下载返回') ? NOTHING : { path, isNeedChange: false, objectName }
}

const sought = new WeakMap<HTMLElement, string>()

/** A picture of the text that could not be shown is looked for once. */
export async function findMissingPicture(image: HTMLElement): Promise<void> {
  const name = image.getAttribute('data-mce-jmq-id')
  if (image.tagName !== 'IMG' || !name || sought.get(image) === name) return
  sought.set(image, name)
  try {
    const { path, isNeedChange, objectName } = await getImagePath(name)
    if (!path || image.getAttribute('data-mce-jmq-id') !== name) return
    image.setAttribute('src', path)
    // What is saved names the note's own file, also while the picture is shown from the cloud: that URL expires.
    if (path.startsWith('file:')) image.setAttribute('data-mce-src', path)
    else keepPictures()
    if (isNeedChange && objectName) {
      sought.set(image, objectName)
      image.setAttribute('data-mce-jmq-id', objectName)
    }
  } catch (error) {
    shell.logger.error('[rich_note] a picture was not found', name, error)
  }
}

const fetched = new Set<string>()

/** A note whose pictures were seen once shows them offline too, and its earlier versions can hold them. */
function keepPictures(): void {
  const noteId = writableNote()?.currentNoteId
  if (!noteId || fetched.has(noteId)) return
  fetched.add(noteId)
  coreApi.downloadNoteAttachments(noteId, NOTE_TYPE.RICH).catch((error: unknown) => {
    fetched.delete(noteId)
    shell.logger.error('[rich_note] the pictures stay in the cloud for now', noteId, error)
  })
}

async function findUnderRealId(noteId: string, objectName: string): Promise<string | undefined> {
  const { code, data } = await coreApi.getRealId(noteId)
  const realId = code === 200 ? data?.noteId : undefined
  return realId && realId !== noteId ? findPicture(realId, objectName) : undefined
}

async function findInCloud(objectName: string): Promise<string | undefined> {
  const userId = storag.getUserId()
  if (!userId || !objectName) return undefined
  const reply = await webapi.getDowloadUrl(userId, 'image', objectName)
  const found = reply.data.data as { code?: boolean; url?: string[] } | undefined
  return found?.code === true ? found.url?.[0] : undefined
}

/** Pictures that are shown belong to the note, also when its record had lost them. */
async function ensureAttachment({ currentNoteId }: PictureNote, objectName: string, isHere: boolean): Promise<void> {
  if (!objectName || hasPicture(objectName)) return
  try {
    const call = isHere ? coreApi.ensureImageAttachment : coreApi.addCloudeFileToNote
    const { code, data } = await call(currentNoteId, objectName)
    if (code !== 200) return
    registerPicture(currentNoteId, objectName)
    if (data && data.updateTime > 0) touchNoteUpdateTime(currentNoteId, data.updateTime)
  } catch (error) {
    shell.logger.error('getImagePath ensure attachment failed', currentNoteId, objectName, error)
  }
}
