/** What reaches the model, through a real core, the real agent server and the development cloud. */
import { readFile, readdir } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../../../../dev/cloud/cloud.ts'
import { TestDevice } from '../../../../../dev/cloud/test_device.ts'
import { type ScriptStep, script, textOf } from '../../../../../dev/model/scripted_model.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'
import type { OpencodeAgentRunPayload } from '../../../../base/assistant/chat_stream.ts'
import { AssistantHome } from '../../../testing/assistant_home.ts'
import { ChatStream, callAssistant } from '../../../testing/chat_client.ts'
import { SyncDevice } from '../../../testing/sync_device.ts'

const FORMATS = ['docx', 'xlsx', 'pptx', 'pdf']

/**
 * One cloud, account, home and core serve all the tests below, so memory, commands and settings
 * carry over from test to test.
 */
const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const home = await AssistantHome.create()
const workspace = join(home.home, 'Documents', '.strivo', 'workspace')
// An agent that need not ask before commands and reading.
const permission = { bash: 'allow', external_directory: 'allow' }
const agent = { trusted: { mode: 'primary', permission } }
// Written before the device opens, so that memory is on and the trusted agent is the default from
// the first turn.
await home.writeSettings({ memory: { enabled: true }, agent, default_agent: 'trusted' })
const device = await SyncDevice.open(cloud, userId, home.appData, undefined, { isOpenModelOn: true, env: home.env })
const { core } = device
// The core goes first because it uses both the home and the cloud; those two can then go at the
// same time.
afterAll(async () => {
  await core.stop()
  await Promise.all([home.remove(), cloud.close()])
})

/** Runs a turn and answers what the model was last sent, by role. */
async function ask(payload: OpencodeAgentRunPayload, ...steps: ScriptStep[]) {
  // The scripted steps travel to the model inside `noteContext`. The payload is spread last in the
  // next line, so a test can replace any of these fields.
  const noteContext = steps.length ? script(...steps) : undefined
  const result = await new ChatStream(core, { userMessage: '请看', noteContext, ...payload }).result()
  // Calls without tools are passed over. After tool steps, the last call that has tools also holds
  // their results.
  const messages = home.model.calls.findLast(({ body }) => body.tools?.length)?.body.messages ?? []
  const texts = (wanted: string) => messages.filter(({ role }) => role === wanted).map(textOf)
  // An open chat sends its earlier turns again, so the last message with the question heading is
  // the current one.
  const prompt = texts('user').findLast((text) => text.includes('\n用户问题：\n')) ?? ''
  return { ...result, prompt, system: texts('system').join(), tools: texts('tool') }
}
const bash = (command: string): ScriptStep => ({ tool: 'bash', args: { command, description: '运行' } })
/**
 * Takes `/x/a.txt` from a line such as `1. filePath: /x/a.txt`, in the order of the list.
 */
const listedPaths = (prompt: string) => [...prompt.matchAll(/^\d+\. filePath: (.+)$/gm)].map((match) => match[1] ?? '')

test('command, schedule rule and a profile that was asked for in advance reach the model', async () => {
  const vidiSettings = JSON.stringify({ name: '小林', howToAnswer: '简短' })
  await new TestDevice(cloud, userId).call('user/settings/saveVidiSettings', { userId, vidiSettings })
  await callAssistant(core, 'POST /commands', { body: { name: 'plan', body: '暗号青鸟：$ARGUMENTS' } })
  await callAssistant(core, 'POST /commands', { body: { name: 'secret', body: '不列出', hidden: true } })
  expect(await callAssistant(core, 'GET /commands')).toMatchObject({ commands: [{ name: 'plan' }] })
  // Invisible characters enclose the marked command. The expected prompt shows the marked part
  // dropped from the question and 提醒我开会 put in place of `$ARGUMENTS`.
  const payload = { userMessage: '\u2064/plan\u2062计划\u2064 /plan 提醒我开会' }
  await callAssistant(core, 'GET /runtime/warmup')
  // Waits until the warmup has its profile. The fault set next silences later requests for it, so
  // the name in the prompt must come from this early one.
  await expect.poll(() => cloud.control.requests({ path: 'getVidiSettings' })).toMatchObject([{ code: 200 }])
  cloud.control.fault({ path: 'getVidiSettings', silent: true })
  // `[^]*` also spans line breaks, so the pattern checks the order of the parts as well as their
  // presence.
  expect((await ask(payload)).prompt).toMatch(
    /id: local\/m1[^]*暗号青鸟：提醒我开会[^]*schedule-create-event[^]*用户称呼偏好：小林\n回答风格偏好：简短[^]*用户问题：\n\/plan 提醒我开会\n/,
  )
  expect(await core.readLog('note')).not.toMatch(/青鸟|小林/)
})

test('a long question arrives whole beside ten attachments; an eleventh fails the turn', async () => {
  const attachments = Array.from({ length: 10 }, (_, place) => ({ name: '粘贴', content: `第 ${place} 段` }))
  // 6 characters × 900 and 5 more make a question of 5,405 characters.
  const userMessage = `${'很长的问题。'.repeat(900)}最后的要求`
  const { prompt } = await ask({ userMessage, attachments })
  expect(prompt).toContain(userMessage)
  const contents = await Promise.all(listedPaths(prompt).map((path) => readFile(path, 'utf8')))
  // Eleven files are listed: the ten attachments in their order, then the long question itself.
  expect(contents).toEqual([...attachments.map(({ content }) => content), userMessage])
  // Ten attachments and one note reference make eleven, since both count towards the limit.
  const tooMany = await ask({ attachments, noteReferences: [{ noteId: 'n1' }] })
  expect(tooMany.error).toBe('最多仅支持发送 10 个附件（含笔记引用）')
})

test('the words of attached documents and notes reach the model through skills and tools', async () => {
  const noteId = await device.create('<p>桥屋有十五间</p>', '廊桥')
  const files = FORMATS.map((format) => ({ path: resolve(`src/core/testing/documents/bridges.${format}`) }))
  const attachments = [...files, { path: '/no/such/file.txt' }, { type: 'folder', id: '0' } as const]
  // The reference gives no name, so the prompt is expected to call the note 未命名笔记.
  const { prompt } = await ask({ userMessage: '', attachments, noteReferences: [{ noteId, noteType: 10 }] })
  expect(prompt).toContain(`1. 未命名笔记 [noteName=未命名笔记, noteId=${noteId}, noteTypeName=文字笔记]`)
  expect(prompt).toMatch(/2\. 默认 \[folderName=默认, folderId=0\][^]*用户问题：\n请先查看我发送的附件/)
  const copies = listedPaths(prompt)
  // Exactly four paths: the documents were copied into the workspace, and the file that does not
  // exist is not listed.
  expect(copies.map((path) => path.startsWith(workspace))).toEqual([true, true, true, true])

  for (const [place, format] of FORMATS.entries()) {
    const loaded = await ask({}, { tool: 'skill', args: { name: format } })
    expect(loaded.skillsUsed).toEqual([format])
    // The command is taken from the text that the skill gave the model, and only its placeholders
    // are filled in. A wrong instruction in a skill therefore fails here. `copies` follows the
    // order of `FORMATS`, so one index serves both.
    const [command = ''] = /^"\$\{PYTHON.*extract_text.*$/m.exec(loaded.tools.join('\n')) ?? []
    const filled = command.replace('<技能目录>', resolve('skills', format)).replace(/<附件.*>/, copies[place] ?? '')
    expect((await ask({}, bash(filled))).tools.join()).toMatch(/three old bridges[^]*溪东桥/)
  }
  expect((await ask({}, { tool: 'strivo_note_read', args: { id: noteId } })).tools.join()).toContain('桥屋有十五间')
})

test('a reply that hands over a result takes the helper script with it, but not an attached one', async () => {
  // Starts from an empty workspace, because the listing below must show this turn's files alone.
  await removeFolder(workspace)
  const { ok, prompt } = await ask(
    { attachments: [{ name: 'mine.py', path: resolve('skills/document_scripts/extract_text.py') }] },
    bash(`cd ${workspace} && touch helper.py; echo 1 > report.txt`),
    { say: `好了\nfile://${workspace}/report.txt` },
  )
  expect(ok).toBe(true)
  const left = (await readdir(workspace)).map((name) => join(workspace, name))
  // `helper.py` is gone, while the attached script and the report named in the reply remain.
  expect(left.toSorted()).toEqual([...listedPaths(prompt), join(workspace, 'report.txt')])
  expect(await callAssistant(core, 'GET /orvel-workspace')).toMatchObject({ success: true, dailyPath: workspace })
})

test('what the agent remembers is known to the next chat, and gone from an open one once deleted', async () => {
  // Switches memory back on even if the test fails halfway, as the core is shared.
  onTestFinished(async () => {
    await callAssistant(core, 'POST /config/memory', { body: { enabled: true } })
  })
  const remember = (content: string) => ({ tool: 'memory', args: { target: 'user', content } })
  // The same fact is sent twice and must be kept once.
  await ask({}, remember('喜欢乌龙茶'), remember('住在泰顺'), remember('住在泰顺'))
  const { system, sessionId } = await ask({})
  // The `$` makes the two entries the end of the system text, so a repeated one would not match.
  expect(system).toMatch(/OPENCODE LOCAL USER MEMORY\n\n喜欢乌龙茶\n\n住在泰顺$/)
  // `user-0` is the first entry, the tea; the other must move up and stay.
  await callAssistant(core, 'DELETE /memory/local/entries/:entryId', { path: '/memory/local/entries/user-0' })
  // The same `sessionId` continues the open chat, which must not keep the old memory text.
  expect((await ask({ sessionId })).system).toMatch(/USER MEMORY\n\n住在泰顺$/)

  await callAssistant(core, 'POST /config/memory', { body: { enabled: false } })
  expect((await ask({ sessionId })).system).not.toContain('Strivo local memory')
  expect(await core.readLog('note')).not.toMatch(/乌龙茶|泰顺/)
})

test('the status names the Python of this computer', async () => {
  expect(await callAssistant(core, 'GET /runtime/python/status')).toMatchObject({
    success: true,
    status: { available: true, source: 'system-python3', version: expect.stringMatching(/^Python 3/) },
  })
})
