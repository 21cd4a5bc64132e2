import { afterAll, expect, test } from 'vitest'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
const { sendWechatAutomationResult, splitWechatText } = await import('./wechat_result_push.ts')
const { removeWechatToken, saveWechatRecentContext, saveWechatToken } = await import('./wechat_acp_storage.ts')
const { saveAutomationAutoCycleConfig } = await import('../automation/automation_auto_cycle.ts')
const { CORE_PORTS } = await import('../automation/automation_timetable.ts')
const { control, url } = cloud
afterAll(() => cloud.close())

const push = (reply: string) => sendWechatAutomationResult({ taskName: '早报', sessionId: 's1', reply })

/** As after a confirmed code. */
async function bind(): Promise<void> {
  await fetch(`${url}/ilink/bot/get_bot_qrcode`)
  control.scanWechatCode({ by: 'wx-1' })
  const [bot] = control.state({ userId: 'wechat' }).wechatBots as { token: string }[]
  await saveWechatToken({ token: bot?.token ?? '', baseUrl: url, accountId: 'b1', userId: 'wx-1' })
}

test('a result goes out in pieces, in the context of the last message, and says why it does not', async () => {
  expect(await push('没有人')).toEqual({ success: false, error: '微信未连接，请先重新连接微信后再试' })
  await bind()
  expect(await push('strivo://note/n1')).toEqual({ success: true, skipped: true })
  await saveWechatRecentContext({ contextToken: 'c1', userId: 'wx-1' })
  expect(await push('字'.repeat(4001))).toEqual({ success: true })
  const sent = control.wechatMessages().map(({ to, text, contextToken }) => [to, text.length, contextToken])
  expect(sent).toEqual([
    ['wx-1', 4000, 'c1'],
    ['wx-1', 1, 'c1'],
  ])
  control.fault({ path: 'sendmessage', code: -2 })
  expect(await push('晚了')).toMatchObject({ error: expect.stringContaining('上下文已过期') })
  control.fault({ path: 'sendmessage', status: 502, body: '<html><title>Bad Gateway</title></html>' })
  expect(await push('网关')).toMatchObject({ error: 'HTTP 502' })
  control.unbindWechat()
  expect(await push('失效')).toMatchObject({ error: '微信连接已失效，请重新连接微信后再试' })
})

test.each([
  [
    { min: 0, max: 300 },
    { min: 0, max: 60 },
    { min: 61, max: 300 },
  ],
  [
    { min: 7, max: 7 },
    { min: 7, max: 7 },
    { min: 7, max: 7 },
  ],
])('of the delays %j a computer that is bound draws the shorter ones', async (window, bound, unbound) => {
  await saveAutomationAutoCycleConfig(window)
  await bind()
  expect(await CORE_PORTS.readWindow()).toEqual(bound)
  await removeWechatToken()
  expect(await CORE_PORTS.readWindow()).toEqual(unbound)
})

const of = (length: number) => '字'.repeat(length)

test.each([
  ['just fits', of(4000), [4000]],
  ['one too long', of(4001), [4000, 1]],
  ['at the end of a line', `${of(3000)}\n${of(2000)}`, [3000, 2000]],
  ['at a line that just fits', `${of(4000)}\n${of(10)}`, [4000, 10]],
  ['never within a character', `${of(3999)}😀${of(5)}`, [3999, 7]],
  ['nothing', ' \n', []],
])('%s', (_case, text, lengths) => expect(splitWechatText(text).map(({ length }) => length)).toEqual(lengths))
