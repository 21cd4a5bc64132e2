import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { type AddressInfo, type Socket, createServer } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { isFromOwnUser } from './connection_owner.ts'

const NOBODY = 65_534
const isRoot = process.getuid?.() === 0

/** Connects as a program of its own does, and keeps the connection or hangs up at once. */
const CALL = `
const [uid, port, host, end] = process.argv.slice(1)
process.setuid(Number(uid)) // only now: the other user may not even read this checkout
const socket = require('node:net').connect({ port, host }, () => {
  if (end === 'hang up') socket.end('x', () => process.exit())
  if (end === 'reset') socket.write('x', () => socket.resetAndDestroy())
})`

test.skipIf(process.platform !== 'linux' || !isRoot).for([
  ['the user himself', 0, '127.0.0.1', 'stay', true],
  ['the user himself, by IPv6', 0, '::ffff:127.0.0.1', 'stay', true],
  ['somebody else', NOBODY, '127.0.0.1', 'stay', false],
  ['somebody else, by IPv6', NOBODY, '::ffff:127.0.0.1', 'stay', false],
  ['somebody else who hangs up', NOBODY, '127.0.0.1', 'hang up', false],
  ['somebody else who hangs up by IPv6', NOBODY, '::ffff:127.0.0.1', 'hang up', false],
  ['somebody else who breaks off', NOBODY, '127.0.0.1', 'reset', false],
] as const)('a connection is known by its owner: %s', async ([, uid, host, end, isOwn]) => {
  const server = createServer({ allowHalfOpen: true }).listen(0, '127.0.0.1')
  onTestFinished(() => void server.close())
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const caller = spawn(process.execPath, ['-e', CALL, `${uid}`, `${port}`, host, end], { stdio: 'inherit' })
  onTestFinished(() => void caller.kill())
  const [socket] = (await once(server, 'connection')) as [Socket]
  socket.on('error', () => {})
  onTestFinished(() => void socket.destroy())
  if (end !== 'stay') await once(caller, 'exit')
  expect(await isFromOwnUser(socket)).toBe(isOwn)
})
