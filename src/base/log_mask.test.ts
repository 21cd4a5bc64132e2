import { expect, test } from 'vitest'
import { maskText, maskValue } from './log_mask.ts'

const inner = JSON.stringify({ noteId: 'n1', readPwd: 'hushed\\"1', count: 2 })

test.each([
  ['an address query', 'GET /note/getDetail?noteId=n1&readPwd=hushed1&code=hushed2', '/note/getDetail?noteId=n1&'],
  ['a form', 'account=138&code=hushed&refreshToken=hushed&timestamp=5', 'timestamp=5'],
  ['an escaped address inside another', 'url=http%3A%2F%2Fa%3Ftoken%3Dhushed%26id%3D5', 'id%3D5'],
  ['JSON', inner, '"noteId":"n1"'],
  ['JSON inside JSON', JSON.stringify([JSON.stringify({ body: inner })]), 'count'],
  ['a secret cut off by the line', '{"userToken":"hushed', '"userToken":"***"'],
  ['a header', 'authorization: Bearer hushed.x, 200', 'authorization: ***'],
  ['a header record', '{"Authorization":"hushed","appKey":"gad-tn"}', 'gad-tn'],
  [
    'an object as the console shows it',
    "{ pwd: 'hushed\\'', 'user-token': \"hushed\", code: 'ENOENT', n: 5 }",
    "code: 'ENOENT', n: 5",
  ],
  ['a presigned address', 'PUT https://s3.example/n1/a.png?Expires=9&Signature=hushed done', '/n1/a.png?*** done'],
  ['a proxy address', 'via http://li:hushed@10.0.0.1:3128', '10.0.0.1:3128'],
  ['a cipher key', '[{"key":"username"},{"key":"hushed-hushed-hushed"}]', '"key":"username"'],
  ['a numeric password', '{"accessCode":70771234,"code":200}', '"code":200'],
])('%s keeps its secret and the rest stays readable', (_case, text, readable) => {
  const masked = maskText(text)
  expect(masked).not.toMatch(/hushed|7077/)
  expect(masked).toContain(readable)
})

test('pictures and note texts do not fill the log', () => {
  const picture = `data:image/png;base64,${'iVBORw0K'.repeat(5000)}`
  expect(maskText(`{"file":"${picture}"}`).length).toBeLessThan(200)
  const masked = maskValue({ picture, list: [{ pwd: 'hushed', code: '123456' }], code: 200, empty: { token: '' } })
  expect(masked).toMatchObject({ list: [{ pwd: '***', code: '***' }], code: 200, empty: { token: '' } })
  expect(JSON.stringify(masked).length).toBeLessThan(600)
})

test('what the user wrote is not logged, however short it is', () => {
  const note = {
    noteId: 'n1',
    html: '<p>hushed</p>',
    contentText: 'hushed',
    data: { title: 'hushed' },
    json: '["hushed"]',
  }
  expect(JSON.stringify(maskValue(note))).not.toContain('hushed')
  expect(maskValue(note)).toMatchObject({ noteId: 'n1', contentText: '(6 characters)' })
})
