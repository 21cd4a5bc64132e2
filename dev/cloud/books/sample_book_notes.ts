import type { PDFDocumentProxy } from 'pdfjs-dist'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import type { CloudParts } from '../cloud.ts'
import { asset } from '../seed/assets.ts'

const DAY = 86_400_000

/** What a notebook wrote into "木拱桥图说": a note of each kind, on the words that it names. */
const NOTES = [
  { noteType: 0, readPage: 2, ago: 9, marker: '雨天桥上比桥下热闹。' },
  { noteType: 0, readPage: 3, ago: 5, marker: '单独一套都站不稳，穿在一起，就谁也倒不了。' },
  { noteType: 2, readPage: 3, ago: 4, marker: '桥面越重，咬得越紧', ulImagePath: ['book_extract.png'], bgMode: 0 },
  { noteType: 5, readPage: 3, ago: 4, pageContent: '', pwImagePath: 'book_page.png' },
] as const

/** The notebook's bookmarks in the same book. */
export const SAMPLE_BOOKMARKS = JSON.stringify({
  bookMarkInfo: [
    { readPage: 3, marker: '编木的画法' },
    { readPage: 5, marker: '' },
  ],
})

export async function seedBookNotes({ objects, shelf }: CloudParts, userId: string, bookCloudId: string, now: number) {
  const pdf = await getDocument({ data: new Uint8Array(asset('bridge.pdf')), verbosity: 0 }).promise
  for (const { noteType, ago, ...written } of NOTES) {
    const time = now - ago * DAY
    const images =
      'ulImagePath' in written ? written.ulImagePath : 'pwImagePath' in written ? [written.pwImagePath] : []
    for (const name of images) await objects.put(userId, 'image', name, asset(name))
    const textLineDatas = 'marker' in written ? await linesOf(pdf, written.readPage, written.marker) : []
    const privateData = { ...written, textLineDatas, page: images.length, totalPage: images.length }
    const readNoteInfo = JSON.stringify({ updateTime: time, privateData })
    shelf.saveNote(userId, {
      bookCloudId,
      noteType,
      content: JSON.stringify({ readNoteInfo }),
      cloudFileUrls: images,
      status: 0,
      createTime: time,
      modifyTime: time,
      sn: 'gad-tn',
    })
  }
  await pdf.loadingTask.destroy()
}

/** Where a phrase stands on a page, one rectangle for each line, in fractions of the page's width. */
async function linesOf(pdf: PDFDocumentProxy, pageNumber: number, phrase: string) {
  const page = await pdf.getPage(pageNumber)
  const { width, height } = page.getViewport({ scale: 1 })
  const signs = (await page.getTextContent()).items.flatMap((item) => {
    if (!('str' in item)) return []
    const text = Array.from(item.str.normalize('NFKC'))
    const [, , , size, x, y] = item.transform as number[]
    const step = item.width / text.length
    return text.map((sign, i) => ({ sign, left: (x ?? 0) + i * step, step, y: y ?? 0, size: size ?? 0 }))
  })
  const plain = (text: string) => text.normalize('NFKC')
  const start = signs
    .map(({ sign }) => sign)
    .join('')
    .indexOf(plain(phrase)) // every sign here is one unit long
  const marked = start < 0 ? [] : signs.slice(start, start + plain(phrase).length)
  const lines = Map.groupBy(marked, ({ y }) => Math.round(y))
  return [...lines.values()].flatMap((line) => {
    const [first, last] = [line[0], line.at(-1)]
    if (!first || !last) return []
    const top = height - first.y - first.size * 0.95
    const box = { left: first.left, top, right: last.left + last.step, bottom: top + first.size * 1.25 }
    const rectF = Object.fromEntries(Object.entries(box).map(([side, length]) => [side, length / width]))
    return [{ rectF, str: line.map(({ sign }) => sign).join('') }]
  })
}
