import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { fileStationLocalName, isExpired, localFileOf } from './file_station_item.ts'
import { resolveFilePortPush } from './push_message.ts'
import { splitFirstLink, wholeLink } from './text_links.ts'

const wrap = (content: unknown, times: number): unknown =>
  times ? { content: JSON.stringify(wrap(content, times - 1)) } : content

test.each([
  ['for everybody', {}, 0, true],
  ['deep in other contents', {}, 6, true],
  ['too deep', {}, 7, false],
  ['for another user', { userId: 'u2' }, 0, false],
  ['for another kind of computer', { toDevice: 'Mac' }, 0, false],
  ['for this one', { userId: 'u1', toDevice: 'Windows' }, 0, true],
  ['without an id', { fileId: 7 }, 0, false],
  ['of another service', { msgType: 'notes' }, 0, false],
])('a push %s', (_case, fields, depth, isTaken) => {
  const content = wrap({ msgType: 'filePort', fileId: 'f1', ...fields }, depth)
  const found = resolveFilePortPush({ event: 'dadoz-message', data: { content } }, 'u1', 'Windows')
  expect(found?.fileId).toBe(isTaken ? 'f1' : undefined)
})

test.each([
  [{ name: '报告.pdf', fileId: '88' }, '报告_88.pdf', '/files/报告_88.pdf'],
  [{ name: 'notes', fileId: '88' }, 'notes_88', '/files/notes_88'],
  [{ fileId: '88' }, '_88', '/files/_88'],
  [{ name: `${'校'.repeat(84)}.pdf`, fileId: '88' }, `${'校'.repeat(80)}_88.pdf`, `/files/${'校'.repeat(80)}_88.pdf`],
  [{ name: `1.${'校'.repeat(84)}`, fileId: '88' }, `1.${'校'.repeat(81)}_88`, `/files/1.${'校'.repeat(81)}_88`],
  [{ name: 'a.txt', fileId: '/../../x' }, 'a_/../../x.txt', ''],
  [{ name: 'a.txt', isLocalUpload: 1, filepath: '/home/a.txt' }, 'a_.txt', '/home/a.txt'],
])('the file of %j', (item, name, path) => {
  expect(fakeBridge.files.size).toBe(0)
  expect([fileStationLocalName(item), localFileOf(item, '/files')]).toEqual([name, path])
})

const DAY = 86_400_000
test.each([
  ['WeChat after a day', { source: 0, createTime: 1 }, DAY + 1, false],
  ['WeChat a moment later', { source: 0, createTime: 1 }, DAY + 2, true],
  ['at its very time', { source: 1, expireTime: 5 }, 5, true],
  ['never', { source: 1, expireTime: 0 }, DAY, false],
  ['marked by the cloud', { source: 3, expireFlag: 1 }, 0, true],
])('expired: %s', (_case, item, now, expected) => expect(isExpired(item, now)).toBe(expected))

test.each([
  ['example.org/a?b=1', 'https://example.org/a?b=1'],
  ['http://a-b.example.org:80', 'http://a-b.example.org:80'],
  ['www.example.com 看一下', 'https://www.example.com'],
  ['去 example.org 看', undefined],
  ['example.org\nb', undefined],
  ['javascript:alert(1)', undefined],
])('the text %j as an address', (text, address) => expect(wholeLink(text)).toBe(address))

test('only the first address of a text is a link, without the marks behind it', () => {
  expect(splitFirstLink('看 https://a.example/x?y=1。再看 http://b.example')).toEqual([
    '看 ',
    'https://a.example/x?y=1',
    '。再看 http://b.example',
  ])
  expect(splitFirstLink('(https://a.example/x).')).toEqual(['(', 'https://a.example/x', ').'])
})
