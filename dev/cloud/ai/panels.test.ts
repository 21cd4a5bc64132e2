/** The service behind the editor's panels, spoken to by the editor's own client. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { AiResult } from '../../../src/base/event/tables/editor_events.ts'
import { WS_API_KEY, WS_API_SECRET } from '../../../src/base/settings.ts'
import { requestAiText } from '../../../src/renderer/editor/plugins/ai_service.ts'
import { type RunningCloud, startCloud } from '../cloud.ts'

/**
 * One cloud and one account serve all tests here, so a fault set by one test has to be used up
 * within it.
 */
let cloud: RunningCloud
let userId: string

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }))
  // Two sentences without a speaker, stored under the name that the tests pass as objectName.
  const said = ['我们要种两棵桂花树', '浇水的事交给小林'].map((content) => ({ type: 0, content }))
  await cloud.objects.put(userId, 'attachment', 'said.json', JSON.stringify(said))
})
afterAll(() => cloud.close())

/**
 * Starts a run and returns at once. `ended` settles when the client reports the end, and `text` is
 * a function so that it reads what has arrived by the time it is called.
 */
function ask(command: string, params: object, { apiSecret = WS_API_SECRET, onText = () => {} } = {}) {
  const access = {
    userId,
    apiKey: WS_API_KEY,
    apiSecret,
    baseApiUrl: `${cloud.url}/tavik-api`,
    baseWsUrl: `${cloud.url.replace('http', 'ws')}/tavik-gateway`,
  }
  let text = ''
  let cancel = () => {}
  const ended = new Promise<AiResult>((onEnd) => {
    const listener = {
      onEnd,
      onText(piece: string) {
        text += piece
        onText()
      },
    }
    // A Promise executor runs synchronously, so the real cancel is in place before ask returns it.
    cancel = requestAiText({ ...access, command, params }, listener)
  })
  return { ended, cancel, text: () => text }
}

// The expected parts pin down the joining rules. Both stored sentences come back as one turn, so
// the marked word brings the two together. On the arranged page, "早上" starts afresh after the
// heading, and "浇水" is joined to it with a comma because it has no closing mark.
test.each([
  ['minutes', 'JmqShowMeetingSummary', { objectName: 'said.json' }, '两棵桂花树'],
  [
    'marked words',
    'JmqShowCustomAiChat',
    { type: 'record_focus', noteV2: { objectName: 'said.json', write: [{ text: '浇水' }] } },
    '## 浇水\n我们要种两棵桂花树浇水的事交给小林',
  ],
  [
    'arranged pages',
    'JmqShowCustomAiChat',
    { type: 'write_text', content: '{"sentenceList":[{"content":"第1页"},{"content":"早上"},{"content":"浇水"}]}' },
    '## 第1页\n\n早上，浇水',
  ],
  [
    'a report',
    'JmqStartWeeklyReport',
    { type: 'schedule_report_week', data: { current: [{ name: '种树', id: 'n1,n2' }] } },
    '- 种树 [会议纪要](#n1,n2)',
  ],
])('%s are written from what was sent', async (_case, command, params, part) => {
  const run = ask(command, params)
  expect(await run.ended).toMatchObject({ code: 0, sid: expect.stringMatching(/./), msg: '' })
  expect(run.text()).toContain(part)
})

test('what cannot be written is a failure with a reason', async () => {
  const failed = { code: -3, msg: expect.stringMatching(/./) as string }
  expect(await ask('JmqShowMeetingSummary', { objectName: 'other.json' }).ended).toMatchObject(failed)
  expect(await ask('JmqShowMeetingSummary', { objectName: 'said.json' }, { apiSecret: 'x' }).ended).toMatchObject(
    failed,
  )
  // Set just before the run that is to meet it.
  cloud.control.fault({ path: '/stream', cut: 'middle' })
  const broken = ask('JmqShowMeetingSummary', { objectName: 'said.json' })
  expect(await broken.ended).toMatchObject(failed)
  // The heading has 6 characters and the smallest piece 8, so the first piece already holds it
  // whole when the connection breaks.
  expect(broken.text()).toMatch(/^# 会议纪要/)
})

test('after a cancel nothing comes any more', async () => {
  let pieces = 0
  // Cancels from within the first piece; by then `run` has been assigned, as pieces arrive
  // asynchronously.
  const run = ask('JmqShowMeetingSummary', { objectName: 'said.json' }, { onText: () => (pieces++, run.cancel()) })
  const later = ask('JmqShowMeetingSummary', { objectName: 'said.json' })
  // A second, complete run gives the cancelled one time to deliver more, which makes the count of
  // 1 meaningful.
  await later.ended
  expect(pieces).toBe(1)
})
