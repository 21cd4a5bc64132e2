import { expect, test } from 'vitest'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { Turn } from '../turn/turn.ts'
import { resolvePermissionResponse } from './permission_policy.ts'
import { extractExplicitWebfetchUrlsFromText, shouldAllowExplicitWebfetchPermission } from './web_access_policy.ts'

const BRIDGE = 'https://w.org/%E6%A1%A5_(%E6%B8%A9%E5%B7%9E)'

test.each([
  ['看看 https://a.com/x。再说', ['https://a.com/x']],
  ['（见 www.a.com）和 HTTP://B.com:80/#top', ['https://www.a.com/', 'http://b.com/']],
  ['"https://a.com/x?q=1&r=2"； https://a.com/x?q=1&r=2；', ['https://a.com/x?q=1&r=2']],
  ['[桥](https://a.com/x), 或 (https://w.org/a_(b)).', ['https://a.com/x', 'https://w.org/a_(b)']],
  ['读https://w.org/桥_(温州)', [BRIDGE, 'https://w.org/']],
  ["打开https://a.com/it's?看看", ["https://a.com/it's?%E7%9C%8B%E7%9C%8B", "https://a.com/it's"]],
  ['http://127.0.0.1:46588/open-model-note/file/delete?id=1 http://localhost/a', ['http://localhost/a']],
  ['xhttps://a.com ftp://a.com a.com www. https://', []],
])('the addresses written in %s', (text, addresses) => {
  expect(extractExplicitWebfetchUrlsFromText(text)).toEqual(addresses)
})

test.each([
  ['webfetch', ['https://a.com/x#part'], true],
  ['webfetch', ['HTTPS://A.com:443/x'], true],
  ['webfetch', ['https://a.com/x', 'https://b.com/'], false],
  ['webfetch', ['https://a.com/x).evil.com/'], false],
  ...[')', "'", ']', '"', '.', '，', '?'].map((sign) => ['webfetch', [`https://a.com/x${sign}`], false] as const),
  ['webfetch', [], false],
  ['websearch', ['https://a.com/x'], false],
] as const)('%s of %j', (permission, patterns, isAllowed) => {
  const ask = { permission, patterns, metadata: { url: patterns[0] }, paths: [] }
  expect(shouldAllowExplicitWebfetchPermission(ask, ['https://a.com/x'])).toBe(isAllowed)
})

test('a question from WeChat, too, leads only to addresses that it holds', async () => {
  const context = { source: 'wechat-remote', payload: { userMessage: '看看 https://a.com/x' } }
  const replyTo = async (permission: string, url: string) => {
    const ask = { permission, patterns: [url], metadata: { url }, paths: [] }
    return (await resolvePermissionResponse(ask, { context } as unknown as Turn, {} as RuntimeRef))?.reply
  }
  expect(await replyTo('webfetch', 'https://a.com/x')).toBe('once')
  expect(await replyTo('webfetch', 'https://b.com/?q=1')).toBe('reject')
  expect(await replyTo('websearch', '廊桥')).toBe('reject')
  expect(await replyTo('bash', 'ls')).toBe('once')
})
