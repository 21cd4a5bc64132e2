import { spawn } from 'node:child_process'
import { readFile, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { script } from '../../../../dev/model/scripted_model.ts'
import { AssistantHome } from '../../testing/assistant_home.ts'
import { ChatStream, callAssistant } from '../../testing/chat_client.ts'
import { type CoreProcess, type CoreStart, startCore } from '../../testing/core_process.ts'

let home: AssistantHome
let turn: ChatStream
beforeEach(async () => void (home = await AssistantHome.create()))
afterEach(() => home.remove())

const commands = () => home.agentProcesses().map(({ command }) => command)

async function start(options: CoreStart = {}): Promise<CoreProcess> {
  const core = await startCore({ appData: home.appData, env: home.env, ...options })
  onTestFinished(() => core.stop())
  return core
}

async function startBusy(): Promise<CoreProcess> {
  await home.writeSettings({ agent: { mentra: { mode: 'primary', permission: { bash: 'allow' } } } })
  const core = await start()
  expect(commands()).toEqual([])
  const args = { command: 'trap "" TERM; sleep 987; true', description: 'waits' }
  turn = new ChatStream(core, { userMessage: script({ tool: 'bash', args }) })
  await expect.poll(commands).toContain('sleep 987')
  return core
}

test('a core that ends takes the server and its commands along', async () => {
  const core = await startBusy()
  expect(await readFile(`/proc/${core.child.pid}/environ`, 'utf8')).not.toContain(core.security.signSecret)
  core.child.kill('SIGTERM')
  await core.exited
  expect(commands()).toEqual([])
})

test('a stop ends the command of its turn; switching the assistant off ends the server', async () => {
  const core = await startBusy()
  await callAssistant(core, 'POST /chat/stop', { body: { requestId: turn.requestId } })
  await expect.poll(commands).not.toContain('sleep 987')
  core.send('mentra_vidi_stop_runtime', { reason: 'feature-disabled' })
  await expect.poll(commands).toEqual([])
  expect(core.child.exitCode).toBeNull()
})

test("the next core ends what a killed one has left, but not a living core's server or a stranger", async () => {
  const killed = await startBusy()
  const stranger = spawn('sleep', ['987'], { env: { ...process.env, STRIVO_AGENT_RUN: crypto.randomUUID() } })
  onTestFinished(() => void stranger.kill())
  const neighbour = await start({ userId: 'u2' })
  neighbour.child.kill('SIGTERM')
  await neighbour.exited
  await killed.stop()
  expect(commands()).toContain('sleep 987')
  await start()
  await expect.poll(() => readdir(join(home.runtimeRoot, 'running'))).toEqual([])
  expect([commands(), stranger.signalCode]).toEqual([[], null])
})
