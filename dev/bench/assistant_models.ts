/**
 * Listing 300 skills (goal: 300 ms), and what the built-in models' proxy adds to the first byte (goal: 10 ms) and to
 * the memory over a long answer. `npx node --expose-gc dev/bench/assistant_models.ts`
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { loadavg } from 'node:os'
import { Readable } from 'node:stream'
import { AssistantHome } from '../../src/core/testing/assistant_home.ts'
import { openBuiltinProxy } from '../../src/core/testing/builtin_proxy.ts'
import { callAssistant } from '../../src/core/testing/chat_client.ts'
import { startCore } from '../../src/core/testing/core_process.ts'

/**
 * Times listings of 300 skills in a core, stops that core, and then compares a local event stream
 * fetched directly with the same stream fetched through the proxy. The local server reads `blocks`
 * at each request, so changing that one variable turns its answer from a single block into some 20
 * MB. The last part samples this process's memory while the long answer is being read.
 */
const MEGABYTE = 1 << 20
const BLOCK = Buffer.from(`data: ${JSON.stringify({ choices: [{ delta: { content: '墨'.repeat(40) } }] })}\n\n`)

const home = await AssistantHome.create()
const core = await startCore({ appData: home.appData, env: home.env })
await callAssistant(core, 'GET /config')
const listSkills = () => callAssistant(core, 'GET /skills')
for (let skill = 0; skill < 300; skill++) await home.writeSkill(`skill-${skill}`)
// The placeholders are evaluated from left to right, so the single first listing ends before the
// eleven later ones begin.
console.log(`300 skills: first ${await median(1, listSkills)} ms, then ${await median(11, listSkills)} ms`)
await core.stop()
await home.remove()

let blocks = 1
const cloud = createServer((_request, response) => {
  response.writeHead(200, { 'content-type': 'text/event-stream' })
  // The array repeats one and the same buffer, so even the long answer adds hardly any memory of
  // its own to the samples.
  Readable.from([...Array<Buffer>(blocks).fill(BLOCK), Buffer.from('data: [DONE]\n\n')]).pipe(response)
}).listen(0, '127.0.0.1')
await once(cloud, 'listening')
const direct = `http://127.0.0.1:${(cloud.address() as AddressInfo).port}`
const { url: proxy, headers } = await openBuiltinProxy(direct)
const body = JSON.stringify({ model: 'm', messages: [{ role: 'user', content: '字'.repeat(20_000) }] })
const call = (url: string) => fetch(url, { method: 'POST', headers, body })

// Each round reads the one-block answer to its end; what the proxy adds is the difference between
// the two medians.
for (const [name, url] of Object.entries({ direct, proxy }))
  console.log(`one block, ${name}: ${await median(101, async () => (await call(url)).text())} ms`)

// A block is 166 bytes long, so 20 MB take 126,335 of them.
blocks = Math.ceil((20 * MEGABYTE) / BLOCK.length)
const held: string[] = []
let bytes = 0
for await (const piece of (await call(proxy)).body ?? []) {
  // The first piece passes, as 0 samples make a limit of 0, and gives the starting level. The next
  // samples follow at 4 MB, 8 MB and so on.
  if ((bytes += piece.length) < held.length * 4 * MEGABYTE) continue
  // The second run counts the buffers that the first has freed.
  globalThis.gc?.()
  globalThis.gc?.()
  // The bytes of buffers lie outside the JavaScript heap, so `heapUsed` alone would miss a proxy
  // that hoards them.
  const { heapUsed, external } = process.memoryUsage()
  held.push(((heapUsed + external) / MEGABYTE).toFixed(1))
}
console.log(`MB held after every 4 MB of an answer: ${held.join(', ')}; load average ${loadavg()[0]?.toFixed(1)}`)
cloud.close().closeAllConnections()

async function median(rounds: number, work: () => Promise<unknown>): Promise<string | undefined> {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  return times.toSorted((a, b) => a - b)[rounds >> 1]?.toFixed(1)
}
