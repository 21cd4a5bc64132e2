import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { readFile, readdir } from 'node:fs/promises'
import { type AddressInfo, createServer } from 'node:net'
import { join } from 'node:path'
import { afterEach, expect, onTestFinished, test } from 'vitest'
import { DEFAULT_REPLY } from '../../../../../../dev/model/scripted_model.ts'
import { type AgentHarness, openAgentHarness, runScriptedTurn } from '../../../../testing/agent_harness.ts'
import { LOCAL_MODEL_KEY } from '../../../../testing/assistant_home.ts'
import { REDIZOZEZA_CLI_ENTRY_SUFFIX } from '../../common/path/executable_resolver.ts'
import { readOpencodeServeRuntimeState } from '../../common/path/opencode_serve_runtime_root.ts'
import type { RuntimeBootstrapOptions } from './runtime_bootstrap.ts'
import { chooseServerPort } from './server_ports.ts'

let harness: AgentHarness
const open = async (options?: Partial<RuntimeBootstrapOptions>) => (harness = await openAgentHarness(options))
afterEach(() => harness.close())

const LINGERING = { tool: 'bash', args: { command: 'setsid sleep 987 >/dev/null 2>&1 &', description: 'lingers' } }
const commands = () => harness.home.agentProcesses().map(({ command }) => command)

test('uses share one server; a change restarts it at the next use, but never under another use', async () => {
  let pending = 0
  const { bootstrap, home } = await open({ getActivePendingCount: () => pending })
  await bootstrap.buildRuntimeConfig({ deferBuiltinProxy: true })
  expect(commands()).toEqual([])
  const [first, second] = await Promise.all([bootstrap.ensureRuntime(), bootstrap.ensureRuntime()])
  expect(second).toBe(first)

  const otherModel = { selectedModelOverride: 'local/m2' }
  const other = bootstrap.beginRuntimeActivity('session-list')
  const activity = bootstrap.beginRuntimeActivity('conversation')
  expect(await bootstrap.ensureRuntime({ ...otherModel, activity })).toBe(first)
  other()
  pending = 1
  expect(await bootstrap.ensureRuntime({ ...otherModel, activity })).toBe(first)
  pending = 0
  expect(await bootstrap.ensureRuntime({ ...otherModel, activity, deferBuiltinProxy: true })).toBe(first)
  const restarted = await bootstrap.ensureRuntime({ ...otherModel, activity })
  expect([restarted.defaultModel, first.server.hasEnded]).toEqual(['local/m2', true])

  await home.writeSkill('weekly')
  const withSkill = await bootstrap.ensureRuntime({ ...otherModel, activity })
  expect(withSkill).not.toBe(restarted)
  expect(await bootstrap.ensureRuntime({ ...otherModel, activity })).toBe(withSkill)
  await home.writeSkill('weekly', '---\nname: weekly\ndescription: 改过的技能\n---\n')
  expect(await bootstrap.ensureRuntime({ ...otherModel, activity })).not.toBe(withSkill)
  expect(commands().filter((command) => command.includes('bin/opencode serve'))).toHaveLength(1)
})

test('a server that a session list starts serves the built-in models of the next turn', async () => {
  const { bootstrap, home } = await open()
  await home.writeSettings({ models: {} })
  const [listed, forTurn] = await Promise.all([
    bootstrap.ensureRuntime({ deferBuiltinProxy: true }),
    bootstrap.ensureRuntime(),
  ])
  expect(forTurn).toBe(listed)
  expect((await runScriptedTurn(forTurn, [])).text).toBe(DEFAULT_REPLY)
})

test('an unused server ends with the commands that it has left running', async () => {
  const { bootstrap } = await open({ idleShutdownMs: 20 })
  const activity = bootstrap.beginRuntimeActivity('conversation')
  await runScriptedTurn(await bootstrap.ensureRuntime({ activity }), [LINGERING])
  await expect.poll(commands).toContain('sleep 987')
  activity()
  await expect.poll(commands).toEqual([])
  expect(bootstrap.getRuntime()).toBeUndefined()
})

test('a killed server is forgotten with all that it ran, and the next use starts another', async () => {
  let disposed = 0
  const { bootstrap } = await open({ onRuntimeDisposed: () => disposed++ })
  const killed = await bootstrap.ensureRuntime()
  await runScriptedTurn(killed, [LINGERING])
  process.kill(killed.server.pid, 'SIGKILL')
  await expect.poll(commands).toEqual([])
  expect([disposed, killed.lifecycle.state]).toEqual([1, 'failed'])
  expect((await runScriptedTurn(await bootstrap.ensureRuntime(), [])).text).toBe(DEFAULT_REPLY)
})

test('a stop during the start, and a failure right after it, leave no process', async () => {
  const { bootstrap } = await open({ onRuntimeReady: () => Promise.reject(new Error('no subscription')) })
  const starting = bootstrap.ensureRuntime().catch(String)
  await expect.poll(commands).not.toEqual([])
  await bootstrap.stop('feature-disabled')
  expect([await starting, commands()]).toEqual(['Error: 溪溪服务已关闭', []])
  await expect(bootstrap.ensureRuntime()).rejects.toThrow('no subscription')
  expect([bootstrap.getRuntime(), commands()]).toEqual([undefined, []])
})

test('a taken port leads to another port, a dying start to another serve root', async () => {
  const taken = createServer((socket) => socket.destroy()).listen(0, '127.0.0.1')
  onTestFinished(() => void taken.close())
  await once(taken, 'listening')
  const { port } = taken.address() as AddressInfo
  let attempts = 0
  const choosePort = async (used: ReadonlySet<number>) => (++attempts === 2 ? port : chooseServerPort(used))
  const { bootstrap, home } = await open({ launch: { choosePort } })
  await home.writeFile(join(home.runtimeRoot, 'data'), 'a file where the server wants its folder')
  const { server } = await bootstrap.ensureRuntime()
  expect([server.runtimeCandidateName, attempts]).toEqual(['meadow', 3])
  expect(await readOpencodeServeRuntimeState()).toMatchObject({
    activeRuntimeName: 'meadow',
    lastFailure: { name: 'vidi', reason: 'pre_listening_exit' },
  })
})

test.each([
  ['has no port', 'console.error("EADDRINUSE"); process.exit(1)', undefined, /\(code=1\): EADDRINUSE/, 5],
  ['dies', 'console.log(process.env.OPENCODE_CONFIG_CONTENT)', undefined, /异常退出\(code=0\).*"apiKey":"\*\*\*"/, 11],
  ['stays silent', 'setInterval(() => {}, 1000)', 50, /启动 OpenCode 超时（50ms）/, 11],
  [
    'lacks its program for this system',
    readFileSync('packages/cli/entry.mjs', 'utf8'),
    undefined,
    /溪溪暂不支持当前系统/,
    1,
  ],
])('a server that always %s fails the start', async (_case, entry, startTimeoutMs, message, attempts) => {
  const searchRoots: string[] = []
  const { bootstrap, home, log } = await open({ launch: { searchRoots, startTimeoutMs } })
  await expect(bootstrap.ensureRuntime()).rejects.toThrow('未找到 strivo CLI 入口')
  searchRoots.push(home.root)
  await home.writeFile(join(home.root, REDIZOZEZA_CLI_ENTRY_SUFFIX), entry)
  await expect(bootstrap.ensureRuntime()).rejects.toThrow(message)
  expect(log.filter((line) => line.includes('starting server'))).toHaveLength(attempts)
  expect(log.join()).not.toContain(LOCAL_MODEL_KEY)
  expect(commands()).toEqual([])
})

test.each([
  ['is cut off', '{"models": {"providers": {"mine": {"apiKey": "sk-'],
  [
    'has wrong types',
    {
      models: { providers: { a: 3, b: { models: [null, { id: 'x', limit: { context: 'many' } }] } } },
      agents: { defaults: { model: { primary: 'local-code' } } },
      permission: { read: [1], skill: { '{file:/none}': 'ask', x: 7 } },
      memory: 'on',
    },
  ],
])('a settings file that %s, and broken skills, do not prevent a turn', async (_case, settings) => {
  const { bootstrap, home } = await open()
  await home.writeSettings(settings)
  await home.writeSkill('broken', '---\nname: [unclosed\n  : :\n---\n')
  await home.writeSkill('empty', '')
  const runtime = await bootstrap.ensureRuntime()
  expect((await runScriptedTurn(runtime, [])).text).toBe(DEFAULT_REPLY)
  expect(await bootstrap.ensureRuntime()).toBe(runtime)
  const kept = (await readdir(home.runtimeRoot)).filter((name) => name.startsWith('settings.json.damaged'))
  expect(await Promise.all(kept.map((name) => readFile(join(home.runtimeRoot, name), 'utf8')))).toEqual(
    typeof settings === 'string' ? [settings] : [],
  )
})

test.each([{ agent: { helper: { mode: 'sideways' } } }, { default_agent: 'nobody' }])(
  'a settings file with %j fails the start and says why',
  async (settings) => {
    const { bootstrap, home } = await open()
    await home.writeSettings(settings)
    await expect(bootstrap.ensureRuntime()).rejects.toThrow('OpenCode 配置无效')
    expect(commands()).toEqual([])
  },
)
