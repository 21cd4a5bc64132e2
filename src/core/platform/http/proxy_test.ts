import { fetch } from 'undici'
import config from '../../../base/config.ts'
import { LOG_INF } from '../logging/core_log.ts'
import type { ProxySetting } from '../runtime/proxy_context.ts'
import { makeDispatcher } from './dispatcher.ts'

const TEST_LIMIT_MS = 180_000

/** Whether the cloud answers through this proxy: false for an answer that refuses, a failure for no answer at all. */
export async function testProxy(
  proxy: Pick<ProxySetting, 'type' | 'host' | 'port'>,
  address: string = config.URL_COMMON.get_server_time,
): Promise<boolean> {
  const dispatcher = makeDispatcher(proxy)
  try {
    const response = await fetch(address, { dispatcher, signal: AbortSignal.timeout(TEST_LIMIT_MS) })
    const answer = await response.text()
    if (!response.ok) throw new Error(`连接错误${response.status}`)
    LOG_INF('[proxy] test answer', answer.slice(0, 500))
    return answerCode(answer) === 200
  } finally {
    await dispatcher.destroy()
  }
}

function answerCode(text: string): unknown {
  try {
    const answer: unknown = JSON.parse(text)
    return typeof answer === 'object' && answer !== null && 'code' in answer ? answer.code : undefined
  } catch {
    return undefined
  }
}
