import { mkdir, readFile, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { startTestCloud } from '../../../../testing/test_cloud.ts'
import { startHttpProxy, startSocksProxy } from '../../../../testing/test_proxies.ts'

const cloud = await startTestCloud()
const { UserContext } = await import('../../../../platform/runtime/user_context.ts')
const { initProxyInfo } = await import('../../../../platform/runtime/proxy_context.ts')
const { webApi } = await import('../../../../platform/http/webapi.ts')
const { DownloadManager } = await import('./download_manager.ts')
const { NoteDownloadHelper } = await import('./note_download_helper.ts')
const { NoteUploadHelper } = await import('./note_upload_helper.ts')

const data = join(cloud.folder, 'data')
const res = join(data, 'n1', 'res')
const { userId } = cloud.session
const object = { userId, dir: 'image', objectName: 'a.png' }
const address = async () => (await webApi.getDowloadUrl(object)).data.data?.url?.[0] ?? ''

beforeAll(async () => {
  Object.assign(UserContext.getInstance(), cloud.session, { cachePath: data })
  await mkdir(res, { recursive: true })
  await writeFile(join(res, 'a.png'), 'picture')
  await new NoteUploadHelper().uploadAttach('n1', 'image', 'a.png')
})
afterEach(() => initProxyInfo())
afterAll(() => cloud.close())

test('three downloads run at a time, then the one that waits, then the newest; each tells its end', async () => {
  const manager = new DownloadManager()
  manager.init()
  const url = await address()
  const ended: string[] = []
  const started = vi.spyOn(manager, 'downloadFile')
  const held = Promise.withResolvers<void>()
  cloud.control.clearRequests()
  cloud.control.fault({ path: new URL(url).pathname, count: 3, until: held.promise })
  const ends = ['a', 'b', 'c', 'd', 'e', 'f'].map(async (id) => {
    const end = new Promise<void>((resolve) =>
      manager.once(id, ({ event }) => {
        ended.push(`${id} ${event}`)
        resolve()
      }),
    )
    manager.addTask(id === 'f' ? `${url}x` : url, join(data, id), id)
    manager.addTask(url, join(data, id), id)
    await Promise.resolve()
    return end
  })
  await expect.poll(() => cloud.control.requests()).toHaveLength(3)
  expect(started).toHaveBeenCalledTimes(3)
  held.resolve()
  await Promise.all(ends)
  expect(started.mock.calls.slice(0, 6).map(([{ id }]) => id)).toEqual(['a', 'b', 'c', 'd', 'f', 'e'])
  expect(ended.toSorted()).toEqual(['a success', 'b success', 'c success', 'd success', 'e success', 'f error'])
  expect((await readdir(data)).toSorted()).toEqual(['a', 'b', 'c', 'd', 'e', 'n1'])
})

test("files take the user's proxy both ways, also in a process of their own", async () => {
  const [http, socks] = await Promise.all([startHttpProxy('me:pass wörd'), startSocksProxy()])
  const task = { downloadUrl: '', filepath: '', id: '' }
  for (const [proxy, settings] of [
    [http, { type: 'http', username: 'me', password: 'pass wörd' }],
    [socks, { type: 'socks' }],
  ] as const) {
    initProxyInfo({ ...settings, host: '127.0.0.1', port: proxy.port })
    const [fetched, apart] = [join(data, `${settings.type}.png`), join(data, `${settings.type}2.png`)]
    expect(await new NoteDownloadHelper('n1').downloadAttach('image', 'a.png', fetched)).toBe(true)
    expect((await new NoteUploadHelper().uploadAttach('n1', 'image', 'a.png')).code).toBe(0)
    const [url, passed] = [await address(), proxy.passed.length]
    expect(passed).toBeGreaterThan(0)
    const manager = new DownloadManager()
    expect(await manager.downloadFile2(task, url, apart)).toEqual({ task, code: 0 })
    expect([await readFile(apart, 'utf8'), proxy.passed.length]).toEqual(['picture', passed + 1])
    expect((await manager.downloadFile2(task, `${url}x`, `${apart}x`)).code).not.toBe(0)
    proxy.close()
  }
})
