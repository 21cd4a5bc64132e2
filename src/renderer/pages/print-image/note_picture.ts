import { type ImagePrint, MISSING_PICTURE } from '../../../base/note_export/print_jobs.ts'
import { HtmlCleaner, setHtml } from '../../shared/html/clean_html.ts'

/** A picture has two pixels for each of the page's. */
const PIXEL_RATIO = 2
/** Many programs open no picture that is longer. */
const LONGEST_PICTURE_PX = 32_767
const OWN_SOURCE = /^\s*(?:data|file):/i

const cleaner = new HtmlCleaner({ moreTags: ['style'], moreAttributes: ['id'] })

/** Puts the page that the core has written into the element; tells how many of its pictures could not be had. */
export async function showNote(job: Extract<ImagePrint, { htmlPath: string }>, element: HTMLElement): Promise<number> {
  const html = String(await shell.readFile(job.htmlPath))
  shell.logger.info('获取到的html元素', html.length)
  setHtml(
    element,
    cleaner.html(html, {
      // the core writes the addresses of the note's own pictures; a link must not lead to a file
      allowsFile: (_address, one) => one.tagName === 'IMG',
      ...(!job.loadsWebPictures && { edit: withoutWebPictures }),
    }),
  )
  if (job.extraCss) element.style.cssText = job.extraCss
  const isThere = await Promise.all([...element.querySelectorAll('img')].map(completePicture))
  await document.fonts.ready
  return isThere.filter((one) => !one).length
}

export class TooLongError extends Error {}

/** Writes the element as a PNG. A long one gets fewer pixels, as far as it can still be read. */
export async function drawNote(element: HTMLElement, path: string): Promise<void> {
  const { left: x, top: y, width, height } = element.getBoundingClientRect()
  const ratio = Math.min(PIXEL_RATIO, LONGEST_PICTURE_PX / height)
  if (ratio < 1) throw new TooLongError('the note is longer than a picture can be')
  await shell.invoke('capture-page', { x, y, width, height }, ratio, path)
}

function withoutWebPictures(content: DocumentFragment): void {
  for (const picture of content.querySelectorAll('img'))
    if (!OWN_SOURCE.test(picture.getAttribute('src') ?? '')) picture.removeAttribute('src')
}

/** Remote pictures come into the page; one that cannot be had goes, so that no broken frame is drawn. */
async function completePicture(picture: HTMLImageElement): Promise<boolean> {
  const source = picture.getAttribute('src')?.trim()
  try {
    if (!source) throw new Error('no source')
    if (!OWN_SOURCE.test(source)) {
      const data = await shell.invoke('fetch_picture', source)
      if (!data) throw new Error('the web has no such picture')
      picture.src = data
    }
    await picture.decode()
    return !source.endsWith(MISSING_PICTURE)
  } catch (error) {
    console.info('[print_image] a picture is left out', error)
    picture.remove()
    return false
  }
}
