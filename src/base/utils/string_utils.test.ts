import { expect, test } from 'vitest'
import * as strings from './string_utils.ts'
import { testMobileRules, testPasswordRules } from './validate.ts'

test.each([
  ['an escaped slash stays', strings.getUrlParamsString('http://a/b?x=1&fileid=x%2Fy%E4%B8%AD', 'fileid'), 'x%2Fy中'],
  ['a whole text is searched', strings.getUrlParamsString('fileid=7&b=2', 'fileid'), '7'],
  ['only whole names count', strings.getUrlParamsString('?myid=7', 'id'), ''],
  ['trimHtml', strings.trimHtml('<p>a</p>\r\n  <!-- x\n --><b>c /* d */</b>'), '<p>a</p><b>c</b>'],
  ['Quote', strings.Quote('a.b|c-[d]'), 'a\\.b\\|c\\-\\[d\\]'],
  ['pathFormat', strings.pathFormat('a:b/c?"d\' (e)|%'), 'a：b-c？“d` （e）--'],
  ['pathFormat of a turned name', strings.pathFormat('a\u202Egpj.exe'), 'agpj.exe'],
  ['pathFormat of no text', strings.pathFormat(7), ''],
  ['escapeHtmlEntities', strings.escapeHtmlEntities("a & <b/>’'"), "a &amp; &lt;b&#x2F;&gt;&#x2019;'"],
  ['a lone surrogate', strings.safeEncodeURIComponent('中\ud800'), '%E4%B8%AD%EF%BF%BD'],
])('%s', (_case, result, expected) => {
  expect(result).toBe(expected)
})

test('random digits come in the number asked for, six otherwise', () => {
  expect([strings.randomString(), strings.randomString(0), strings.randomString(300)]).toEqual([
    expect.stringMatching(/^\d{6}$/),
    expect.stringMatching(/^\d{6}$/),
    expect.stringMatching(/^(?=.*0)(?=.*9)\d{300}$/),
  ])
})

test('a mind map is summed up in order, to 80 characters', () => {
  const leaf = (text: string) => ({ data: { text } })
  const root = { data: { _oldText: 'root' }, children: [{ ...leaf('a'), children: [leaf('b')] }, leaf(''), leaf('c')] }
  expect(strings.summaryMind(root)).toBe('root a b c')
  expect(strings.getAllTexts(root)).toEqual(['root', 'a', 'b', 'c'])
  expect(strings.summaryMind({ ...leaf('x'.repeat(79)), children: [leaf('yz')] })).toBe(`${'x'.repeat(79)} `)
})

test('the account form refuses what the cloud would', () => {
  expect(['13800000000', '12800000000', '1380000000', ''].map(testMobileRules)).toEqual([true, false, false, false])
  const passwords = ['12345', '123456', '1'.repeat(16), '1'.repeat(17), '123\n4567']
  expect(passwords.map(testPasswordRules)).toEqual([false, true, true, false, false])
})
