import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, test, vi } from 'vitest'
import { defineTool } from './define_tool.ts'

/** "lost": the connection breaks off before the answer. */
type Answer = 'done' | 'refused' | 'lost'

const answers: Answer[] = []
const core = createServer((request, response) => {
  request.resume()
  const answer = answers.shift()
  if (answer === 'lost') request.destroy()
  else response.end(JSON.stringify({ code: answer === 'done' ? 200 : 500 }))
})
await new Promise<void>((resolve) => void core.listen(0, '127.0.0.1', resolve))
vi.stubEnv('STRIVO_OPEN_MODEL_BASE_URL', `http://127.0.0.1:${(core.address() as AddressInfo).port}`)
afterAll(() => void core.close())

const { execute } = defineTool('', {}, async (_args, call) => {
  await call.get('/open-model-note/list')
  await call.post('/open-model-note/file/rename', {})
  return { data: await call.get('/open-model-note/list') }
})

test.each<[string, Answer[], boolean]>([
  ['it is looked up', ['lost'], false],
  ['it is asked for and refused', ['done', 'refused'], false],
  ['it is asked for and not answered', ['done', 'lost'], true],
  ['it is made', ['done', 'done', 'refused'], true],
])('a failure when %s leaves a change unknown: %s', async (_when, given, isUnknown) => {
  answers.splice(0, Infinity, ...given)
  const context = { sessionID: 's', messageID: 'm', abort: new AbortController().signal, ask: async () => undefined }
  expect((await execute({}, context)).metadata).toMatchObject({ ok: false, isUnknown })
})

test('what has changed while the user was asked to delete it is asked about again', async () => {
  const names = ['周会', '例会', '例会']
  const asked: unknown[] = []
  const ask = async ({ metadata }: { metadata: object }) => void asked.push(metadata)
  const deletion = defineTool('', {}, async (_args, call) => ({
    data: await call.askToDelete(['7'], async () => ({ question: `删除「${names.shift()}」？` })),
  }))
  await deletion.execute({}, { sessionID: 's', messageID: 'm', abort: new AbortController().signal, ask })
  expect(asked).toEqual([{ question: '删除「周会」？' }, { question: '删除「例会」？' }])
})
