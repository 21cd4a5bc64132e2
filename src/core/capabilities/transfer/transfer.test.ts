import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { type AddressInfo, connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { WAIT_MS } from '../../../../dev/time_limits.ts'
import { writeProxyFile } from '../../../base/node/proxy_store.ts'
import { TransferClient } from '../../../base/node/transfer_client.ts'
import type { DownloadNotice, TransferReply, UploadNotice } from '../../../base/transfer.ts'
import { serveOnLoopback } from '../../testing/loopback_server.ts'
import { startHttpProxy, startSocksProxy } from '../../testing/test_proxies.ts'
import { FileDownloadManager, FileUploadManager } from './ipc_adapter/transfer_managers.ts'
import { CommandReader } from './pipe_adapter/command_reader.ts'
import { startPipeServer } from './pipe_adapter/pipe_server.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

const CONTENT = Buffer.alloc(8_000_000, '廊桥 ')
const FINAL = ['success', 'cancel', 'error']
let folder: string
let file: string
let store: string
let stored: Buffer | undefined

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'transfer-'))
  vi.stubEnv('APPDATA', folder)
  file = join(folder, '桥.pdf')
  stored = undefined
  store = await serveOnLoopback((request, response) => {
    if (request.url === '/silent') request.resume()
    else if (request.url === '/refuses') request.resume().on('end', () => response.writeHead(403).end('no'))
    else if (request.url === '/short')
      response.writeHead(200, { 'content-length': 100 }).write('half', () => request.socket.destroy())
    else if (request.method === 'GET') response.end(CONTENT)
    else void buffer(request).then((bytes) => ((stored = bytes), response.end()))
  })
})
afterEach(async () => {
  vi.unstubAllEnvs()
  await removeFolder(folder)
})

async function openServer(idleTimeoutMs = WAIT_MS) {
  // Another user's program has the usual port.
  const taken = Number(new URL(store).port)
  const { server, endpoint } = await startPipeServer({ host: '127.0.0.1', port: taken }, 'secret', {
    idleTimeoutMs,
    progressIntervalMs: 0,
  })
  const { port } = server.address() as AddressInfo
  const client = new TransferClient()
  onTestFinished(() => (client.close(), void server.close()))
  const replies: TransferReply[] = []
  const hear = (text: string) => replies.push(JSON.parse(text) as TransferReply)
  const send = (command: { id: number; [field: string]: unknown }) =>
    client.start(
      { statProgress: true, filepath: file, ...command },
      { endpoint, token: 'secret' },
      hear,
      () => undefined,
    )
  const end = (id: number) =>
    vi.waitUntil(() => replies.find(({ what, task }) => task.id === id && FINAL.includes(what)))
  return { port, replies, send, end }
}

test('commands are read wherever the chunks end', () => {
  const commands = [{ name: '桥 "}{" \\', more: { a: [1] } }, { id: 2 }]
  const bytes = Buffer.from(commands.map((one) => JSON.stringify(one)).join(''))
  for (let cut = 0; cut <= bytes.length; cut++) {
    const reader = new CommandReader()
    expect([...reader.read(bytes.subarray(0, cut)), ...reader.read(bytes.subarray(cut))]).toEqual(commands)
  }
})

test.each([
  ['no token', '', {}],
  ['a wrong token', '', { token: 'secreT' }],
  ['a web page', 'POST / HTTP/1.1\r\n\r\n', { token: 'secret' }],
])('the server closes the connection of %s', async (_case, before, fields) => {
  const socket = connect((await openServer()).port, '127.0.0.1')
  socket.write(before + JSON.stringify({ id: 1, type: 0, url: store, filepath: file, ...fields }))
  await once(socket.resume(), 'close')
  expect(socket.bytesRead).toBe(0)
})

test.each([
  ['none', undefined],
  ['HTTP', () => startHttpProxy('me:word')],
  ['socks', startSocksProxy],
])('a file comes and goes whole, with the proxy %s', async (type, startProxy) => {
  const proxy = await startProxy?.()
  onTestFinished(() => proxy?.close())
  await writeProxyFile({ type, host: '127.0.0.1', port: proxy?.port ?? '', username: 'me', password: 'word' })
  const { send, end, replies } = await openServer()
  send({ id: 1, type: 0, url: store, name: '桥' })
  const downloaded = await end(1)
  expect(downloaded).toMatchObject({ what: 'success', task: { size: CONTENT.length, name: '桥' } })
  expect(downloaded.task).not.toHaveProperty('token')
  send({ id: 2, type: 1, url: store, size: CONTENT.length })
  expect((await end(2)).what).toBe('success')
  expect(stored?.equals(CONTENT)).toBe(true)
  expect(proxy?.passed).not.toEqual([])
  for (const id of [1, 2]) {
    const percents = replies.flatMap(({ task, progress }) => (task.id === id && progress) || [])
    expect(percents).toEqual([...new Set(percents)].toSorted((a, b) => a - b))
    expect(percents.at(-1)).toBe(100)
  }
})

test.each([
  [0, '/refuses', null, null],
  [0, '/short', '文件下载失败，文件流未下载完整', '关闭下载流时检查到下载错误'],
  [0, '/silent', '下载超时', '下载卡住了'],
  [1, '/refuses', '上传出错', { code: '', message: '上传失败，状态码：403' }],
  [1, '/silent', '上传超时', '上传卡住了'],
])('type %i against %s fails in both engines, and the old file stays', async (type, path, serverText, coreText) => {
  writeFileSync(file, 'old')
  const limitMs = path === '/silent' ? 300 : WAIT_MS
  const url = store + path
  const { send, end } = await openServer(limitMs)
  send({ id: 1, type, url })
  expect(await end(1)).toMatchObject({ what: 'error', msg: serverText })

  const notices: (UploadNotice | DownloadNotice)[] = []
  const limits = { idleTimeoutMs: type ? WAIT_MS : limitMs, answerTimeoutMs: limitMs, progressIntervalMs: 0 }
  const Manager = type ? FileUploadManager : FileDownloadManager
  const request = { filepath: file, size: 3, dbid: 'a', objectName: 'A.pdf', uploadUrl: url, downloadUrl: url }
  new Manager((notice: (typeof notices)[number]) => notices.push(notice), limits).addTask(request)
  await expect.poll(() => notices.at(-1)).toMatchObject({ what: 'error', data: { dbid: 'a', msg: coreText } })
  expect([readdirSync(folder), readFileSync(file, 'utf8')]).toEqual([['桥.pdf'], 'old'])
})

test('a cancel starts the newest queued task; queued ones go, and repeat, without a reply', async () => {
  const { send, end, replies } = await openServer()
  const task = (id: number, name: string) => ({ id, type: 0, url: store, filepath: file + name, statProgress: false })
  send({ id: 1, type: 0, url: `${store}/silent` })
  for (const one of [task(2, 'a'), task(3, 'b'), task(4, 'b'), task(5, 'c')]) send(one)
  for (const id of [5, 1]) send({ id, removeTask: 1 })
  await end(2)
  expect(replies.map(({ what, task: { id } }) => what + id).join()).toBe(
    'start1,cancel1,start3,success3,start2,success2',
  )
})

test("the core's upload is cancelled by the id of its start notice, once", async () => {
  writeFileSync(file, CONTENT)
  const notices: UploadNotice[] = []
  const uploads = new FileUploadManager((notice) => notices.push(notice))
  uploads.addTask({
    filepath: file,
    uploadUrl: `${store}/silent`,
    size: CONTENT.length * 2,
    objectName: 'A',
    dbid: 'a',
  })
  await expect.poll(() => notices.at(-1)).toMatchObject({ what: 'progress', data: { id: 'a', progress: 50 } })
  for (const { data } of notices.slice(0, 2)) uploads.cancel(data.id)
  await expect.poll(() => notices.map(({ what }) => what).filter((what) => FINAL.includes(what))).toEqual(['cancel'])
})
