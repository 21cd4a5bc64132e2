import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import config from '../../../../base/config.ts'
import { buildSignedFormBody } from './opencode_signing.ts'

test('a form is signed over its unescaped, non-empty values in code-unit order', () => {
  const pairs = [...buildSignedFormBody({ text: 'a b&c', empty: '', count: 0, Zone: 'x', istv: 'mine' })]
  expect(pairs.map(([name]) => name).join()).toBe('Zone,appKey,count,istv,nonce,text,timestamp,sign')
  const signed = [...pairs.slice(0, -1), ['secret', config.APP.APP_SECRET]].map((pair) => pair.join('=')).join('&')
  const sign = createHash('sha256').update(signed).digest('hex').toUpperCase()
  expect(Object.fromEntries(pairs)).toMatchObject({ istv: 's', text: 'a b&c', sign })
})
