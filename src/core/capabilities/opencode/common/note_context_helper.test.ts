import { expect, test } from 'vitest'
import { NOTE_CONTENT_UNAVAILABLE_MESSAGE, resolveModelContextContentByNoteId } from './note_context_helper.ts'

test.each([
  ['昨天网站报 502 Bad Gateway，已修复', undefined],
  ['502 Bad Gateway', `${NOTE_CONTENT_UNAVAILABLE_MESSAGE}（周报）`],
  ['<html><body><center>nginx</center></body></html>', `${NOTE_CONTENT_UNAVAILABLE_MESSAGE}（周报）`],
  [' ', '笔记内容为空：周报'],
  [new Error('HTTP 503'), `${NOTE_CONTENT_UNAVAILABLE_MESSAGE}（未命名笔记）`],
  [new Error('文件不存在'), '读取笔记内容失败（可能无权限）：文件不存在'],
])('a note that reads as %s', async (content, error) => {
  const read = () =>
    content instanceof Error ? Promise.reject(content) : Promise.resolve({ name: '周报', type: '10', content })
  const context = await resolveModelContextContentByNoteId('7', '', read)
  expect([context.ok, context.error, context.contentText]).toEqual([!error, error, error ? '' : content])
})
