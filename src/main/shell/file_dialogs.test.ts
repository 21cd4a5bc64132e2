import { expect, test } from 'vitest'
import { withExtension } from './file_dialogs.ts'

test.each([
  ['/out/周报', ['docx'], '/out/周报.docx'],
  ['/out/周报.v2', ['docx'], '/out/周报.v2.docx'],
  ['/out/周报.DOCX', ['docx'], '/out/周报.DOCX'],
  ['/out/a.jpg', ['png', 'jpg'], '/out/a.jpg'],
  ['/out/a', ['*'], '/out/a'],
])('a file saved as %s of %j is %s', (path, extensions, complete) =>
  expect(withExtension(path, [{ name: 'files', extensions }])).toBe(complete),
)
