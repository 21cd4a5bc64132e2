/** The settings window's calls on a real core. Nothing here starts the agent server. */
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { AssistantHome } from '../../../testing/assistant_home.ts'
import { callAssistant } from '../../../testing/chat_client.ts'
import { startCore } from '../../../testing/core_process.ts'

/**
 * The home comes first because the core takes its folder and environment. All tests here share
 * this one core, so a setting changed by one test is still there for the next.
 */
const home = await AssistantHome.create()
const core = await startCore({ appData: home.appData, env: home.env, isOpenModelOn: true })
// The core stops before its folder goes, or it could still write to files that are being removed.
afterAll(async () => {
  await core.stop()
  await home.remove()
})

test('a deleted provider hands the default on; keys reach no log and nobody who cannot sign', async () => {
  const body = { id: '我的', baseURL: 'https://a/v1', apiKey: 'plain-words-as-key', models: { x: {} } }
  await callAssistant(core, 'POST /config/providers', { body })
  await callAssistant(core, 'POST /config/default-model', { body: { model: '我的/x' } })
  expect(await callAssistant(core, 'GET /config')).toMatchObject({ model: '我的/x', small_model: '我的/x' })
  // Whatever this unsigned request is answered, the text must not hold the key.
  expect(await (await core.requestUnsigned('/opencode/config')).text()).not.toContain(body.apiKey)
  // The id is Chinese text, so it is encoded to stand as one path segment.
  const path = `/config/providers/${encodeURIComponent(body.id)}`
  expect(await callAssistant(core, 'DELETE /config/providers/:providerId', { path })).toMatchObject({
    config: { model: 'local/m1' },
  })
  // `allSettled` lets a log that cannot be read count as a rejected entry instead of failing the
  // test.
  const logs = await Promise.allSettled([core.readLog('note'), core.readLog('trace'), core.readLog('network')])
  expect(JSON.stringify(logs) + core.output).not.toContain(body.apiKey)
})

test('memory is switched, listed, deleted and cleared', async () => {
  await home.writeFile(join(home.runtimeRoot, 'memories/MEMORY.md'), '甲\n\n乙\n')
  await callAssistant(core, 'POST /config/memory', { body: { enabled: true } })
  // An entry is addressed by its place and by the SHA-256 of its text. The blank line in the file
  // parts two entries, so 甲 is `general-0` and 乙 follows it.
  const entry = `/opencode/memory/local/entries/general-0?digest=${createHash('sha256').update('甲').digest('hex')}`
  expect((await core.request(entry, { method: 'DELETE' })).status).toBe(200)
  // After the first deletion `general-0` is 乙, whose digest differs. The repeated request must
  // therefore be refused and not take the entry that moved up.
  const again = await core.request(entry, { method: 'DELETE' })
  expect([again.status, await again.json()]).toMatchObject([
    502,
    { msg: '本地记忆条目不存在或已刷新，请重新打开设置页' },
  ])
  const list = () => callAssistant(core, 'GET /config/memory/entries')
  expect(await list()).toMatchObject({
    enabled: true,
    items: [{ id: 'general-0', sourceLabel: '长期记忆', text: '乙' }],
  })
  await callAssistant(core, 'DELETE /memory/local')
  expect((await list()).items).toEqual([])
})

test('a hidden skill is not listed, and a deletion takes its skill from the query before the body', async () => {
  await Promise.all([home.writeSkill('a'), home.writeSkill('b'), home.writeSkill('c', 'hidden: true')])
  const own = async () => (await callAssistant(core, 'GET /skills')).skills.filter(({ builtin }) => !builtin)
  // The first one listed is deleted below and `b` must be what remains, so this relies on `a`
  // being listed before `b`.
  const [a = '', b = ''] = (await own()).map(({ location }) => location)
  // Query and body name different skills. Only `b` is left afterwards, which shows that the query
  // decided.
  const path = `/skills?skillLocation=${encodeURIComponent(a)}`
  expect(await callAssistant(core, 'DELETE /skills', { path, body: { skillLocation: b } })).toEqual({ success: true })
  expect(await own()).toMatchObject([{ name: 'b' }])
})

test('a switch of the API for outside tools counts at once', async () => {
  // The body names `note` alone, and `book` must keep its value.
  await callAssistant(core, 'POST /open-model/config', { body: { note: { enabled: false } } })
  expect(await callAssistant(core, 'GET /open-model/config')).toMatchObject({
    note: { enabled: false },
    book: { enabled: true },
  })
  // Asked right after the save, with no restart of the core in between.
  expect(await (await core.requestUnsigned('/open-model-note/list')).text()).toContain('未启用')
})

test('a card picture stays available without its server, and no other file can be fetched this way', async () => {
  // The limit is 5 × 1024 × 1024 = 5,242,880 bytes: `/a.JPEG` has exactly that many and passes,
  // `/large` has one more and fails. The type comes from the extension for `/a.JPEG`, from the
  // header for `/b`, whatever its case and parameters, and falls back to PNG for `/c`.
  const pictures: Record<string, { type: string; bytes: number }> = {
    '/a.JPEG': { type: 'text/html', bytes: 5_242_880 },
    '/b': { type: 'IMAGE/WEBP; q=0.9', bytes: 3 },
    '/c': { type: 'text/html', bytes: 3 },
    '/large': { type: 'image/png', bytes: 5_242_881 },
    '/empty': { type: 'image/png', bytes: 0 },
  }
  const server = createServer(({ url = '' }, response) => {
    const picture = pictures[url]
    response
      .writeHead(picture ? 200 : 404, { 'Content-Type': picture?.type ?? '' })
      .end(Buffer.alloc(picture?.bytes ?? 0))
  }).listen(0, '127.0.0.1')
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  await once(server, 'listening')
  onTestFinished(() => void server.close())
  const host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const cache = (iconUrl: string) => callAssistant(core, 'POST /home-welcome-icons/cache', { body: { iconUrl } })
  const serve = async (name: string) => {
    const answer = await core.requestUnsigned(`/opencode/home-welcome-icons/${name}`)
    return [answer.status, answer.headers.get('Content-Type'), (await answer.bytes()).length]
  }

  for (const [path, extension, type] of [
    ['/a.JPEG', 'jpeg', 'image/jpeg'],
    ['/b', 'webp', 'image/webp'],
    ['/c', 'png', 'image/png'],
  ] as const) {
    // The file is named after the hash of the whole address, so the same address leads to the same
    // file again.
    const fileName = `${createHash('sha256')
      .update(host + path)
      .digest('hex')}.${extension}`
    const publicPath = `/opencode/home-welcome-icons/${fileName}`
    expect(await cache(host + path)).toEqual({ success: true, fileName, publicPath })
    expect(await serve(fileName)).toEqual([200, type, pictures[path]?.bytes])
    // From here the server answers 404 for this picture, so the second call can succeed only from
    // the stored copy.
    delete pictures[path]
    expect(await cache(host + path)).toEqual({ success: true, fileName, publicPath })
  }
  expect(await cache(`${host}/large`)).toEqual({ success: false, error: 'invalid icon size' })
  expect(await cache(`${host}/empty`)).toEqual({ success: false, error: 'invalid icon size' })
  expect(await cache(`${host}/gone`)).toEqual({ success: false, error: 'download failed 404' })
  expect(await cache('file:///etc/passwd')).toEqual({ success: false, error: 'invalid icon url' })
  // The encoded slash keeps `..` and the file name in one path segment, so the URL is not
  // shortened before it reaches the route.
  expect((await serve('..%2Fsettings.json'))[0]).toBe(404)
})
