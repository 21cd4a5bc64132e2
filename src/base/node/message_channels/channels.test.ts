import { mkdtempSync, rmSync } from 'node:fs'
import { createConnection } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appFolders } from '../app_folders.ts'
import { NamedPipeClientChannel, TCPClientChannel } from './client_channel.ts'
import { NamedPipeServerChannel, TCPServerChannel } from './server_channel.ts'

let folder = ''
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'pipe-'))))
afterEach(() => rmSync(folder, { recursive: true }))

test('large texts travel both ways; a client that lost its peer connects again after stop and start', async () => {
  const path = appFolders({ APPDATA: folder, STRIVO_TEMP: folder }).socketPath('a')
  const server = new NamedPipeServerChannel(path)
  server.on('data', (id, text) => server.send(id, text))
  server.start()
  await vi.waitFor(() => expect(server.server?.listening).toBe(true))
  const client = new NamedPipeClientChannel(path)
  const events: string[] = []
  client.on('connect', () => events.push('connect'))
  client.on('data', (text) => events.push(text))
  client.on('end', () => events.push('end'))
  client.start()
  const large = '墨'.repeat(1_750_000)
  client.send(large)
  client.send('')
  client.send('b')
  await vi.waitFor(() => expect(events).toHaveLength(3))
  expect(events.splice(0).map((text) => text === large || text)).toEqual(['connect', true, 'b'])

  for (const socket of server.sockets.values()) socket.end()
  await vi.waitFor(() => expect(events).toEqual(['end']))
  client.start()
  client.stop()
  client.send('to nobody')
  client.start()
  await vi.waitFor(() => expect(events).toEqual(['end', 'connect']))
  client.stop()
  await vi.waitFor(() => expect(server.sockets.size).toBe(0))
  server.stop()
})

/** Below the range that servers are given, so no other test's server ever answers there. */
const NOBODYS_PORT = 1

test('a broken connection costs the server that connection only, and a missing server is told to the client', async () => {
  const server = new TCPServerChannel(0)
  const ended: string[] = []
  server.on('end', (id) => ended.push(id))
  server.start()
  await vi.waitFor(() => expect(server.server?.listening).toBe(true))
  const address = server.server?.address()
  const port = typeof address === 'object' && address ? address.port : 0
  const peer = createConnection(port, '127.0.0.1', () => peer.write('x', () => peer.resetAndDestroy()))
  await vi.waitFor(() => expect(ended).toEqual([expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-1/)]))
  server.stop()

  const client = new TCPClientChannel(NOBODYS_PORT)
  const errors: Error[] = []
  client.on('error', (error) => errors.push(error))
  await vi.waitFor(() => {
    client.stop()
    client.start()
    expect(errors[0]?.message).toContain('ECONNREFUSED')
  })
})
