import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { TransferServer } from './transfer_server.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

test('a transfer server that does not want to end is ended, and the next start makes a new one', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'transfer-'))
  onTestFinished(() => removeFolder(folder))
  const script = join(folder, 'server.mjs')
  writeFileSync(script, `process.on('SIGTERM', () => {}); process.send('listening'); setInterval(() => {}, 1000)`)
  const server = new TransferServer(script)
  const [{ token }] = await Promise.all([server.startServer(), server.startServer()])
  await server.stopServer()
  writeFileSync(script, `process.send('listening'); setInterval(() => {}, 1000)`)
  expect((await server.startServer()).token).not.toBe(token)
  await server.stopServer()
  await expect(server.ready()).rejects.toThrow('stopped')
  server.allow()
  expect((await server.ready()).endpoint).toBe('listening')
  await server.stopServer()
})
