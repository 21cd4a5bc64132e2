/**
 * A phone with WeChat on the command line.
 *
 *   npx node dev/cloud/wechat.ts scan [--by NAME] [--state scaned | confirmed | expired] [--cloud http://127.0.0.1:46080]
 *   npx node dev/cloud/wechat.ts say "明天有什么日程" [--by NAME] [--picture FILE.png]
 *   npx node dev/cloud/wechat.ts unbind
 */
import { readFile } from 'node:fs/promises'
import { parseArgs } from 'node:util'
import { delay } from '../../src/base/async.ts'
import type { SentToWechat } from './ai/wechat_bot.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    by: { type: 'string' },
    state: { type: 'string' },
    picture: { type: 'string' },
    cloud: { type: 'string', default: process.env.DRIVEN_CLOUD ?? 'http://127.0.0.1:46080' },
  },
})
const [command, text] = positionals
const { by, state, picture } = values

if (command === 'scan') await control('scanWechatCode', { by, state })
else if (command === 'unbind') await control('unbindWechat')
else if (command === 'say') await say()
else throw new Error('scan, say or unbind')

async function say(): Promise<void> {
  const start = Date.now()
  const count = (await control<SentToWechat[]>('wechatMessages')).length
  await control('writeFromWechat', { from: by, text, picture: picture && (await readFile(picture, 'base64')) })
  for (;;) {
    await delay(100)
    const answer = (await control<SentToWechat[]>('wechatMessages'))[count]
    if (answer) return console.log(`after ${answer.time - start} ms\n\n${answer.text}`)
  }
}

async function control<T>(name: string, argument: object = {}): Promise<T> {
  const response = await fetch(`${values.cloud}/control/${name}`, { method: 'POST', body: JSON.stringify(argument) })
  const answer: unknown = await response.json()
  if (!response.ok) throw new Error(JSON.stringify(answer))
  return answer as T
}
