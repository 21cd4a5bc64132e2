import { expect, test } from 'vitest'
import { fileTitle, freeName, proposedName } from './free_name.ts'

test('a hundred files of one title have names of their own, and none grows too long', () => {
  const names = new Set<string>()
  for (let file = 0; file < 100; file++) names.add(freeName('周报', '.docx', (name) => names.has(name)))
  expect([...names].slice(0, 3)).toEqual(['周报.docx', '周报(1).docx', '周报(1)(1).docx'])
  expect(names.size).toBe(100)
  expect(Math.max(...[...names].map((name) => name.length))).toBeLessThan(40)
})

test.each([
  ['a/b:c?', 'a-b：c？'],
  ['..', '未命名'],
  ['Li etc.', 'Li etc'],
  [' \n', '未命名'],
  ['换\n行', '换 行'],
  ['字'.repeat(200), '字'.repeat(64)],
])('%j is a file called %j', (title, name) => expect(fileTitle(title)).toBe(name))

test.each([
  ['合同.docx', '合同.docx'],
  ['合同', '合同.docx'],
  ['', '未命名.docx'],
])('%j is proposed as %j', (title, name) => expect(proposedName(title, 'docx')).toBe(name))
