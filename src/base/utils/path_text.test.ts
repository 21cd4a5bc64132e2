import { posix, win32 } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { addressPath, fileAddress, pathRules } from './path_text.ts'

const PATHS = [
  '/home/我/a.b.txt',
  '/home//x/../y/./z/',
  'notes/.hidden',
  'notes/name.',
  '../up/a',
  'a/../..',
  './',
  'plain',
  '/',
  '/only',
  '..',
]
const WINDOWS_PATHS = [...PATHS, 'C:\\Users\\我\\a.tar.gz', 'C:/mixed\\b/', 'D:\\', 'C:\\a\\..\\..\\b']

test.each([
  ['posix', posix, pathRules(false), PATHS],
  ['windows', win32, pathRules(true), WINDOWS_PATHS],
] as const)('reads and joins %s paths as Node does', (_name, node, own, paths) => {
  const read = (rules: typeof own | typeof node, join: (...parts: string[]) => string) =>
    paths.map((path) => {
      const { dir, base, ext, name } = rules.parse(path)
      const parts = [rules.basename(path), rules.extname(path), rules.dirname(path), dir, base, ext, name]
      return [path, join(path), join(path, 'x.txt'), ...parts]
    })
  expect(read(own, (...parts) => own.join(parts))).toEqual(read(node, (...parts) => node.join(...parts)))
  expect(own.basename('/a/b.txt', '.txt')).toBe('b')
  expect(own.join([])).toBe('.')
})

test('a file address survives every sign of a path', () => {
  const path = '/home/我 #1/100%?.png'
  expect(decodeURI(new URL(fileAddress(path)).pathname)).toBe(
    decodeURI(pathToFileURL(path, { windows: false }).pathname),
  )
  expect(fileAddress('C:\\a b\\c.png')).toBe('file:///C:/a%20b/c.png')
})

test.each([
  ['file:///home/%E6%88%91/a%20b.png?t=1', '/home/我/a b.png'],
  ['file:///C:/a.png', 'C:/a.png'],
  ['file:////server/a.png', '/server/a.png'],
  ['file:///%5C%5Cserver/a.png', '/server/a.png'],
])('%s names %s on this computer', (address, path) => expect(addressPath(address)).toBe(path))
