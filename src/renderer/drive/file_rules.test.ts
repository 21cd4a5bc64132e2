import { expect, test } from 'vitest'
import { downloadName, failureReport, objectNameOf, proposeFolderName, uploadRefusal } from './file_rules.ts'

test.each([
  ['report.pdf', 'report(1)(1).pdf'],
  ['a.b_c.pdf', 'a_b_c.pdf'],
  ['x：y.jpg', 'x_y.jpg'],
  ['/../../etc/passwd', '______etc_passwd'],
  ['..\\..\\a.pdf', '______a.pdf'],
  ['a\u202Efdp.exe', 'a_fdp.exe'],
  ['..', '__'],
  ['', '_'],
])('the cloud file %j is saved as %j', (name, saved) => {
  expect(downloadName(name, (one) => ['report.pdf', 'report(1).pdf'].includes(one))).toBe(saved)
})

test.each([
  [{ url: 'https://store.example/u/attachment/AB%2012.pdf?signature=1' }, 'AB 12.pdf'],
  [{ url: ' ', fileUrl: 'attachment/A.pdf#page' }, 'A.pdf'],
  [{}, undefined],
])('the object of %j', (row, name) => expect(objectNameOf({ fileType: 'ebook', ...row })).toBe(name))

test.each([
  ['PDF', 104_857_600, undefined],
  ['pdf', 104_857_601, '文件大小不能超过100M'],
  ['jpg', 10_485_761, '图片大小不能超过10M'],
  ['apk', 1, '文件格式不支持上传'],
])('an upload of a %s with %i bytes', (kind, size, refusal) => expect(uploadRefusal(kind, size)).toBe(refusal))

test('a new folder counts on from the highest number', () => {
  const names = ['新建文件夹', '新建文件夹2', '新建文件夹x', '新建文件夹 7', '桥9']
  expect(proposeFolderName(names.map((dirName) => ({ dirName })))).toBe('新建文件夹8')
})

test('a report names three failures and counts all', () => {
  expect(failureReport(['a', 'b', 'c', 'd'])).toBe('部分文件下载失败：a、b、c等4个文件')
})
