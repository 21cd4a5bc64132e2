import { expect, test } from 'vitest'
import { OpenModelCommonService } from './service.ts'

test('the cloud is asked once in five seconds, whether it answers or fails; a bad question does not count', async () => {
  let time = 10_000
  const asked: string[] = []
  const query = ({ question }: { question: string }) =>
    asked.push(question) === 1
      ? Promise.reject(new Error('offline'))
      : Promise.resolve({ prompt: ' 答 ', requestId: 'r'.repeat(300) })
  const service = new OpenModelCommonService({ knowledgeClient: { query }, now: () => time })
  const askAt = (now: number, body: unknown = { question: ' 怎样同步 ' }) => {
    time = now
    return service.queryKnowledge(body)
  }
  const [failed, limited] = await Promise.all([askAt(10_000), askAt(11_200)])
  expect(failed).toEqual({ success: false, message: '暂时无法从产品知识库获取确认答案，请稍后重试。' })
  expect(limited).toMatchObject({ success: false, limited: true, retryAfterMs: 3800 })
  expect(await askAt(9000)).toMatchObject({ retryAfterMs: 5000 })
  for (const bad of [
    [],
    { question: 1 },
    { question: ' ' },
    { question: '问'.repeat(2001) },
    { question: '问', history: null },
  ])
    expect(await askAt(15_000, bad)).toMatchObject({ success: false, limited: false })
  expect(await askAt(15_000)).toEqual({ success: true, prompt: ' 答 ', requestId: 'r'.repeat(240) })
  expect(asked).toEqual(['怎样同步', '怎样同步'])
})
