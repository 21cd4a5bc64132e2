import type { ImagePrint } from '../../../base/note_export/print_jobs.ts'
import { HtmlCleaner, setHtml } from '../../shared/html/clean_html.ts'

/** A picture has two pixels for each of the page's. */
const PIXEL_RATIO = 2
/** Many programs open no picture that is longer. */
const LONGEST_PICTURE_PX = 32_767
const PICTURE_LIMIT_MS = 20_000

const cleaner = new HtmlCleaner({ moreTags: ['style'], moreAttributes: ['id'] })

/** Puts the page that the core has written into the element, with every picture that can be had. */
export async function showNote(job: Extract<ImagePrint, { htmlPath: string }>, element: HTMLElement): Promise<void> {
  const html = String(await shell.readFile(job.htmlPath))
  shell.logger.info('获取到的html元素', html.length)
  // the core writes the addresses of the note's own pictures; a link must not lead to a file
  setHtml(element, cleaner.html(html, { allowsFile: (_address, one) => one.tagName === 'IMG' }))
  if (job.extraCss) element.style.cssText = job.extraCss
  await Promise.all([...element.querySelectorAll('img')].map(completePicture))
  await document.fonts.ready
}

export class TooLongError extends Error {}

/** Writes the element as a PNG. A long one gets fewer pixels, as far as it can still be read. */
export async function drawNote(element: HTMLElement, path: string): Promise<void> {
  const { left: x, top: y, width, height } = element.getBoundingClientRect()
  const ratio = Math.min(PIXEL_RATIO, LONGEST_PICTURE_PX / height)
  if (ratio < 1) throw new TooLongError('the note is longer than a picture can be')
  await shell.invoke('capture-page', { x, y, width, height }, ratio, path)
}

/** Remote pictures come into the page; one that cannot be had goes, so that no broken frame is drawn. */
async function completePicture(picture: HTMLImageElement): Promise<void> {
  const source = picture.getAttribute('src')?.trim()
  try {
    if (!source) throw new Error('no source')
    if (!/^(?:data|file):/i.test(source)) {
      const answer = await fetch(source, { mode: 'cors', signal: AbortSignal.timeout(PICTURE_LIMIT_MS) })
      if (!answer.ok) throw new Error(`status ${answer.status}`)
      picture.src = await dataAddress(await answer.blob())
    }
    await picture.decode()
  } catch (error) {
    console.info('[print_image] a picture is left out', error)
    picture.remove()
  }
}

function dataAddress(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(reader.result as string))
    reader.addEventListener('error', () => reject(reader.error ?? new Error('unreadable')))
    reader.readAsDataURL(blob)
  })
}
