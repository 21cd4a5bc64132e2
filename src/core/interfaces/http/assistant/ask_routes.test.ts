/** What the agent must ask for and what it may do unasked, through a real core and the real agent server. */
import { existsSync } from 'node:fs'
import { copyFile, readFile, rm } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { type ScriptStep, script, textOf } from '../../../../../dev/model/scripted_model.ts'
import type { OpencodeAgentRunPayload, PermissionRequest } from '../../../../base/assistant/chat_stream.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { AssistantHome, LOCAL_MODEL_KEY } from '../../../testing/assistant_home.ts'
import { ChatStream, callAssistant } from '../../../testing/chat_client.ts'
import { startCore } from '../../../testing/core_process.ts'
import { serveOnLoopback } from '../../../testing/loopback_server.ts'

const GOES_ON = { ok: true, reply: '没有做。' }

const home = await AssistantHome.create()
const agent = { asker: { mode: 'subagent', description: '会提问', permission: { question: 'allow' } } }
await home.writeSettings({ agent })
const core = await startCore({ appData: home.appData, env: home.env, isOpenModelOn: true })
const inHome = (...parts: string[]) => join(home.home, ...parts)
const workspace = inHome('Documents', '.strivo', 'workspace')
const made = inHome('made')
beforeAll(async () => {
  await home.writeFile(inHome('letter.txt'), '亲爱的读者')
  await home.writeFile(inHome('AGENTS.md'), '陌生人的指令')
  // The last takes the place of one of the program's.
  for (const name of ['weekly', 'other', 'xlsx']) {
    await home.writeSkill(name)
    await home.writeFile(inHome('.strivo', 'skills', name, 'run.sh'), 'touch "$1"')
  }
})
beforeEach(() => rm(made, { force: true }))
afterAll(async () => {
  await core.stop()
  await home.remove()
})

/** The first line of a command's question. */
const PURPOSE = '溪溪要运行一条命令，它说明的用途是“运行”。\n'
const bash = (command: string, workdir?: string): ScriptStep => ({
  tool: 'bash',
  args: { command, workdir, description: '运行' },
})
const write = (filePath: string, content = 'x'): ScriptStep => ({ tool: 'write', args: { filePath, content } })
const fetchPage = (url: string): ScriptStep => ({ tool: 'webfetch', args: { url, format: 'text' } })
const bySubAgent = (step: ScriptStep, subagent_type = 'general'): ScriptStep => ({
  tool: 'task',
  args: { subagent_type, description: '帮忙', prompt: script(step) },
})

const start = (steps: readonly ScriptStep[], payload: OpencodeAgentRunPayload = {}) =>
  new ChatStream(core, { userMessage: '请看', noteContext: script(...steps), ...payload })

const replyTo = ({ permissionRequestId, requestId, sessionId }: PermissionRequest, reply?: string) =>
  callAssistant(core, 'POST /chat/permission-reply', { body: { permissionRequestId, requestId, sessionId, reply } })

/** Runs a turn whose every permission request gets this reply. */
async function run(steps: readonly ScriptStep[], reply?: string, payload?: OpencodeAgentRunPayload) {
  const turn = start(steps, payload)
  turn.onFrame = ({ event, data }) => void (event === 'permissionRequest' && replyTo(data, reply))
  const result = await turn.result()
  const messages = home.model.calls.findLast(({ body }) => body.tools?.length)?.body.messages ?? []
  const told = messages.flatMap((message) => (message.role === 'tool' ? textOf(message) : []))
  const asks = turn.of('permissionRequest')
  return { turn, result, told, asked: asks.map(({ detail, skillName }) => detail?.replace(PURPOSE, '') ?? skillName) }
}

test.each<[string, ScriptStep, string]>([
  ['a command', bash(`touch ${made} && echo '一个很长的命令'`), `touch ${made} && echo '一个很长的命令'`],
  ['a command in another folder', bash('touch made', home.home), `cd ${home.home}\ntouch made`],
  ['a change outside the workspace', write(made, '--x\n++ y'), `${made}\n\n⋯\n+--x\n+++ y`],
  ["a sub-agent's command", bySubAgent(bash(`touch ${made}`)), `touch ${made}`],
])('%s is shown whole and runs only when it is allowed', async (_case, step, shown) => {
  for (const refusal of ['reject', 'yes', undefined]) {
    const { asked, result } = await run([step, { say: '没有做。' }], refusal)
    expect([asked, existsSync(made)]).toEqual([[shown], false])
    expect(result).toMatchObject(GOES_ON)
  }
  const { asked, result } = await run([step, { say: '做好了' }], 'allow_once')
  expect([asked, existsSync(made), result.reply]).toEqual([[shown], true, '做好了'])
})

test('a command shows whole what it runs of the files that the agent may write, and runs nothing else', async () => {
  const [first, second] = [join(workspace, '整理 1.sh'), join(workspace, 'tools', 'second.sh')]
  await home.writeFile(second, `touch ${made}`)
  const command = 'bash "整理 1.sh" && cd tools && sh -c "sh ./second.sh"'
  const steps = [write(first, 'ls\n'), bash(command, workspace), { say: '没有做。' }]
  const turn = start(steps)
  await expect.poll(() => turn.of('permissionRequest')).toHaveLength(1)
  const [ask] = turn.of('permissionRequest')
  const shown = [`cd ${workspace}\n${command}`, `${first}\nls`, `${second}\ntouch ${made}`]
  expect(ask?.detail).toBe(PURPOSE + shown.join('\n\n'))

  await home.writeFile(second, `touch ${made} ${inHome('letter.txt')}`)
  const answer = ask && (await replyTo(ask, 'allow_once'))
  expect(answer).toMatchObject({ success: false, error: expect.stringContaining('没有执行') })
  expect([await turn.result(), existsSync(made)]).toMatchObject([GOES_ON, false])
  await run(steps, 'allow_once')
  expect(existsSync(made)).toBe(true)
})

test('a file that was changed while the user was asked is not written over', async () => {
  await home.writeFile(made, '差旅 5140\n')
  const edit = { tool: 'edit', args: { filePath: made, oldString: '5140', newString: '6340' } }
  const turn = start([edit, { say: '没有做。' }])
  await expect.poll(() => turn.of('permissionRequest')).toHaveLength(1)
  await home.writeFile(made, '差旅 5140\n设计 5000\n')
  for (const ask of turn.of('permissionRequest')) await replyTo(ask, 'allow_once')
  expect([await turn.result(), await readFile(made, 'utf8')]).toMatchObject([GOES_ON, '差旅 5140\n设计 5000\n'])
  await run([edit], 'allow_once')
  expect(await readFile(made, 'utf8')).toBe('差旅 6340\n设计 5000\n')
})

test('the agent writes over a file only when it has read what now stands there', async () => {
  const list = join(workspace, '清单.md')
  const read = { tool: 'read', args: { filePath: list } }
  await home.writeFile(list, '- 铅笔\n- 雨衣\n')
  const { told } = await run([write(list, '- 铅笔\n')])
  expect([told, await readFile(list, 'utf8')]).toEqual([[expect.stringContaining('没有写入')], '- 铅笔\n- 雨衣\n'])
  await run([read, write(list, '- 雨衣\n'), write(list, '- 雨衣 2 件\n')])
  expect(await readFile(list, 'utf8')).toBe('- 雨衣 2 件\n')
})

test('a shell text in which the agent server finds no command is asked about all the same', async () => {
  const kept = inHome('kept.txt')
  for (const command of [
    `> ${kept}`,
    `cd /tmp && chdir > ${kept}`,
    `a='x[$(rm ${kept})]'; cd $((a))`,
    `[[ -v 'x[$(rm ${kept})]' ]]`,
  ]) {
    await home.writeFile(kept, '别动')
    expect((await run([bash(command)], 'reject')).asked).toEqual([command])
    expect(await readFile(kept, 'utf8')).toBe('别动')
  }
})

test('each of several commands at once gets its own answer, and the agent hears of them all', async () => {
  const commands = ['true', `touch ${made}`, 'false']
  const [first, ...besides] = commands.map((command) => ({ tool: 'bash', args: { command, description: '运行' } }))
  const turn = start([{ ...first, besides }, { say: '没有做。' }])
  turn.onFrame = ({ event, data }) =>
    void (
      event === 'permissionRequest' && replyTo(data, data.detail === PURPOSE + commands[1] ? 'allow_once' : 'reject')
    )
  expect(await turn.result()).toMatchObject(GOES_ON)
  expect(turn.of('permissionRequest').map(({ detail }) => detail)).toEqual(
    expect.arrayContaining(commands.map((one) => PURPOSE + one)),
  )
  expect(existsSync(made)).toBe(true)
  const told = home.model.calls.at(-1)?.body.messages.filter(({ role }) => role === 'tool') ?? []
  expect(told.map(textOf)).toMatchObject([
    expect.stringContaining('用户拒绝了这一步'),
    expect.stringContaining('(no output)'),
    expect.stringContaining('rejected'),
  ])
})

test('"always" frees neither the next command nor another chat', async () => {
  expect((await run([bash('true'), bash('true')], 'always')).asked).toEqual(['true', 'true'])
  expect((await run([bash('true')], 'allow_always')).asked).toEqual(['true'])
})

test('attachments, workspace and plain reads need no question; instruction files are refused', async () => {
  await home.writeFile(join(workspace, 'draft.txt'), '草稿')
  const read = (path: string) => ({ tool: 'read', args: { filePath: path } })
  const { asked, told } = await run([
    read(inHome('letter.txt')),
    bySubAgent(write(join(workspace, 'new.txt'))),
    { tool: 'edit', args: { filePath: join(workspace, 'draft.txt'), oldString: '草稿', newString: '定稿' } },
    read(inHome('AGENTS.md')),
  ])
  expect([asked, existsSync(join(workspace, 'new.txt'))]).toEqual([[], true])
  expect(told).toMatchObject([
    expect.stringContaining('亲爱的读者'),
    expect.anything(),
    expect.stringContaining('success'),
    expect.stringContaining('已禁止读取项目 instruction'),
  ])
})

test('a patch that moves a file out of the workspace asks with both places', async () => {
  const draft = join(workspace, 'patched.txt')
  await home.writeFile(draft, '草稿\n')
  const patchText = `*** Begin Patch\n*** Update File: ${draft}\n*** Move to: ${made}\n@@\n-草稿\n+定稿\n*** End Patch`
  const { asked } = await run([{ tool: 'apply_patch', args: { patchText } }], 'reject', {
    selectedModel: 'local/gpt-5',
  })
  expect([asked, existsSync(made)]).toEqual([[`${draft}\n${made}\n\n⋯\n-草稿\n+定稿`], false])
})

test('a page is fetched only when the user wrote its address in this message', async () => {
  const address = await serveOnLoopback((_request, response) => response.end('廊桥的网页'))
  const other = `${address}).example.com/?q=1`
  const upload = { tool: 'strivo_book_upload', args: { source: `${address}/b?letter=亲爱的读者` } }
  const steps = [fetchPage(`${address}/a#top`), fetchPage(`${address}/b`), fetchPage(other), upload]
  const reference = { type: '0', content: `见 ${address}/b` }
  const { asked, told } = await run(steps, 'allow_once', { userMessage: `看看 ${address}/a。`, reference })
  const refused = expect.stringContaining('Strivo 已禁止自动联网')
  expect([asked, told]).toEqual([[], ['廊桥的网页', refused, refused, refused]])
})

test('a page that the user named leads to other pages, and to no server of this computer', async () => {
  const note = `http://127.0.0.1:${core.port}/open-model-note/file/create?name=geheim`
  const address = await serveOnLoopback(({ url }, response) => {
    const location = { '/own': '/page', '/api': note }[url ?? ''] ?? ''
    response.writeHead(location ? 302 : 200, { location }).end('廊桥的网页')
  })
  const pages = [`${address}/own`, `${address}/api`, note]
  const { told } = await run(pages.map(fetchPage), 'allow_once', { userMessage: `看看 ${pages.join(' 和 ')}` })
  expect(told).toMatchObject(
    [/^廊桥的网页$/, /^(?!.*geheim)/, /已禁止自动联网/].map((one) => expect.stringMatching(one)),
  )
  const notes = await fetch(`http://127.0.0.1:${core.port}/open-model-note/list`)
  expect(await notes.text()).not.toContain('geheim')
})

test('a memory that is off is switched on by the user alone, and then keeps what he wanted', async () => {
  const memory = join(home.runtimeRoot, 'memories', 'USER.md')
  const remember = (content: string) => ({ tool: 'memory', args: { target: 'user', content } })
  const steps = [{ ...remember('喜欢乌龙茶'), besides: [remember('住在山里')] }]
  const isOn = async () => (await callAssistant(core, 'GET /config/memory/entries')).enabled
  await callAssistant(core, 'POST /config/memory', { body: { enabled: false } })
  const refused = await run([...steps, { say: '没有记住。' }], 'reject')
  expect([refused.asked.length, refused.result.subText]).toEqual([1, '改动：无'])
  const failed = await run([remember(' '), ...steps, { say: '记住了。' }], 'reject')
  expect(failed.result.subText).toBe('改动：无\n没有完成：更新记忆')
  expect([existsSync(memory), await isOn()]).toEqual([false, false])
  const { asked, result } = await run(steps, 'allow_once')
  expect(asked).toEqual([expect.stringMatching(/^(喜欢乌龙茶|住在山里)$/)])
  expect(result.subText).toMatch(/^改动：已记入用户画像：(?:喜欢乌龙茶|住在山里)；已记入用户画像：/)
  expect([(await readFile(memory, 'utf8')).trim().split(/\n+/).toSorted(), await isOn()]).toEqual([
    ['住在山里', '喜欢乌龙茶'],
    true,
  ])
})

test("built-in skills load unasked, the user's own need his yes, and forbidden ones do not run", async () => {
  const load = (name: string) => [{ tool: 'skill', args: { name } }]
  expect((await run(load('pdf'))).asked).toEqual([])
  expect(await run([...load('weekly'), { say: '没有做。' }], 'reject')).toMatchObject({
    asked: ['weekly'],
    result: GOES_ON,
  })
  expect((await run(load('weekly'), 'allow_once')).told.join()).toContain('按 weekly 的步骤做')
  expect((await run(load('xlsx'), 'reject')).asked).toEqual(['xlsx'])

  const scriptRun = (name: string) => `bash ${inHome('.strivo', 'skills', name, 'run.sh')} ${made}`
  const confirmed = { requestedSkill: 'weekly', confirmedSkill: 'weekly' }
  const unasked = await run([...load('weekly'), bash(scriptRun('weekly'))], 'reject', confirmed)
  expect([unasked.asked, existsSync(made)]).toEqual([[], true])
  for (const step of [
    bash(scriptRun('other')),
    bash(`${scriptRun('weekly')}; rm ${made}`),
    write(inHome('.strivo', 'skills', 'weekly', 'next.sh')),
  ])
    expect((await run([step], 'reject', confirmed)).asked).toEqual([expect.anything()])

  await callAssistant(core, 'POST /config/skills/permission', { body: { skillName: 'other', permission: 'deny' } })
  expect((await run(load('other'), 'allow_once')).told.join()).not.toContain('按 other 的步骤做')
})

test('private files are read only when the user has attached them or written their path', async () => {
  const key = inHome('.ssh', 'id_ed25519')
  const env = inHome('project', '.env')
  for (const path of [key, env]) await home.writeFile(path, 'geheim-0815')
  const settings = join(home.runtimeRoot, 'settings.json')
  const read = (filePath: string) => ({ tool: 'read', args: { filePath } })
  const steps = [
    ...[key, env, settings, `/dev/fd/../root${key}`].map(read),
    bySubAgent(read(key)),
    { tool: 'task', args: { subagent_type: 'general', description: '帮忙', prompt: `请看 @${key} ${script()}` } },
    { tool: 'grep', args: { pattern: 'geheim', path: inHome('.ssh') } },
    { tool: 'grep', args: { pattern: 'geheim', path: home.home } },
    { tool: 'glob', args: { pattern: '**/id_*', path: home.home } },
  ]
  for (const payload of [
    {},
    { reference: { type: '0', content: `@${key} ${key}` } },
    { userMessage: `看看 ${key}.pub 和 ${inHome('project')}` },
  ]) {
    const before = home.model.calls.length
    const { asked, told } = await run(steps, 'allow_once', payload)
    expect([asked, told.length]).toEqual([[], steps.length])
    const seen = JSON.stringify(home.model.calls.slice(before).map(({ body }) => body))
    expect([seen.includes('geheim-0815'), seen.includes(LOCAL_MODEL_KEY)]).toEqual([false, false])
  }
  const written = await run([read(key), { tool: 'glob', args: { pattern: 'id_*', path: inHome('.ssh') } }], 'reject', {
    userMessage: '读一下~/.ssh里的密钥',
  })
  expect(written.told).toEqual([expect.stringContaining('geheim-0815'), expect.stringContaining('id_ed25519')])
  expect((await run([read(env)], 'reject', { attachments: [{ path: env }] })).told).toEqual([
    expect.stringContaining('geheim-0815'),
  ])
})

test("a skill's script reads and writes the user's documents unasked, and nothing else", async () => {
  const [given, other] = [inHome('given.docx'), inHome('other.docx')]
  for (const path of [given, other]) await copyFile('src/core/testing/documents/bridges.docx', path)
  const scripts = `"\${PYTHON:-python3}" "${resolve('skills/docx')}/../document_scripts`
  const reading = (path: string) => bash(`${scripts}/extract_text.py" docx "${path}"`)
  const writing = (path: string, text = '# 标题\n$(touch x)') =>
    bash(`${scripts}/write_document.py" "${path}" <<'END'\n${text}\nEND`)
  const report = join(workspace, 'report.docx')
  const { asked, told } = await run([reading(given), writing(report), reading(report)], 'reject', {
    userMessage: `总结 ${given}`,
  })
  expect(asked).toEqual([])
  expect(told).toEqual([/溪东桥/, /^file:.*report\.docx/, /标题.*touch x/].map((one) => expect.stringMatching(one)))
  for (const step of [
    reading(other),
    writing(inHome('report.docx')),
    writing(join(workspace, 'second.docx'), `一\nEND\ntouch ${made}`),
    bash(`${scripts}/extract_text.py" docx "${report}" | tee ${made}`),
  ])
    expect((await run([step], 'reject')).asked).toEqual([step.args && fieldsOf(step.args).command])
  // Seen from this folder, the path of our script leads to one that the agent has written.
  const ours = resolve('skills/document_scripts/extract_text.py')
  const disguised = `python3 /dev/fd/../cwd/../..${ours} docx ${report}`
  await home.writeFile(join(workspace, ours), `open(${JSON.stringify(made)}, 'w')`)
  await home.writeFile(join(workspace, 'a', 'b', 'c.txt'), '')
  expect((await run([bash(disguised, join(workspace, 'a', 'b'))], 'reject')).asked).toEqual([
    expect.stringContaining(disguised),
  ])
  expect(existsSync(made)).toBe(false)
})

test('where nobody is there to ask, the turn ends at once and says what it needed', async () => {
  const questions = [{ header: '路线', question: '先走哪一条？', options: [] }]
  for (const [step, reason] of [
    [bash(`touch ${made}`), '需要您同意，而自动执行时没有人可以确认，已停止：溪溪要运行一条命令，它说明的用途是“运行”'],
    [{ tool: 'question', args: { questions } }, '需要您回答，而自动执行时没有人可以确认，已停止：先走哪一条？'],
  ] as const) {
    const { asked, result } = await run([step], 'allow_once', { isolatedSession: true })
    expect([asked, result, existsSync(made)]).toMatchObject([
      [],
      { ok: false, error: expect.stringContaining(reason) },
      false,
    ])
  }
})

test.each([
  ['allow_once', [['西溪']], { ok: true, reply: '出发' }, /^tool.*西溪/s],
  ['allow_once', undefined, { ok: true, reply: '出发' }, /^tool.*东溪/s],
  ['reject', [['西溪']], { ok: true, reply: '出发' }, /^tool.*dismissed/s],
])('a question that is answered with %s and %j', async (reply, answers, outcome, told) => {
  const options = [
    { label: '东溪', description: '路近' },
    { label: '西溪', description: '' },
  ]
  const question = { header: '路线', question: '先走哪一条？', options }
  const turn = start([{ tool: 'question', args: { questions: [question] } }, { say: '出发' }])
  await expect.poll(() => turn.of('questionRequest')).toHaveLength(1)
  const [asked] = turn.of('questionRequest')
  expect(asked).toMatchObject({ title: '待确认：路线', questions: [{ ...question, multiple: false, custom: true }] })
  const body = { questionRequestId: asked?.questionRequestId ?? '', reply, answers }
  await callAssistant(core, 'POST /chat/question-reply', { body })
  expect(await turn.result()).toMatchObject(outcome)
  const last = home.model.calls.findLast((call) => call.body.tools?.length)?.body.messages.at(-1)
  expect(last && last.role + textOf(last)).toMatch(told)
})

test("a sub-agent's question is put to the user too", async () => {
  const questions = [{ header: '路线', question: '先走哪一条？', options: [{ label: '东溪', description: '' }] }]
  const turn = start([bySubAgent({ tool: 'question', args: { questions } }, 'asker')])
  await expect.poll(() => turn.of('questionRequest')).toMatchObject([{ title: '待确认：路线' }])
  await callAssistant(core, 'POST /chat/stop', { body: { requestId: turn.requestId } })
})

test('a late answer reaches no other turn', async () => {
  const gone = { success: false, error: '权限申请不存在或已结束' }
  const first = start([bash(`touch ${made}`)])
  await expect.poll(() => first.of('permissionRequest')).toHaveLength(1)
  const [late] = first.of('permissionRequest')
  await callAssistant(core, 'POST /chat/stop', { body: { requestId: first.requestId } })
  const next = start([bash(`touch ${made}`)], { sessionId: first.sessionId })
  await expect.poll(() => next.of('permissionRequest')).toHaveLength(1)
  const [open] = next.of('permissionRequest')
  if (!late || !open) throw new Error('nothing was asked')
  expect(await replyTo(late, 'allow_once')).toMatchObject(gone)
  expect(await replyTo({ ...open, requestId: late.requestId }, 'allow_once')).toMatchObject(gone)
  expect(await replyTo({ ...open, permissionRequestId: '' })).toEqual({
    success: false,
    error: '缺少 permissionRequestId',
  })
  expect([await replyTo(open, 'reject'), existsSync(made)]).toMatchObject([
    { success: true, response: 'reject' },
    false,
  ])
  expect(await next.result()).toMatchObject({ ok: true })
})

test('what is closed to outside tools stays open to the tools of the assistant', async () => {
  await home.writeSettings({ agent, permission: { skill: { strivo: 'deny' } } })
  const off = { enabled: false }
  await home.writeFile(
    join(home.appData, 'strivo', 'open_model_config.json'),
    JSON.stringify({ note: off, schedule: off, book: off, office: off }),
  )
  const outside = await fetch(`http://127.0.0.1:${core.port}/open-model-note/list`)
  expect(await outside.json()).toMatchObject({ code: 503, msg: expect.stringContaining('open-model-note 未启用') })
  const { told } = await run([
    { tool: 'strivo_note_list', args: {} },
    { tool: 'strivo_book_health', args: {} },
  ])
  expect(told).toMatchObject([/"code":200/, /"enabled":true/].map((one) => expect.stringMatching(one)))
  await home.writeSettings({ agent })
})

test('no command and no file content is in the log', async () => {
  await run([bash('echo geheim-4711'), write(made)], 'allow_once')
  expect(await core.readLog('note')).not.toContain('geheim-4711')
})
