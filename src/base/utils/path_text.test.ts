import { posix, win32 } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { fileAddress, pathRules } from './path_text.ts'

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
  for (const path of paths) {
    expect(own.join([path, 'x.txt']), path).toBe(node.join(path, 'x.txt'))
    expect(own.join([path]), path).toBe(node.join(path))
    expect(own.basename(path), path).toBe(node.basename(path))
    expect(own.extname(path), path).toBe(node.extname(path))
    expect(own.dirname(path), path).toBe(node.dirname(path))
    const { dir, base, ext, name } = own.parse(path)
    expect({ dir, base, ext, name }, path).toEqual(
      (({ dir, base, ext, name }) => ({ dir, base, ext, name }))(node.parse(path)),
    )
  }
  expect(own.basename('/a/b.txt', '.txt')).toBe('b')
  expect(own.join([])).toBe('.')
})

test('a file address survives every sign of a path', () => {
  const path = '/home/我 #1/100%?.png'
  expect(decodeURI(new URL(fileAddress(path)).pathname)).toBe(decodeURI(pathToFileURL(path).pathname))
  expect(fileAddress('C:\\a b\\c.png')).toBe('file:///C:/a%20b/c.png')
})
