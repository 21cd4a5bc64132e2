/*
 * Fills a user's drive with sample folders and files. The folders are made first, since files are
 * placed by the ids these get. For each file the bytes go to the object store, with a published
 * thumbnail for a picture, and only then does the drive get the entry that refers to them.
 */
import { createHash } from 'node:crypto'
import { extname } from 'node:path'
import type { CloudParts } from '../cloud.ts'
import { asset } from '../seed/assets.ts'
import { inDaytime } from '../seed/daytime.ts'

const HOUR = 3_600_000

/** Name, sample material, folder. */
const FILES: readonly (readonly [string, string, string?])[] = [
  ['第三章二校样.pdf', 'bridge.pdf'],
  ['出版合同.docx', 'contract.docx'],
  ['济川桥.jpg', 'covered_bridge.jpg'],
  ['茶经.epub', 'tea.epub'],
  ['文赋.txt', 'wen.txt'],
  ['编木拱的做法.png', 'woven_arch.png'],
  ['封面初稿.jpg', 'cover_bridge.jpg'],
  ['考工记摘抄.png', 'kaogong_1.png'],
  ['选题会的白板.png', 'meeting_sheet.png'],
  ['纸样.jpg', 'paper_samples.jpg', '进山的照片'],
  ['晒萝卜的竹匾.jpg', 'radish_tray.jpg', '进山的照片'],
  ['廊桥初稿.pdf', 'bridge.pdf', '往年的书稿'],
]

export async function seedDrive({ drive, objects }: CloudParts, userId: string, now: number): Promise<void> {
  const { default: sharp } = await import('sharp') // only sample accounts need the large library
  // Maps each name to its new id. The folders are dated 3.1 and 6.2 hours back, before `inDaytime`
  // adjusts them.
  const folders = new Map(
    ['进山的照片', '往年的书稿'].map((name, i) => [
      name,
      drive.addFolder(userId, name, { updateTime: inDaytime(now - (i + 1) * 3.1 * HOUR) }).fileId,
    ]),
  )
  for (const [i, [fileName, material, folder = '']] of FILES.entries()) {
    const bytes = asset(material)
    // The object is named by its content, so the two entries made from `bridge.pdf` share one
    // object under two names.
    const name = createHash('md5').update(bytes).digest('hex').toUpperCase() + extname(fileName)
    const isPicture = /\.(?:jpg|png)$/.test(fileName)
    const dir = isPicture ? 'image' : 'attachment'
    await objects.put(userId, dir, name, bytes)
    if (isPicture) {
      // `sharp` crops to fill the square by default. The thumbnail is PNG data even where its name
      // ends in `.jpg`.
      await objects.put('public', dir, `thumbnail_${name}`, await sharp(bytes).resize(205, 205).png().toBuffer())
      objects.publish('public', dir, `thumbnail_${name}`)
    }
    // The ages grow by 17.317 hours per file, from about 17 hours for the first to 208 for the
    // twelfth. A file without a folder lies at the top.
    drive.addFile(userId, {
      fileName,
      fileSize: bytes.length,
      url: `${dir}/${name}`,
      thumbnail: isPicture ? `image/thumbnail_${name}` : '',
      parentId: folders.get(folder) ?? '',
      updateTime: inDaytime(Math.round(now - (i + 1) * 17.317 * HOUR)),
    })
  }
}
