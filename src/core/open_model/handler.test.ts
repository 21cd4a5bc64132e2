import express from 'express'
import { expect, test } from 'vitest'
import { serveOnLoopback } from '../testing/loopback_server.ts'
import { serve } from './handler.ts'

test('a list that is sent in steps arrives whole', async () => {
  const answer = { code: 200, msg: '成功', data: Array.from({ length: 2001 }, (_, id) => ({ id, name: '廊桥' })) }
  const address = await serveOnLoopback(express().use(serve(() => answer)))
  expect(await (await fetch(address)).json()).toEqual(answer)
})

test.each([
  [{ name: { a: 1 } }, '参数name无效'],
  [{ name: null }, '参数name无效'],
  [{ name: '周末', markdown: { a: 1 } }, '参数markdown无效'],
  [{ name: 7, markdown: null }, '成功'],
])('what has no text is not stored as an empty one: %j', async (body, msg) => {
  const handler = serve(() => ({ code: 200, msg: '成功' }), ['name', { key: 'markdown', default: '' }])
  const address = await serveOnLoopback(express().use(express.json(), handler))
  const headers = { 'content-type': 'application/json' }
  const answer = await fetch(address, { method: 'POST', headers, body: JSON.stringify(body) })
  expect(await answer.json()).toMatchObject({ msg })
})
