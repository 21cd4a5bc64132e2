import { expect, test } from 'vitest'
import { StrivoBrowserHostService } from './browser_host_service.ts'

test('a snapshot is cleaned, and its references hold only for its session until the next one', () => {
  const host = new StrivoBrowserHostService()
  const call = { requestId: 'r', sessionId: 's', sessionToken: host.createSessionToken('r', 's') }
  const elements = [{ ref: 'a', name: '银行卡号' }, { name: 'no reference' }]
  const ref = '["1","a"]'
  expect(
    host.storeSnapshot(call, { url: 'https://me:pw@example.org/p?q#f', snapshotVersion: '1', elements }),
  ).toMatchObject({
    url: 'https://example.org/p',
    elements: [{ ref, sensitive: true }],
  })
  expect(host.validateSnapshotRef(call, ref)).toBeUndefined()
  expect(host.validateSnapshotRef({ ...call, sessionId: 'other' }, ref)?.error.code).toBe('BROWSER_SESSION_INVALID')
  host.storeSnapshot(call, { snapshotVersion: '2', elements })
  expect(host.validateSnapshotRef(call, ref)?.error.code).toBe('BROWSER_REF_STALE')
})
