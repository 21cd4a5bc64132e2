import { createHash } from 'node:crypto'
import { extname } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { ZipFile } from 'yazl'
import type { CloudParts } from '../cloud.ts'
import { asset } from '../seed/assets.ts'
import { SAMPLE_BOOKMARKS, seedBookNotes } from './sample_book_notes.ts'

const DAY = 86_400_000

/** The files that sample books open, with their covers. */
export const BOOK_FILES = [
  { name: '古文六篇.txt', file: 'wen.txt', cover: 'cover_wen.jpg' },
  { name: '茶经选读.epub', file: 'tea.epub', cover: 'cover_tea.jpg' },
  { name: '木拱桥图说.pdf', file: 'bridge.pdf', cover: 'cover_bridge.jpg' },
  { name: '印刷合同（草稿）.docx', file: 'contract.docx', cover: '' },
] as const

interface SampleBook {
  readonly name: string
  readonly file: string
  readonly cover?: string
  readonly folder?: string
  readonly progress?: number
  /** Where it was closed: the chapter and how much of it was read, in percent; of a PDF the pages before. */
  readonly place?: readonly [chapter: number, percent: number] | number
  readonly isTop?: number
  /** Of the maker's store: it has no file that could be fetched. */
  readonly isBought?: boolean
}

const SIDES = { 书架: 0, Office中心: 1 } as const
const FOLDERS: readonly (readonly [name: string, side: keyof typeof SIDES, parent?: string])[] = [
  ['廊桥', '书架'],
  ['地方志', '书架', '廊桥'],
  ['古籍', '书架'],
  ['闲书', '书架'],
  ['书稿', 'Office中心'],
  ['合同与报价', 'Office中心'],
]

const [WEN, TEA, BRIDGE, CONTRACT] = BOOK_FILES
const ownBook = (name: string) => ({ file: `${name}.epub`, cover: `cover_${name}.jpg` })
const SHELF: readonly SampleBook[] = [
  { name: '山里的桥.epub', ...ownBook('hill_bridges'), folder: '廊桥', progress: 25.7, place: [4, 0] },
  { ...BRIDGE, folder: '廊桥', progress: 20, place: 1 },
  { ...TEA, folder: '古籍', progress: 35.9, place: [2, 0] },
  { name: '考工记.epub', ...ownBook('crafts'), folder: '古籍', progress: 100, place: [3, 100] },
  { name: '廊桥初稿.txt', file: 'draft.txt', folder: '廊桥', progress: 4.2, place: [1, 24] },
  { ...WEN, folder: '古籍', progress: 61.1, place: [4, 0] },
  { name: '县志·桥梁卷.pdf', file: 'gazetteer.pdf', folder: '地方志' },
  { name: '天工开物.epub', ...ownBook('works'), folder: '古籍' },
  { name: '徐霞客游记.epub', file: TEA.file, cover: 'cover_travels.jpg', isBought: true },
  { name: '闲情偶寄.epub', ...ownBook('idle'), folder: '闲书', progress: 91.1, place: [3, 72] },
  { name: '采访须知.txt', file: 'interviews.txt', progress: 100, place: [3, 100] },
  { name: '第一章：下雨的时候.docx', file: CONTRACT.file, folder: '书稿', isTop: 1 },
  { ...CONTRACT, folder: '合同与报价' },
  { name: '三种内文纸报价.xlsx', file: 'prices.xlsx', folder: '合同与报价' },
  { name: '编辑体例.docx', file: CONTRACT.file },
]

/** A book's record as the cloud keeps it. */
export function bookRecord(book: SampleBook, time: number, fileUrl: string, bytes = asset(book.file)) {
  const extension = extname(book.name).slice(1)
  const isOffice = /^(?:docx|xlsx)$/.test(extension)
  const { name, progress = 0, place, isTop = 0, isBought } = book
  const info = { bookName: name, bookId: isBought ? 'store1' : '', createTime: time, extension }
  return {
    ...info,
    name,
    bookSource: isBought ? 2 : isOffice ? 4 : 1,
    bookReadInfo: JSON.stringify({
      ...info,
      bookSource: isBought ? 2 : 0,
      engine: extension === 'pdf' ? 1 : 2,
      fileSize: bytes.length,
      lastModified: time,
      readProgress: progress,
      sn: 'gad-tn',
      curPage: 0,
      ...(typeof place === 'number' && { pdfBookJson: JSON.stringify({ curPage: place }) }),
      ...(typeof place === 'object' && {
        vexoBookJson: JSON.stringify({ chapterOffset: 0, chapterIndex: place[0], chapterPercent: place[1] }),
      }),
    }),
    fileMd5: createHash('md5').update(bytes).digest('hex'),
    fileSize: bytes.length,
    fileUrl: isBought ? '' : fileUrl,
    isEncryptedPdf: 0,
    lastModified: time,
    parentFolderId: '0',
    progress,
    status: 0,
    thumb: book.cover ?? '',
    filePath: '',
    fileLastModified: time,
    isTop,
    topTime: isTop && time,
    sourceFrom: isOffice ? 1 : 0,
    sn: 'gad-tn',
  }
}

/** Stores the books' files for a user and their covers for everybody. */
export async function storeBookFiles(parts: CloudParts, userId: string): Promise<void> {
  for (const { file, cover } of BOOK_FILES) {
    await parts.objects.put(userId, 'attachment', file, asset(file))
    await storeCover(parts, cover)
  }
}

async function storeCover({ objects }: CloudParts, cover = ''): Promise<void> {
  if (!cover) return
  await objects.put('public', 'image', cover, asset(cover))
  objects.publish('public', 'image', cover)
}

export async function seedShelf(parts: CloudParts, userId: string, now: number): Promise<void> {
  const folders = new Map<string, string>()
  for (const [seq, [name, side, parent]] of FOLDERS.entries()) {
    const time = now - 40 * DAY + seq
    const place = { parentFolderId: folders.get(parent ?? '') ?? '0', sourceFrom: SIDES[side], seq }
    const folder = { name, ...place, bookSource: 1, status: 0, sn: 'gad-tn', createTime: time, updateTime: time }
    folders.set(name, String(parts.shelf.saveFolder(userId, folder).cloudId))
  }
  for (const [i, book] of SHELF.entries()) {
    const bytes = book.file === 'prices.xlsx' ? await makeWorkbook() : asset(book.file)
    const fileUrl = `book${i + 1}${extname(book.name)}`
    await parts.objects.put(userId, 'attachment', fileUrl, bytes)
    await storeCover(parts, book.cover)
    const record = bookRecord(book, now - (i + 1) * 1.7 * DAY, fileUrl, bytes)
    const place = { parentFolderId: folders.get(book.folder ?? '') ?? '0' }
    const isMarked = book.name === BRIDGE.name
    const saved = parts.shelf.saveBook(userId, { ...record, ...place, ...(isMarked && { bookMark: SAMPLE_BOOKMARKS }) })
    if (isMarked) await seedBookNotes(parts, userId, String(saved.cloudId), now)
  }
}

/** The least that spreadsheet programs open. */
async function makeWorkbook(): Promise<Buffer<ArrayBuffer>> {
  const rows = [
    ['纸张', '克重', '每令价格'],
    ['纯质纸', '80', '268'],
    ['胶版纸', '70', '196'],
    ['轻型纸', '70', '182'],
  ]
  const cell = (text: string) =>
    /^\d+$/.test(text) ? `<c><v>${text}</v></c>` : `<c t="inlineStr"><is><t>${text}</t></is></c>`
  const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
  const relations = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
  const packaging = 'http://schemas.openxmlformats.org/package/2006'
  const link = (type: string, target: string) =>
    `<Relationships xmlns="${packaging}/relationships"><Relationship Id="r1" Type="${relations}/${type}" Target="${target}"/></Relationships>`
  const type = 'application/vnd.openxmlformats-officedocument.spreadsheetml'
  const files = {
    '[Content_Types].xml': `<Types xmlns="${packaging}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${type}.sheet.main+xml"/><Override PartName="/xl/sheet1.xml" ContentType="${type}.worksheet+xml"/></Types>`,
    '_rels/.rels': link('officeDocument', 'xl/workbook.xml'),
    'xl/workbook.xml': `<workbook xmlns="${main}" xmlns:r="${relations}"><sheets><sheet name="报价" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': link('worksheet', 'sheet1.xml'),
    'xl/sheet1.xml': `<worksheet xmlns="${main}"><sheetData>${rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('')}</sheetData></worksheet>`,
  }
  const zip = new ZipFile()
  for (const [name, text] of Object.entries(files))
    zip.addBuffer(Buffer.from(`<?xml version="1.0" encoding="UTF-8"?>${text}`), name, { mtime: new Date('2026-01-01') })
  zip.end()
  return Buffer.from(await buffer(zip.outputStream))
}
