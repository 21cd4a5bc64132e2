import { expect, test } from 'vitest'
import { isNoteResource } from './note_resource.ts'

const OWN = '/home/南/notes/user/n2/res'

test.each([
  ['another note', 'file:///home/%E5%8D%97/notes/user/n1/res/a.png', OWN, true],
  ['the same note, as a path', `${OWN}/a%20b.png`, OWN, true],
  ['a path of Windows', 'C:/data/user/n1/res/a.png', 'C:\\data\\user\\n2\\res', true],
  ['its address', 'file:///C:/data/user/n1/res/a.png', 'C:\\data\\user\\n2\\res', true],
  ['another user', 'file:///home/南/notes/other/n1/res/a.png', OWN, false],
  ['the way out', 'file:///home/南/notes/user/../res/a.png', OWN, false],
  ['the way out, written otherwise', 'file:///home/南/notes/user/n1/res/..%2f..%2fsecret.png', OWN, false],
  ['another file of the note', 'file:///home/南/notes/user/n1/note/a.png', OWN, false],
  ['another computer', 'file://server/home/南/notes/user/n1/res/a.png', OWN, false],
  ['a malformed address', 'file:///home/%E5%8/notes/user/n1/res/a.png', OWN, false],
  ['no open note', 'file:///a/res/a.png', '', false],
])('%s', (_case, address, own, isResource) => {
  expect(isNoteResource(address, own)).toBe(isResource)
})
