import { readFile, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Agent } from 'undici'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { WAIT_MS } from '../../../../dev/time_limits.ts'
import { serveOnLoopback } from '../../testing/loopback_server.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
afterAll(() => cloud.close())
afterEach(() => cloud.control.clearFaults())
const { downloadFile, replaceFile } = await import('./file_transfer.ts')
const { webApi } = await import('./webapi.ts')
const { UserContext } = await import('../runtime/user_context.ts')

const { userId } = cloud.session
const object = { userId, dir: 'attachment', objectName: 'mind map.json' }
const stored = { ...object, objectName: 'stored.json' }
const file = join(cloud.folder, 'source')
const target = join(cloud.folder, 'target')
const content = Buffer.alloc(3_000_000, 'content ')
beforeAll(async () => {
  Object.assign(UserContext.getInstance(), cloud.session)
  await writeFile(file, content)
  await webApi.uploadFile({ file, url: await uploadAddress(stored) })
})
const uploadAddress = async (of = object) =>
  (await webApi.getUploadUrl({ ...of, size: content.length })).data.data?.url ?? ''

test('what was uploaded comes back whole, and two downloads of one target share one transfer', async () => {
  expect((await webApi.getDowloadUrl(object)).data.data).toEqual({ code: false })
  expect(await webApi.uploadFile({ file, url: await uploadAddress() })).toMatchObject({ code: 0, params: { file } })
  const { data } = (await webApi.getDowloadUrl(object)).data
  expect(data?.code).toBe(true)
  const url = data?.url?.[0] ?? ''
  cloud.control.clearRequests()
  await Promise.all([downloadFile(url, target), downloadFile(url, target)])
  expect(content.equals(await readFile(target))).toBe(true)
  const fetched = cloud.control.requests().filter(({ method }) => method === 'GET')
  expect(fetched).toHaveLength(1)
  await downloadFile('http://127.0.0.1:9/', target) // complete already: nothing is asked for
})

test.each([
  ['an error page', { status: 404 }, '下载失败，状态码：404'],
  ['a connection cut on the way', { cut: 'middle' }, ''],
  ['silence', { silent: true }, 'no answer for 300 ms'],
] as const)('a download that ends in %s leaves nothing behind', async (_case, fault, message) => {
  const before = await readdir(cloud.folder)
  const url = (await webApi.getDowloadUrl(stored)).data.data?.url?.[0] ?? ''
  cloud.control.fault({ path: new URL(url).pathname, ...fault })
  const idleTimeoutMs = 'silent' in fault ? 300 : WAIT_MS
  await expect(downloadFile(url, join(cloud.folder, 'broken'), idleTimeoutMs)).rejects.toThrow(message)
  expect(await readdir(cloud.folder)).toEqual(before)
})

test.each([
  ['no server leads a download to the API of this computer, which obeys a mere GET', '127.0.0.1', '/open-model-note'],
  ['no server on the web leads one to any server of this computer', 'books.example', '//localhost/router'],
])('%s', async (_case, host, location) => {
  const asked: unknown[] = []
  const address = await serveOnLoopback(({ url }, response) => {
    asked.push(url)
    response.writeHead(302, { location }).end()
  })
  const { port } = new URL(address)
  const dispatcher = new Agent({
    connect: { lookup: (_name, _options, found) => found(null, [{ address: '127.0.0.1', family: 4 }]) },
  })
  const download = replaceFile(`http://${host}:${port}/book.pdf`, join(cloud.folder, 'book'), '.down', { dispatcher })
  await expect(download).rejects.toThrow('地址不是文件')
  expect(asked).toEqual(['/book.pdf'])
})

test.each([
  ['a missing file', async () => ({ file: `${file}.gone`, url: await uploadAddress() })],
  ['an address that is refused', async () => ({ file, url: `${(await uploadAddress()).slice(0, -1)}!` })],
  ['nobody there', async () => ({ file, url: 'http://127.0.0.1:9/' })],
])('an upload counts only once the store has it: %s', async (_case, params) => {
  expect(await webApi.uploadFile(await params())).toEqual({ code: -1 })
})
