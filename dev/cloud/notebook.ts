/**
 * A notebook on the command line. It speaks to the desktop that is linked with the development cloud.
 *
 *   npx node dev/cloud/notebook.ts ask "明天有什么日程" [--chat ID] [--model CODE] [--cloud http://127.0.0.1:46080]
 *   npx node dev/cloud/notebook.ts stop --chat ID
 *   npx node dev/cloud/notebook.ts drop | offline
 */
import { parseArgs } from 'node:util'
import { delay } from '../../src/base/async.ts'
import type { LinkFrame } from './ai/notebook_gateway.ts'
import type { CloudChat } from './ai/chats.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    chat: { type: 'string' },
    model: { type: 'string' },
    cloud: { type: 'string', default: process.env.DRIVEN_CLOUD ?? 'http://127.0.0.1:46080' },
  },
})
const [command, text = ''] = positionals

if (command === 'ask') await ask()
else if (command === 'stop') await control('stopFromNotebook', { chatId: values.chat })
else if (command === 'drop') await control('dropNotebookLink')
else if (command === 'offline') await control('putLinkOffline')
else throw new Error('ask, stop, drop or offline')

async function ask(): Promise<void> {
  const start = Date.now()
  const question = { text, chatId: values.chat, model: values.model }
  const { chatId } = await control<CloudChat>('askFromNotebook', question)
  console.log(`chat ${chatId}`)
  const isEnd = (frame: LinkFrame) => frame.time >= start && frame.chatId === chatId && frame.type !== 'Question'
  let end: LinkFrame | undefined
  while (!end) {
    await delay(200)
    end = (await control<LinkFrame[]>('linkFrames')).find(isEnd)
  }
  const { messages } = await control<CloudChat>('readChat', { chatId })
  console.log(`${end.type} after ${end.time - start} ms\n\n${String(messages.at(-1)?.content)}`)
}

async function control<T>(name: string, argument: object = {}): Promise<T> {
  const response = await fetch(`${values.cloud}/control/${name}`, { method: 'POST', body: JSON.stringify(argument) })
  const answer: unknown = await response.json()
  if (!response.ok) throw new Error(JSON.stringify(answer))
  return answer as T
}
