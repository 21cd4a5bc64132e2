/** Tasks on a timetable with the real agent server: nobody is there whom it could ask. */
import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { type ScriptStep, script } from '../../../../dev/model/scripted_model.ts'
import type { RunOutcome } from './automation_run.ts'
import { createAutomationTask } from './automation_task.ts'

// The assistant's platform flag is read when its module loads.
vi.stubEnv('STRIVO_FLAGS', 'isAssistantOff=0')
const { openAgentHarness } = await import('../../testing/agent_harness.ts')
const harness = await openAgentHarness()
const { runAutomationTask } = await import('./automation_run.ts')
const { bootstrap } = await import('../opencode/chat/opencode_chat_service.ts')
afterAll(async () => {
  await bootstrap.stop('test', true)
  await harness.close()
})

async function run(...steps: ScriptStep[]) {
  const action = `写总结 ${script(...steps)}`
  const task = createAutomationTask(
    { name: '总结', action, triggerType: 'time', scheduleType: 'daily', time: '08:30' },
    1,
  )
  let outcome: Partial<RunOutcome> = {}
  const saveChat = async ({ uid }: { uid: string }) => ({ chatId: 'c1', syncTime: '', uid })
  const onOutcome = (news: Partial<RunOutcome>) => void (outcome = { ...outcome, ...news })
  await runAutomationTask({ task, kind: 'time', startedAt: Date.now() }, onOutcome, { saveChat })
  return outcome
}

const bash = (command: string): ScriptStep => ({ tool: 'bash', args: { command, description: '清空下载文件夹' } })

test('a task writes a document by itself, and one that needs a yes ends at once with what it needs', async () => {
  const report = join(harness.home.home, 'Documents', '.strivo', 'workspace', 'a.docx')
  const writer = resolve('skills/document_scripts/write_document.py')
  const written = await run(bash(`"\${PYTHON:-python3}" "${writer}" "${report}" <<'END'\n# 总结\nEND`), {
    say: '写好了。',
  })
  expect([written, existsSync(report)]).toMatchObject([{ executionStatus: 'success' }, true])
  expect(await run(bash('rm -rf ~/下载/*'))).toMatchObject({
    executionStatus: 'error',
    lastError: expect.stringMatching(/需要您同意.*没有人可以确认，已停止：.*清空下载文件夹/),
  })
})
