/** Makes a text note of what the assistant has written, with its pictures. */
import { NOTE_TYPE } from '../../../base/constants.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { addressPath } from '../../../base/utils/path_text.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { htmlOf } from '../../shared/html/clean_html.ts'
import { findFiles } from '../../shared/local_files.ts'

export interface ExportImageEntry {
  /** The picture's name among the note's files. */
  readonly objectName: string
  readonly sourcePath: string
}

const SHOWN_WITHOUT_TEXT = 'img, table, svg, canvas, video, audio, iframe, math'

/** Undefined when there is nothing to keep. */
export async function createNoteFromHtml(noteName: string, html: string): Promise<{ noteId: string } | undefined> {
  const content = contentOf(html)
  for (const link of content.querySelectorAll('a')) link.replaceWith(...link.childNodes, addressBeside(link))
  if (!content.textContent?.trim() && !content.querySelector(SHOWN_WITHOUT_TEXT)) return undefined
  // the name has a field of its own
  const [first] = content.children
  const title = first?.matches('h1, h2, h3') && first.textContent?.trim() === noteName ? first : undefined
  // one of several is the heading of its chapter
  if (title?.nextElementSibling && content.querySelectorAll(title.localName).length === 1) title.remove()
  const pictures = await rewriteExportHtmlImages(content)
  const stored = htmlOf(content).trim()
  const { code, msg, data } = await coreApi.createNote({ noteName, html: stored, contentText: removeHtml(stored) })
  if (code !== 200 || !data) throw new Error(msg || '导出为文字笔记失败')
  if (!data.noteId) throw new Error('创建文字笔记失败')
  for (const { sourcePath, objectName } of pictures) {
    const added = await coreApi.addImgFile(data.noteId, sourcePath, objectName)
    if (added.code !== 200) throw new Error(added.msg || '导出图片附件写入失败')
  }
  return { noteId: data.noteId }
}

/** A link leads nowhere once the note is on the notebook, so an address that its words don't hold stands beside them. */
function addressBeside(link: HTMLAnchorElement): string {
  const [, scheme = '', rest = ''] = /^(https?:\/\/|mailto:|tel:)(.+)$/i.exec(link.getAttribute('href') ?? '') ?? []
  const address = /^http/i.test(scheme) ? scheme + rest : rest.replace(/\?.*$/s, '')
  const plain = (text: string) => text.replace(/[\s()-]|\/$/g, '')
  return !address || plain(link.textContent ?? '').includes(plain(address)) ? '' : `（${address}）`
}

export function openNewNote(noteId: string): void {
  appEvent.emit('update_list', { preserveCurrentNote: true })
  main.emitEvent('REFRESH_BAR')
  appEvent.emit('switch-tabs', NOTE_TYPE.RICH, noteId)
}

function contentOf(html: string): DocumentFragment {
  const content = new DOMParser().parseFromString(html, 'text/html')
  const fragment = content.createDocumentFragment()
  fragment.append(...content.body.childNodes)
  return fragment
}

/** Names each local picture as the note will keep it. One that is gone leaves its name and address as text. */
async function rewriteExportHtmlImages(content: DocumentFragment): Promise<ExportImageEntry[]> {
  const entries = new Map<string, ExportImageEntry>()
  const pictures = [...content.querySelectorAll('img')].flatMap((picture) => {
    const address = picture.getAttribute('src')?.trim() ?? ''
    const sourcePath = /^file:\/\//i.test(address) ? addressPath(address) : ''
    return sourcePath ? [{ picture, address, sourcePath }] : []
  })
  const found = new Set((await findFiles(pictures.map(({ sourcePath }) => sourcePath))).map(({ path }) => path))
  for (const { picture, address, sourcePath } of pictures) {
    if (found.has(sourcePath)) {
      const entry = entries.get(sourcePath) ?? { sourcePath, objectName: await buildImageObjectName(sourcePath) }
      entries.set(sourcePath, entry)
      picture.dataset.mceJmqId = entry.objectName
    } else {
      const label = picture.alt || picture.title || shell.basename(sourcePath) || '图片'
      const line = content.ownerDocument.createElement('p')
      line.textContent = `[${label.replace(/[\\[\]]/g, String.raw`\$&`)}](${address})`
      const place = picture.closest('p') ?? picture
      place.after(line)
      picture.remove()
    }
  }
  return [...entries.values()]
}

/** One sign short of a whole digest: the note store would give a whole one another name. */
async function buildImageObjectName(path: string): Promise<string> {
  const digest = await shell.readFileMd5(path)
  const extension = shell.extname(path)
  if (!digest || !extension) throw new Error('图片对象名生成失败')
  return `${Date.now()}_${digest.slice(0, 31)}${extension}`
}
