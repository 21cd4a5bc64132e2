import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { WebSocket } from 'ws'

interface Target {
  readonly url: string
  readonly webSocketDebuggerUrl: string
}

interface Reply {
  readonly result: { readonly result: { readonly value?: unknown }; readonly exceptionDetails?: unknown }
}

/** With this flag the browser opens a port for `runInPage`, beside the pipe through which the program drives it. */
export const DEBUGGING_FLAG = '--remote-debugging-port=0'

/** Runs the expression in the page that `page`.html shows, of the browser that keeps this profile. */
export async function runInPage(profile: string, page: string, expression: string): Promise<unknown> {
  const [port] = readFileSync(join(profile, 'DevToolsActivePort'), 'utf8').split('\n')
  const targets = (await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()) as Target[]
  const target = targets.find(({ url }) => url.includes(`/${page}.html`))
  if (!target) throw new Error(`there is no page ${page}`)
  const socket = new WebSocket(target.webSocketDebuggerUrl)
  try {
    await once(socket, 'open')
    const params = { expression, awaitPromise: true, returnByValue: true }
    const isAnswered = Promise.race([
      once(socket, 'message'),
      once(socket, 'close').then(() => Promise.reject(new Error(`the page ${page} has closed`))),
    ])
    socket.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params }))
    const [message] = await isAnswered
    const { result } = JSON.parse(String(message)) as Reply
    if (result.exceptionDetails) throw new Error(`${page}: ${JSON.stringify(result.exceptionDetails)}`)
    return result.result.value
  } finally {
    socket.terminate()
  }
}
