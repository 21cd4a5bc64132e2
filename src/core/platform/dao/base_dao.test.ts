import { createDecipheriv } from 'node:crypto'
import { mkdtemp, readFile, readdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { BaseDao } from './base_dao.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'base-dao-'))
  return () => removeFolder(folder)
})

class SampleDao extends BaseDao {
  override dbName = 'sample_db.json'
}
const makeDao = () => new SampleDao({ userId: 'u1', cachePath: folder, booksPath: folder })

test('the stored form is the plain AES ciphertext of the compact JSON text', async () => {
  const dao = makeDao()
  expect(await dao.readJson(['default'])).toEqual(['default'])
  expect(await readdir(folder)).toEqual([])
  await dao.writeJson([])
  expect(await readFile(join(folder, 'sample_db.json'))).toHaveLength(16)
  const table = { list: [{ title: '读书笔记 <1>' }], version: 1 }
  await dao.writeJson(table)
  const { cryptkey, iv } = dao.AES_KEY
  const decipher = createDecipheriv('aes-128-cbc', cryptkey, iv)
  const bytes = await readFile(join(folder, 'sample_db.json'))
  expect(decipher.update(bytes, undefined, 'utf8') + decipher.final('utf8')).toBe(JSON.stringify(table))
  expect(await makeDao().readJson([])).toEqual(table)
})

test.each([
  ['cut short', (whole: Buffer) => whole.subarray(0, 15)],
  ['plain JSON in place of the encrypted form', () => Buffer.from('[1,2,3]')],
])('a damaged file reads as the default and is kept aside: %s', async (_case, damage) => {
  const dao = makeDao()
  const path = join(folder, 'sample_db.json')
  await dao.writeJson(['kept'])
  const damaged = damage(await readFile(path))
  await writeFile(path, damaged)
  expect(await dao.readJson('default')).toBe('default')
  const [left = ''] = await readdir(folder)
  expect(left).toMatch(/^sample_db\.json\.damaged-\d+$/)
  expect(await readFile(join(folder, left))).toEqual(damaged)
})
