import { expect, test } from 'vitest'
import { extractExplicitWebfetchUrlsFromText, shouldAllowExplicitWebfetchPermission } from './web_access_policy.ts'

test.each([
  ['看看 https://a.com/x。再说', ['https://a.com/x']],
  ['（见 www.a.com）和 HTTP://B.com:80/#top', ['https://www.a.com/', 'http://b.com/']],
  ['"https://a.com/x?q=1&r=2"； https://a.com/x?q=1&r=2；', ['https://a.com/x?q=1&r=2']],
  ['xhttps://a.com ftp://a.com a.com www. https://', []],
])('the addresses written in %s', (text, addresses) => {
  expect(extractExplicitWebfetchUrlsFromText(text)).toEqual(addresses)
})

test.each([
  ['webfetch', ['https://a.com/x#part'], true],
  ['webfetch', ['https://a.com/x', 'https://b.com/'], false],
  ['webfetch', ['https://a.com/x).evil.com/'], false],
  ['webfetch', [], false],
  ['websearch', ['https://a.com/x'], false],
])('%s of %j', (permission, patterns, isAllowed) => {
  const ask = { permission, patterns, metadata: { url: patterns[0] }, paths: [] }
  expect(shouldAllowExplicitWebfetchPermission(ask, ['https://a.com/x'])).toBe(isAllowed)
})
