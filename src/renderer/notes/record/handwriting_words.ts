/** What was written by hand during a recording, as words. */
import { fieldsOf } from '../../../base/is_record.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { webapi } from '../../shared/clients/web_api.ts'
import { fetchNoteFile } from '../note_files.ts'

/** Reads one picture after the other; those that cannot be read are left out. */
export async function collectHandwritingOcrWords(
  noteId: string,
  pictures: readonly string[],
  isWanted: () => boolean,
): Promise<{ readonly text: string }[]> {
  const words: { text: string }[] = []
  for (const name of new Set(pictures)) {
    if (!isWanted()) break
    try {
      const path = await fetchNoteFile(noteId, 'image', name, isWanted)
      if (!path) continue
      const picture = (await imageToJpegBase64(path)) || (await shell.fileToBase64(path))
      const reply = picture ? await webapi.getOcrResult(picture, storag.getUserId()) : undefined
      if (reply && isCloudSuccess(reply)) words.push(...wordsOf(reply.data.data))
    } catch (error) {
      shell.logger.error('[record_note] a page was not read', name, error)
    }
  }
  return words
}

function wordsOf(result: unknown): { text: string }[] {
  const listIn = (owner: unknown, name: string): unknown[] => {
    const list = fieldsOf(owner)[name]
    return Array.isArray(list) ? list : []
  }
  return listIn(result, 'pages')
    .flatMap((page) => listIn(page, 'lines'))
    .flatMap((line) => listIn(line, 'words'))
    .map((word) => fieldsOf(word)['content'])
    .filter((text): text is string => typeof text === 'string' && text !== '')
    .map((text) => ({ text }))
}

/** Ink lies on a clear ground, which a JPEG would make black. Empty when the browser cannot show or hand out the picture. */
async function imageToJpegBase64(path: string): Promise<string> {
  const picture = new Image()
  picture.src = fileAddress(path)
  try {
    await picture.decode()
    const canvas = document.createElement('canvas')
    canvas.width = picture.naturalWidth
    canvas.height = picture.naturalHeight
    const context = canvas.getContext('2d')
    if (!context) return ''
    context.fillStyle = 'white'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(picture, 0, 0)
    return canvas.toDataURL('image/jpeg').split(',')[1] ?? ''
  } catch {
    return '' // the file itself serves as well
  }
}
