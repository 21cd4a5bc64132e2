import express from 'express'
import { expect, test } from 'vitest'
import { serveOnLoopback } from '../testing/loopback_server.ts'
import { serve } from './handler.ts'

test('a list that is sent in steps arrives whole', async () => {
  const answer = { code: 200, msg: '成功', data: Array.from({ length: 2001 }, (_, id) => ({ id, name: '廊桥' })) }
  const address = await serveOnLoopback(express().use(serve(() => answer)))
  expect(await (await fetch(address)).json()).toEqual(answer)
})
