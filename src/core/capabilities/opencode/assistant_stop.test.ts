import { spawn } from 'node:child_process'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { AssistantHome } from '../../testing/assistant_home.ts'
import { type CoreProcess, type CoreStart, startCore } from '../../testing/core_process.ts'

let home: AssistantHome
beforeEach(async () => void (home = await AssistantHome.create()))
afterEach(() => home.remove())

const commands = () => home.agentProcesses().map(({ command }) => command)

async function start(options: CoreStart = {}): Promise<CoreProcess> {
  const env = { ...home.env, AGENT_COMMAND: 'trap "" TERM; sleep 987; true' }
  const core = await startCore({ appData: home.appData, env, ...options })
  onTestFinished(() => core.stop())
  return core
}

async function startBusy(): Promise<CoreProcess> {
  const core = await start({ script: join(import.meta.dirname, '../../testing/core_with_agent.ts') })
  expect(commands()).toEqual([])
  core.child.kill('SIGUSR2')
  await expect.poll(commands).toContain('sleep 987')
  return core
}

test('a core that ends takes the server and its commands along', async () => {
  const core = await startBusy()
  core.child.kill('SIGTERM')
  await core.exited
  expect(commands()).toEqual([])
})

test('switching the assistant off ends the server and its commands', async () => {
  const core = await startBusy()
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
