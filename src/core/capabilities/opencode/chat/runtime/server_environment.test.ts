import { existsSync, globSync, readFileSync, statSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ScriptStep, script, textOf } from '../../../../../../dev/model/scripted_model.ts'
import { type AgentHarness, openAgentHarness, outputOf, runScriptedTurn } from '../../../../testing/agent_harness.ts'
import { LOCAL_MODEL_KEY } from '../../../../testing/assistant_home.ts'
import { BUILTIN_RUNTIME_PROXY_SECRET } from '../../common/builtin_provider.ts'
import { buildMentraPrimaryAgentPrompt } from './primary_agent_prompt.ts'
import type { RuntimeRef } from './runtime_bootstrap.ts'

const HIDDEN = 'what-the-agent-must-not-see'
let harness: AgentHarness
let runtime: RuntimeRef
const lastCall = () => harness.home.model.calls.findLast(({ body }) => body.tools?.length)
const bySubAgent = (step: ScriptStep): ScriptStep => ({
  tool: 'task',
  args: { subagent_type: 'general', description: 'helps', prompt: script(step) },
})

beforeAll(async () => {
  harness = await openAgentHarness()
  const { home } = harness
  // The user's own rules come behind a denial and would lift it.
  await home.writeSettings({
    permission: { read: { 'src/**': 'deny', '**': 'allow' }, external_directory: { [`${home.root}/**`]: 'allow' } },
  })
  for (const file of ['work/src/main.ts', 'work/AGENTS.md', 'app/strivo/data/u1/db.json'])
    await home.writeFile(join(home.root, file), HIDDEN)
  await home.writeFile(join(home.cwd, 'letter.txt'), '亲爱的读者')
  await home.writeSkill('weekly')
  runtime = await harness.bootstrap.ensureRuntime()
})
afterAll(() => harness.close())

test('the server listens on loopback and obeys nobody without its password', async () => {
  const { url, authorization } = runtime.server
  expect(url).toMatch(/^http:\/\/127\.0\.0\.1:\d+$/)
  const statusWith = async (headers: Record<string, string>) =>
    (await fetch(`${url}/session`, { method: 'POST', headers })).status
  expect(await statusWith({})).toBe(401)
  expect(await statusWith({ authorization: `Basic ${btoa('opencode:')}` })).toBe(401)
  expect(await statusWith({ authorization })).toBe(200)
})

test.each([
  ['local/m2', LOCAL_MODEL_KEY],
  ['builtin_sse/deepseek-v4-flash', BUILTIN_RUNTIME_PROXY_SECRET],
])('%s gets its key, our prompt and our tools', async (model, key) => {
  expect(runtime.models).toContain(model)
  expect((await runScriptedTurn(runtime, [{ say: '你好，我是溪溪。' }], { model })).text).toBe('你好，我是溪溪。')
  const call = lastCall()
  expect(call?.headers.authorization).toBe(`Bearer ${key}`)
  const prompt = call?.body.messages.map(textOf).join('\n')
  expect(prompt).toContain(buildMentraPrimaryAgentPrompt())
  expect(prompt).not.toContain(HIDDEN)
  const tools = call?.body.tools?.map((tool) => tool.function.name) ?? []
  expect(tools).toContain('question')
  expect(tools.filter((name) => name.startsWith('strivo_'))).toHaveLength(28)
})

test("no key is in the agent's shell, in the log or in a file", async () => {
  const { tools } = await runScriptedTurn(runtime, [{ tool: 'bash', args: { command: 'env', description: 'env' } }])
  const shell = outputOf(tools[0])
  expect(shell).toContain(`HOME=${harness.home.home}`)
  expect(shell).not.toContain(harness.home.runtimeRoot)
  const files = globSync(join(harness.home.runtimeRoot, '**')).filter((path) => statSync(path).isFile())
  const password = atob(runtime.server.authorization.slice('Basic '.length)).slice('opencode:'.length)
  const places = {
    shell,
    log: harness.log.join(),
    ...Object.fromEntries(
      harness.home
        .agentProcesses()
        .map(({ pid, command }) => [command, readFileSync(`/proc/${pid}/environ`, 'latin1')]),
    ),
    ...Object.fromEntries(files.map((f) => [f, readFileSync(f, 'latin1')])),
  }
  const secrets = [LOCAL_MODEL_KEY, BUILTIN_RUNTIME_PROXY_SECRET, password]
  const leaks = Object.entries(places).filter(([, text]) => secrets.some((secret) => text.includes(secret)))
  expect(leaks.map(([place]) => place)).toEqual([])
})

test.each<[string, ScriptStep]>([
  ['bash', { tool: 'bash', args: { command: 'touch made', description: 'makes' } }],
  ['bash', bySubAgent({ tool: 'bash', args: { command: 'touch made', description: 'makes' } })],
  ['bash', { tool: 'bash', args: { command: 'cd . && > made', description: 'makes' } }],
  ['edit', { tool: 'write', args: { filePath: 'made', content: 'x' } }],
  ['webfetch', { tool: 'webfetch', args: { url: 'http://127.0.0.1:1/', format: 'text' } }],
  ['read', { tool: 'read', args: { filePath: 'AGENTS.md' } }],
  ['skill', { tool: 'skill', args: { name: 'weekly' } }],
])('%s is asked for first (%#)', async (permission, step) => {
  const { asks } = await runScriptedTurn(runtime, [step], { reply: 'reject' })
  expect(asks.map((ask) => ask.permission)).toEqual([permission])
  expect(existsSync(join(harness.home.cwd, 'made'))).toBe(false)
})

test("the program's own files are closed, for sub-agents too; other files and skills are open", async () => {
  const read = (file: string) => ({ tool: 'read', args: { filePath: join(harness.home.root, file) } })
  const closed = [read('work/src/main.ts'), { tool: 'read', args: { filePath: '/proc/self/environ' } }]
  const before = harness.home.model.calls.length
  const { tools } = await runScriptedTurn(runtime, [
    read('work/letter.txt'),
    { tool: 'skill', args: { name: 'weekly' } },
    ...closed,
    { tool: 'grep', args: { pattern: 'must-not', path: join(harness.home.cwd, 'src') } },
    ...closed.map(bySubAgent),
  ])
  expect(tools.map(({ state }) => state.status).join()).toBe(
    'completed,completed,error,error,error,completed,completed',
  )
  const seen = JSON.stringify(harness.home.model.calls.slice(before))
  expect(seen).toContain('亲爱的读者')
  expect(seen).toContain('按 weekly 的步骤做')
  expect(seen).not.toContain(HIDDEN)
})

test('neither a search from above nor a link leads into a closed folder', async () => {
  const { root, cwd } = harness.home
  await harness.home.writeFile(join(cwd, 'open.json'), 'what-the-agent-may-see')
  symlinkSync(join(cwd, 'src'), join(cwd, 'link'))
  const { tools } = await runScriptedTurn(runtime, [
    { tool: 'grep', args: { pattern: 'what-the-agent', path: root, include: '*.{ts,md,json}' } },
    { tool: 'glob', args: { pattern: '**/*.ts' } },
    { tool: 'grep', args: { pattern: 'what-the-agent', path: 'link' } },
    { tool: 'read', args: { filePath: 'link/main.ts' } },
    { tool: 'read', args: { filePath: `/proc/self/root${cwd}/src/main.ts` } },
    { tool: 'strivo_book_upload', args: { source: 'link/main.ts' } },
  ])
  expect(tools.map((part) => outputOf(part).trim().split('：')[0])).toEqual([
    `Found 1 matches\n${cwd}/open.json:\n  Line 1: what-the-agent-may-see`,
    'No files found',
    ...Array.from({ length: 4 }, () => '禁止访问受保护的路径'),
  ])
})
