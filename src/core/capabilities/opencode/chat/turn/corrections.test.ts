/** Answers that cannot be given to the user, and what becomes of them: real core, agent server and user data. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { startCloud } from '../../../../../../dev/cloud/cloud.ts'
import { type ScriptStep, script, textOf } from '../../../../../../dev/model/scripted_model.ts'
import type { OpencodeAgentRunPayload, ResultStatus } from '../../../../../base/assistant/chat_stream.ts'
import { AssistantHome } from '../../../../testing/assistant_home.ts'
import { ChatStream, callAssistant } from '../../../../testing/chat_client.ts'
import { SyncDevice } from '../../../../testing/sync_device.ts'

const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const home = await AssistantHome.create()
const workspace = join(home.home, 'Documents', '.strivo', 'workspace')
const permission = { bash: 'allow', external_directory: 'allow' }
await home.writeSettings({ agent: { trusted: { mode: 'primary', permission } }, default_agent: 'trusted' })
const device = await SyncDevice.open(cloud, userId, home.appData, undefined, { isOpenModelOn: true, env: home.env })
const noteId = await device.create('<p>桥屋有十五间</p>', '廊桥')
afterAll(async () => {
  await device.core.stop()
  await Promise.all([home.remove(), cloud.close()])
})

async function ask(payload: OpencodeAgentRunPayload, ...steps: ScriptStep[]) {
  const before = home.model.calls.length
  const turn = new ChatStream(device.core, { userMessage: '请看', noteContext: script(...steps), ...payload })
  const result = await turn.result()
  const asked = home.model.calls.slice(before).filter(({ body }) => body.tools?.length)
  const last = textOf(asked.at(-1)?.body.messages.findLast(({ role }) => role === 'user') ?? { role: 'user' })
  return {
    ...result,
    shown: turn.text,
    calls: asked.length,
    last,
    notices: turn.of('notice').map((one) => one.message),
  }
}
const bash = (command: string, more = {}): ScriptStep => ({
  tool: 'bash',
  args: { command, description: '运行', ...more },
})
const link = (id: string, kind = 'note') => `见 [廊桥](strivo://${kind}/${id})。`
const MISSING = 'a'.repeat(32)
const good = { say: link(noteId) }
const file = (name: string) => `文档已生成：\nfile://${workspace}/${name}`
const DELETED = `已删除 ${workspace}/a.txt。`
const EXAMPLE = '请写出完整路径，例如 /home/you/notes.txt；/home/you/合同.docx 这样的也行。'
const ADDRESSES = '形如 strivo://note/abc 或 strivo://note/def。'
const meeting = { userMessage: '明天下午三点帮我安排一个会议' }
const create = { tool: 'strivo_schedule_create', args: { type: 'event', title: '例会', startTime: '2027-01-05 15:00' } }
const timeless = { tool: 'strivo_schedule_create', args: { type: 'event', title: '例会' } }
const moving = { userMessage: '帮我把周二的会议改到下午四点' }
const lookUp = { tool: 'strivo_schedule_overview', args: { day: '2027-01-05' } }
const linkOfEvent = async (title: string) => {
  const { reply = '' } = await ask({}, { ...create, args: { ...create.args, title } }, { say: '' })
  return /\S*\]\(strivo:[^)]*\)/.exec(reply)?.[0]
}
const WHICH = `您周二已安排了两个会议，要改哪一个？\n1. ${await linkOfEvent('部门会议')}（已结束）\n2. ${await linkOfEvent('年会筹备会议')}`
const noSuchEvent = {
  tool: 'strivo_schedule_update',
  args: { type: 'event', id: 'none', startTime: '2027-01-05 16:00' },
}
const UNMOVED = '抱歉，未能成功修改会议的时间：没有找到它。'
const MOVED = '已将周二的会议改到下午四点，如有问题请随时回复我。'
const note = (name: string) => `@@@{"noteName":"${name}","createTime":17,"type":"writer"}\n${name}里有风。`
const MAIL = '各位同事：周二的会议已改到周五下午三点，会议地点不变。'
const TWO_NOTES = `写了两篇。\n\n${note('桥屋')}\n@@@\n\n另一篇：\n\n${note('石阶')}`
const context = { conversationContext: '用户: 桥有几座？\n助手: 有四座。\n另有一座在修。\n用户: 请看' }
const cutOff = (say: string): ScriptStep => ({ say, end: 'full' })
const repeated = { say: '有四座。\n另有一座在修。' }

test.each<[string, OpencodeAgentRunPayload, ScriptStep[], unknown, ResultStatus, number]>([
  ['links an existing note', {}, [good], good.say, 'completed', 1],
  ['links a missing note', {}, [{ say: link(MISSING) }, good], good.say, 'completed_after_check', 2],
  [
    'links a missing schedule',
    {},
    [{ say: link('77', 'schedule') }, { say: '没有。' }],
    '没有。',
    'completed_after_check',
    2,
  ],
  [
    'links a missing to-do',
    {},
    [{ say: link(MISSING, 'thing') }, { say: '没有。' }],
    '没有。',
    'completed_after_check',
    2,
  ],
  [
    'links a missing note twice',
    {},
    [{ say: link(MISSING) }, { say: link(MISSING) }, good],
    expect.stringMatching(/本地链接无法确认/),
    'failed',
    2,
  ],
  [
    'explains what a link looks like',
    {},
    [{ say: ADDRESSES }, { say: ADDRESSES }],
    '形如 `strivo://note/abc` 或 `strivo://note/def`。',
    'completed_after_check',
    2,
  ],
  [
    'has made the event',
    meeting,
    [create, { say: '已为你安排好会议。' }],
    expect.stringMatching(/例会.*\n\n已为你安排好会议。$/),
    'completed',
    2,
  ],
  [
    'claims an event',
    meeting,
    [{ say: '已为您安排会议。' }, { say: 'NEED_FORCED_TOOL' }, create, { say: '约好了。' }],
    '约好了。',
    'completed_after_check',
    4,
  ],
  [
    'claims an event that was refused',
    meeting,
    [timeless, { say: '已为您安排会议。' }, { say: '判定结果：**NEED_FORCED_TOOL**' }, create, { say: '约好了。' }],
    '约好了。',
    'completed_after_check',
    5,
  ],
  [
    'claims to have moved what it has only looked up',
    moving,
    [lookUp, { say: MOVED }, { say: 'NEED_FORCED_TOOL' }, { say: '是哪一个会议？' }],
    '是哪一个会议？',
    'completed_after_check',
    4,
  ],
  [
    'claims again to have moved something',
    moving,
    [lookUp, { say: MOVED }, { say: 'NEED_FORCED_TOOL' }, { say: MOVED }],
    MOVED,
    'completed_after_check',
    4,
  ],
  [
    'tells that it could move nothing',
    moving,
    [noSuchEvent, { say: UNMOVED }, { say: 'NO_FORCED_TOOL' }],
    UNMOVED,
    'completed',
    3,
  ],
  ['lists what it has found, and asks which is meant', moving, [lookUp, { say: WHICH }], WHICH, 'completed', 2],
  [
    'is a mail about a moved meeting',
    { userMessage: '帮我写一封邮件，说周二的会议改到周五' },
    [{ say: MAIL }, { say: 'NO_FORCED_TOOL' }],
    MAIL,
    'completed',
    2,
  ],
  ['asks for the name', meeting, [{ say: '会议叫什么？' }], '会议叫什么？', 'completed', 1],
  ['repeats itself', context, [repeated, { say: '桥长四十米。' }], '桥长四十米。', 'completed_after_check', 2],
  [
    'repeats itself, and so does the correction',
    context,
    [repeated, { end: 'hang', fail: 400 }],
    repeated.say,
    'completed',
    2,
  ],
  [
    'answers the same question again',
    { ...context, userMessage: '桥有几座？' },
    [repeated],
    repeated.say,
    'completed',
    1,
  ],
  [
    'works without a word',
    {},
    [bash('true'), { say: '' }, { say: '做完了。' }],
    '做完了。',
    'completed_after_check',
    3,
  ],
  [
    'works and stays silent',
    {},
    [bash('true'), { say: '' }, { say: '' }],
    expect.stringMatching(/未返回可展示的最终结果/),
    'indeterminate',
    3,
  ],
  [
    'leaves the words to its tool',
    {},
    [create, { say: '' }],
    expect.stringMatching(/^已创建日程 📅\[例会\]/u),
    'completed',
    2,
  ],
  [
    'names a file',
    {},
    [bash(`echo 1 > "${workspace}/a(1).docx"`), { say: file('a(1).docx') }],
    file('a(1).docx'),
    'completed',
    2,
  ],
  [
    'names a file where the user wanted it',
    { userMessage: '把诗存到主目录的 诗.txt' },
    [bash(`echo 桥 > "${home.home}/诗.txt"`), { say: `已保存到 ${home.home}/诗.txt` }],
    `已保存到 ${home.home}/诗.txt`,
    'completed',
    2,
  ],
  ['explains with a path', {}, [{ say: EXAMPLE }], EXAMPLE, 'completed', 1],
  [
    'links a missing note and keeps its example',
    {},
    [{ say: link(MISSING) }, { say: EXAMPLE }],
    EXAMPLE,
    'completed_after_check',
    2,
  ],
  [
    'names a missing file',
    {},
    [{ say: file('b.docx') }, { say: '无法确认文件已生成。' }],
    '无法确认文件已生成。',
    'completed_after_check',
    2,
  ],
  [
    'names a missing file twice',
    {},
    [{ say: file('b.docx') }, { say: file('b.docx') }],
    expect.stringMatching(/本地文件无法确认/),
    'failed',
    2,
  ],
  [
    'names the file that it has deleted',
    {},
    [bash('true'), { say: DELETED }, { say: DELETED }],
    DELETED,
    'indeterminate',
    3,
  ],
  ['claims a file', {}, [{ say: '已为您生成文档。' }], '已为您生成文档。', 'completed', 1],
  ['has two notes in its text', {}, [{ say: TWO_NOTES }], `${TWO_NOTES}\n@@@`, 'completed', 1],
  ["fills its model's context", {}, [{ say: '有四座。', promptTokens: 59_000 }], '有四座。', 'completed', 1],
  ['is cut off', {}, [cutOff('有四座，'), { say: '都在溪上。' }], '有四座，都在溪上。', 'completed', 2],
  [
    'is cut off, and so is the rest',
    {},
    [cutOff('有四座，'), cutOff('都在')],
    expect.stringMatching(/^有四座，都在\n\n（.*中断/),
    'completed',
    2,
  ],
])('an answer that %s', async (_case, payload, steps, reply, resultStatus, calls) => {
  const result = await ask(payload, ...steps)
  expect(result).toMatchObject({ resultStatus, calls })
  expect(result.reply ?? result.error).toEqual(reply)
})

test('an answer that breaks off leaves what has been written, and steps that have failed say so', async () => {
  const refused = { tool: 'read', args: { filePath: `${workspace}/none.txt` } }
  const turn = new ChatStream(device.core, {
    userMessage: '请看',
    noteContext: script(refused, bash('false'), { say: '有四座，', end: 'malformed' }),
  })
  const error = expect.stringMatching(/^(?:AI_\w+: )?Type validation failed/)
  expect(await turn.result()).toMatchObject({ ok: false, resultStatus: 'failed', reply: '有四座，', error })
  const failures = turn.of('toolActivity').flatMap(({ toolActivityView: view }) => view?.failure ?? [])
  expect(failures).toEqual(['未成功', '未成功'])
  expect(await device.core.readLog('note')).not.toContain('有四座，')
})

test('a model whose limit nobody knows gets none, and hears when a call was too long for it', async () => {
  const write = { tool: 'write', args: { filePath: `${workspace}/long.txt`, content: '桥'.repeat(50) } }
  const note = { tool: 'strivo_note_create_file', args: { name: '长文', markdown: '桥'.repeat(50) } }
  for (const [call, advice] of [
    [write, /^没有执行 write：.*分几次写/],
    [note, /请缩短内容。$/],
  ] as const) {
    expect((await ask({}, { ...call, end: 'full' }, { say: '短一点。' })).reply).toBe('短一点。')
    const { max_tokens, messages = [] } = home.model.calls.findLast(({ body }) => body.tools?.length)?.body ?? {}
    expect(max_tokens).toBeUndefined()
    expect(textOf(messages.findLast(({ role }) => role === 'tool') ?? { role: '' })).toMatch(advice)
  }
})

test('the small lines tell what was really changed, also below an answer that fails', async () => {
  const rename = (id: string): ScriptStep => ({ tool: 'strivo_note_rename', args: { id, name: '廊桥' } })
  const linesAfter = async (...steps: ScriptStep[]) => (await ask({}, ...steps)).subText
  const done = { say: '都办好了。' }
  expect(await linesAfter(timeless, rename('none'), done)).toBe(
    '改动：无\n没有完成：创建日程「例会」、重命名笔记「廊桥」',
  )
  expect(await linesAfter({ ...rename(noteId), end: 'full' }, done)).toBe('改动：无\n没有完成：重命名笔记')
  expect(await linesAfter(timeless, create, bash('false'), done)).toMatch(/^改动：已创建日程 📅例会，.*\n运行命令$/u)
  const missing = { say: link(MISSING) }
  expect(await linesAfter(create, missing, missing)).toMatch(/^改动：已创建日程 📅例会，/u)
  expect(await linesAfter(done)).toBeUndefined()
  expect(await linesAfter({ say: '已为您生成文档。' })).toBe('改动：无')
})

test('a turn that is stopped tells what it has changed until then', async () => {
  const steps = script(create, { say: '接着', end: 'hang' })
  const turn = new ChatStream(device.core, { userMessage: '请看', noteContext: steps })
  await expect.poll(() => turn.text).toBe('接着')
  await callAssistant(device.core, 'POST /chat/stop', { body: { requestId: turn.requestId } })
  expect(await turn.result()).toMatchObject({
    ok: false,
    subText: expect.stringMatching(/^改动：已创建日程 📅例会，/u),
  })
})

test('a stop also ends a correction, and its session answers again', async () => {
  const steps = script({ say: link(MISSING) }, { say: '重新查', end: 'hang' })
  const turn = new ChatStream(device.core, { userMessage: '请看', noteContext: steps })
  await expect.poll(() => turn.text).toBe('重新查')
  await callAssistant(device.core, 'POST /chat/stop', { body: { requestId: turn.requestId } })
  const { error, sessionId } = await turn.result()
  expect(error).toBe('回答已暂停')
  expect((await ask({ sessionId }, good)).reply).toBe(good.say)
})

test('a text grows on the page as one note block, and ends as one', async () => {
  const skill = { tool: 'skill', args: { name: 'strivo-compose' } }
  const body = `# 廊桥\n\n\`\`\`py\n  build()\n\`\`\`\n- 一\n  - 二\n`
  const payload = { userMessage: '写一篇关于廊桥的周报' }
  const {
    reply = '',
    shown,
    resultStatus,
  } = await ask(payload, { ...skill, say: '我来写。' }, { say: body, repeat: 2500, pieceLength: 60 })
  expect(resultStatus).toBe('completed')
  expect(reply).toMatch(/^@@@\{"noteName":"廊桥","createTime":\d+,"type":"daily-report"\}\n# 廊桥\n/)
  expect(reply.split('\n').slice(1).join('\n')).toBe(`${body.repeat(2500).trim()}\n@@@`)
  expect(`${shown}\n@@@`).toBe(`我来写。\n\n${reply}`)

  const wrong = { say: `# 廊桥\n${link(MISSING)}` }
  const mended = await ask(payload, skill, wrong, { say: '# 廊桥\n没有链接。' })
  expect(mended).toMatchObject({ resultStatus: 'completed_after_check', shown: mended.reply?.slice(0, -4) })
  expect(mended.reply).toMatch(/^@@@.*\n# 廊桥\n没有链接。\n@@@$/)
})

test('a picture that a tool returns becomes a file, and the answer names it', async () => {
  const png = Buffer.from(`89504e470d0a1a0a${'00'.repeat(40)}`, 'hex').toString('base64')
  const draw = bash(`echo '{"result":"${png}"}'`, { tool: 'image_generation' })
  const { reply = '' } = await ask({}, draw, { say: '画好了。' })
  const [, path = ''] = /^画好了。\n\n已生成图片：\nfile:\/\/(.*\.png)$/.exec(reply) ?? []
  expect(await readFile(path)).toEqual(Buffer.from(png, 'base64'))
})

test('a failure without a reason is put down to the conversation once that is full', async () => {
  const say = '很抱歉，出现了一个意外错误。\n请您稍后再尝试操作，如果问题仍然存在，请联系我们的客服团队。'
  expect(await ask({}, { say })).toMatchObject({ reply: say, resultStatus: 'completed' })
  const full = await ask({}, { say, promptTokens: 55_000 })
  expect(full.reply).toBeUndefined()
  expect(full.error).toMatch(/^当前任务执行过程中上下文已超过模型输入上限.*\n原始错误：模型返回通用异常/)
})

test('a session shows the question, and the corrected answer in place of the first; changes are announced', async () => {
  const { sessionId, notices } = await ask({ userMessage: '创建会议' }, create, { say: link(MISSING) }, good)
  expect(notices).toEqual(['日程创建成功'])
  const path = `/sessions/${sessionId}/messages`
  const { messages } = await callAssistant(device.core, 'GET /sessions/:sessionId/messages', { path })
  expect(messages.map(({ role, content }) => [role, content])).toEqual([
    ['user', '创建会议'],
    ['assistant', good.say],
  ])
})
