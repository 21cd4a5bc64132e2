import { chmod, mkdir, mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { beforeEach, expect, test } from 'vitest'
import { makeMobi } from '../../testing/make_mobi.ts'
import { BookDao } from '../../domains/book/repo/book_dao.ts'
import { BookDirDao } from '../../domains/book/repo/book_dir_dao.ts'
import { BookService } from '../../domains/book/service/book_service.ts'
import { convertMobi2Epub } from './mobi_tool.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'mobi-'))
  return () => removeFolder(folder)
})

/** Stands in for the converter: takes "-c -e SOURCE" as the real one does. */
async function makeTool(lines: string): Promise<string> {
  const tool = join(folder, 'mobitool')
  await writeFile(tool, `#!/bin/sh\n[ "$1 $2" = "-c -e" ] || exit 9\n${lines}\n`)
  await chmod(tool, 0o644)
  return tool
}
const TOOL = 'cat "$3" > "${3%.*}.epub"; echo "Saving cover to ${3%.*}.jpg"'

test('an imported Kindle book gets its EPUB and its cover', async () => {
  const tool = await makeTool(TOOL)
  const owner = { userId: 'u1', cachePath: folder, booksPath: join(folder, 'books') }
  const [books, folders] = [new BookDao(owner), new BookDirDao(owner)]
  await Promise.all([mkdir(owner.booksPath), books.open(), folders.open()])
  const service = new BookService(books, folders, (path) => convertMobi2Epub(path, true, tool))
  const source = join(folder, '茶 经.azw3')
  await writeFile(source, 'book')
  const localId = await service.addBook({ name: '茶经', fileLocalPath: source, isLocalUpload: '1' })
  await expect.poll(() => service.getById(localId)?.thumbPath).toBe(join(folder, '茶 经.jpg'))
  expect(await readFile(join(folder, '茶 经.epub'), 'utf8')).toBe('book')
})

test('the system has a converter that reads a Kindle book', async () => {
  const cover = await sharp({ create: { width: 60, height: 90, channels: 3, background: 'red' } })
    .jpeg()
    .toBuffer()
  const source = join(folder, '茶 经.mobi')
  await writeFile(source, makeMobi('茶经', '<html><body><p>茶者，南方之嘉木也。</p></body></html>', cover))
  expect(await readFile(await convertMobi2Epub(source))).toEqual(cover)
  expect((await readFile(join(folder, '茶 经.epub'))).toString('latin1', 0, 2)).toBe('PK')
})

test.each([
  ['no converter', undefined, 'Binary file not found: '],
  ['a book that it cannot read', 'exit 3', 'mobitool process exited with code 3'],
])('%s is said clearly', async (_case, lines, message) => {
  const source = join(folder, 'a.mobi')
  await writeFile(source, 'book')
  const tool = lines ? await makeTool(lines) : join(folder, 'missing')
  await expect(convertMobi2Epub(source, true, tool)).rejects.toThrow(message)
})
