/*
 * Checks over real HTTP how `Required` reads parameters, answers failures and writes the trace.
 * Two handlers, one strict and one that allows an empty `noteId`, run in a small Express app, and
 * `ask` sends them requests. Log lines are collected in a shared array, which the trace test
 * searches afterwards. The last test calls `ResponseUtils.error` directly.
 */
import { once } from 'node:events'
import express, { type RequestHandler } from 'express'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { setLogSink } from '../../../../base/node/log.ts'
import { Required, params } from './required.ts'
import { ResponseUtils } from './response_utils.ts'

const lines: { category: string; text: string }[] = []
setLogSink((category, _level, text) => lines.push({ category, text }))

/**
 * `noteId` must be present and not empty; `silent` becomes `'0'` only when it is absent. The id
 * `broken` makes the handler throw, to show how a failure is answered.
 */
const strict = Required<'/sync/pushOneNote'>(['noteId', { key: 'silent', default: '0' }], async (request, response) => {
  const { noteId, silent } = params(request)
  if (noteId === 'broken') throw new Error('磁盘已满')
  response.send(ResponseUtils.success({ noteId, silent }))
})
const lenient = Required<'/sync/shareNote'>([{ key: 'noteId', noEmpty: false }], async (request, response) => {
  response.send(ResponseUtils.success(params(request)))
})
const app = express().use(express.json())
app.all('/sync/pushOneNote', strict as RequestHandler).all('/sync/shareNote', lenient as RequestHandler)
const server = app.listen(0, '127.0.0.1')
let base = ''
beforeAll(async () => {
  // The server may be listening already; waiting for the event then would never end.
  if (!server.listening) await once(server, 'listening')
  const address = server.address()
  base = `http://127.0.0.1:${typeof address === 'object' ? address?.port : ''}`
})
afterAll(() => void server.close())

async function ask(path: string, body?: object) {
  // With a body the request is a JSON POST, without one a plain GET.
  const post = { method: 'POST', body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }
  const response = await fetch(base + path, body ? post : {})
  return { status: response.status, answer: (await response.json()) as unknown }
}

test.each<[string, string, object | undefined, number, object]>([
  ['missing', '/sync/pushOneNote', undefined, 200, { code: 500, msg: '缺少参数noteId' }],
  ['empty', '/sync/pushOneNote?noteId=', undefined, 200, { code: 500, msg: '参数noteId为空' }],
  [
    'empty in the body, given in the query',
    '/sync/pushOneNote?noteId=1',
    { noteId: '' },
    200,
    { code: 500, msg: '参数noteId为空' },
  ],
  ['the body wins', '/sync/pushOneNote?noteId=1', { noteId: '2' }, 200, { data: { noteId: '2', silent: '0' } }],
  [
    'a default stands in when absent',
    '/sync/pushOneNote?noteId=1',
    undefined,
    200,
    { data: { noteId: '1', silent: '0' } },
  ],
  [
    'but not for the empty text',
    '/sync/pushOneNote?noteId=1&silent=',
    undefined,
    200,
    { data: { noteId: '1', silent: '' } },
  ],
  [
    'empty where that is allowed',
    '/sync/shareNote?noteId=',
    undefined,
    200,
    { code: 200, msg: '成功', data: { noteId: '' } },
  ],
  ['a handler that fails', '/sync/pushOneNote?noteId=broken', undefined, 502, { code: 500, msg: '服务异常磁盘已满' }],
])('%s', async (_case, path, body, status, answer) => {
  expect(await ask(path, body)).toMatchObject({ status, answer })
})

test('the trace tells each call without the secrets in it', async () => {
  // The password must come out masked, and the 5,000 characters of `html` must be cut for the line
  // to stay below 600.
  await ask('/sync/pushOneNote?noteId=7', { readPwd: '4711', html: 'x'.repeat(5000) })
  // Earlier tests have filled the same array, so the line is found by its id.
  const [line = ''] = lines
    .filter(({ category, text }) => category === 'trace' && text.includes('"7"'))
    .map((l) => l.text)
  expect(line).toMatch(/^from ip:.*127\.0\.0\.1,url:\/sync\/pushOneNote,query:{"noteId":"7"},body:.*"readPwd":"\*\*\*"/)
  expect(line.length).toBeLessThan(600)
})

// Code 0 turns into 500. A missing message and an empty one get different texts.
test.each([
  [0, undefined, { code: 500, msg: '服务异常' }],
  [418, '', { code: 418, msg: '连接失败' }],
  [401, '请重新登录', { code: 401, msg: '请重新登录' }],
])('a failure with code %s and message %s', (code, msg, expected) => {
  expect(ResponseUtils.error(code, msg)).toEqual(expected)
})
