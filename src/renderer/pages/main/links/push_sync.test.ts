import { expect, test, vi } from 'vitest'
import { RELAY_CHANNEL } from '../../../../base/ipc/envelope.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { handleDAdozSilentSync } from './push_sync.ts'

const wrap = (value: unknown, levels: number): unknown =>
  levels ? { content: levels % 2 ? JSON.stringify(wrap(value, levels - 1)) : wrap(value, levels - 1) } : value
const push = (content: unknown) => ({ event: 'dadoz-message', data: { content } })

test.each<[string, unknown, string | undefined]>([
  ['notes', push({ type: '1' }), 'notes'],
  ['the calendar', push({ type: 2, userId: 'me', params: { sourceSn: 'other' } }), 'calendar'],
  ['another kind', push({ type: 3 }), undefined],
  ['wrapped six times', push(wrap({ type: 1 }, 6)), 'notes'],
  ['wrapped too deep', push(wrap({ type: 1 }, 7)), undefined],
  ['another account', push({ type: 1, userId: 'you' }), undefined],
  ["this program's own change", push({ type: 1, params: { sourceSn: 'sn' } }), undefined],
  ['broken text', push('{"type":1'), undefined],
  ['an empty kind', push({ type: null, content: [] }), undefined],
  ['no content', { event: 'dadoz-message', data: null }, undefined],
  ['nothing', undefined, undefined],
])('a push of %s', (_case, message, event) => {
  const requestSync = vi.fn<(call: object) => void>()
  const context = { currentUserId: 'me', currentSn: 'sn', requestSync }
  expect(handleDAdozSilentSync(message, { ...context, inSync: false })).toBe(!!event)
  expect(requestSync.mock.calls).toEqual(event ? [[{ event, force: false, source: 'silent', isAnnounced: true }]] : [])
  fakeBridge.reset()
  expect(handleDAdozSilentSync(message, { ...context, inSync: true })).toBe(false)
  expect(requestSync).toHaveBeenCalledTimes(event ? 1 : 0)
  expect(fakeBridge.sentOn(RELAY_CHANNEL.REQUEST)).toEqual(
    event ? [{ event: 'sync_all', data: { event, source: 'silent', isAnnounced: true } }] : [],
  )
})
