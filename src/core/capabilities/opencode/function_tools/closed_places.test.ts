import { expect, test } from 'vitest'
import { isOnOtherComputer } from '../common/path/places.ts'
import { assertOnThisComputer } from './closed_places.ts'

test.each([
  { filePath: ' \\\\server\\share\\a.txt' },
  { path: '//server/share' },
  { patchText: '*** Begin Patch\n*** Delete File: \\\\server\\share\\a.txt' },
])('%j would send the login to another computer', (args) => {
  expect(() => assertOnThisComputer(args)).toThrow('另一台计算机')
})

test("the user's own folders may lie on a server, and no other ones there", () => {
  const home = ['\\\\nas\\home\\lin']
  const paths = ['//NAS/home/lin/a.txt', '\\\\nas\\home\\linda', 'C:\\a.txt', '/a', 'https://a.cn/b.pdf']
  expect(paths.filter((path) => isOnOtherComputer(path, home))).toEqual(['\\\\nas\\home\\linda'])
})
