/** What the preview's menu does with the picture that is shown. */
import { h } from 'vue'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { type PreviewItem, PreviewMode } from './preview_lists.ts'

const JPEG_QUALITY = 0.95

export async function savePictureAs(item: PreviewItem, mode: string): Promise<void> {
  const isHandwritten = mode === PreviewMode.COMPLEX
  const name = shell.basename(item.name)
  const extension = shell.extname(name)
  const { canceled, filePath } = await shell.saveDialogSync({
    title: '保存文件',
    defaultPath: isHandwritten ? `${shell.basename(name, extension)}.jpg` : name,
    filters: isHandwritten
      ? [{ name: 'JPEG 图片', extensions: ['jpg'] }]
      : [{ name: '图片', extensions: [extension.slice(1) || 'jpg'] }],
  })
  if (canceled || !filePath) return
  if (isHandwritten && shell.extname(filePath).toLowerCase() !== '.jpg') return DoneMessage.error('请使用 JPG 格式保存')
  if (!isHere(item)) return tellMissing(mode)
  try {
    if (isHandwritten) await convertToJpeg(item.filepath, filePath)
    else await shell.copyFile(item.filepath, filePath)
  } catch (error) {
    shell.logger.error(isHandwritten ? '笔记图片转换失败' : '[preview] the picture was not saved', error)
    return DoneMessage.error('图片保存失败，请重试')
  }
  tellSaved(filePath)
}

export function copyPicture(item: PreviewItem, mode: string): void {
  if (isHere(item)) shell.send('write_clipboard_image', item.filepath)
  else tellMissing(mode)
}

const isHere = ({ filepath }: PreviewItem) => filepath !== '' && shell.existsSync(filepath)

const tellMissing = (mode: string) =>
  DoneMessage.error(mode === PreviewMode.CLOUD ? '请等待图片加载完成！' : '图片保存失败，请重试')

function tellSaved(path: string): void {
  const onClick = async () => {
    DoneMessage.close()
    const failure = await shell.openPath(path)
    if (failure) DoneMessage.error(failure)
  }
  const link = h('button', { type: 'button', class: 'link-button', onClick }, '查看')
  DoneMessage.html(h('div', ['保存成功 ', link]), 'success')
}

/** Handwriting is drawn on a clear ground, which JPEG does not have. */
async function convertToJpeg(from: string, to: string): Promise<void> {
  const { width, height } = shell.getImageSize(from)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('无法创建图片转换画布')
  const image = new Image()
  image.src = fileAddress(from)
  await image.decode().catch((error: unknown) => {
    throw new Error('图片加载失败', { cause: error })
  })
  context.fillStyle = '#ffffff'
  context.fillRect(0, 0, width, height)
  context.drawImage(image, 0, 0, width, height)
  const { code, msg } = await shell.writeImgSync(to, canvas.toDataURL('image/jpeg', JPEG_QUALITY))
  if (!code) throw new Error(msg || '图片转换失败')
}
