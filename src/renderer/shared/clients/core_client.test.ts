import { beforeEach, expect, test, vi } from 'vitest'
import { DoneMessage } from '../reset_message.ts'
import { fakeBridge } from '../testing/fake_bridge.ts'
import { coreApi } from './core_api.ts'
import { runningChanges } from './core_client.ts'

beforeEach(() => {
  fakeBridge.reset()
  for (const message of document.querySelectorAll('.el-message')) message.remove()
})

test('a call reaches the core with its signature, and answers with the envelope', async () => {
  const signed: unknown[] = []
  fakeBridge.answer('core-auth-sign-request', (input) => {
    signed.push(input)
    return { Authorization: 'Bearer token' } as never
  })
  fakeBridge.onCore('/note/getDetail', ({ noteId }) => ({ prop: { noteId }, note: null, mindPos: [] }))
  const answer = await coreApi.getNoteDetail('a b')
  expect(answer).toEqual({ code: 200, msg: '成功', data: { prop: { noteId: 'a b' }, note: null, mindPos: [] } })
  await coreApi.isNoteHasKeyword('100% 墨', 'n1').catch(() => {})
  expect(signed).toEqual([
    { method: 'GET', path: '/note/getDetail?noteId=a%20b', body: '' },
    { method: 'POST', path: '/list/isNoteHasKeyword', body: 'keyword=100%25%20%E5%A2%A8&noteId=n1' },
  ])
})

test('a long note arrives with the same fields as a short one, and only its hash is signed', async () => {
  const signed: object[] = []
  fakeBridge.answer('core-auth-sign-request', (input) => {
    signed.push(input)
    return { Authorization: 'Bearer token' } as never
  })
  fakeBridge.onCore('/note/saveRichNote', () => 1)
  const received: unknown[] = []
  for (const text of ['桥 & "墨"', '桥 & "墨"\n'.repeat(1000)]) {
    await coreApi.saveRichNote('n1', text, `<p>${text}\uD83D</p>`, undefined, '7')
    const { contentText, html, ...others } = fakeBridge.coreCalls.at(-1)?.params ?? {}
    expect([contentText, html]).toEqual([text, `<p>${text}\uFFFD</p>`])
    received.push(others)
  }
  expect(received[1]).toEqual(received[0])
  expect(signed[1]).toEqual({
    method: 'POST',
    path: '/note/saveRichNote',
    bodySha256: expect.stringMatching(/^\w{64}$/),
  })
})

test.each([
  ['the core is down', () => (fakeBridge.isCoreDown = true)],
  [
    'there is no core session',
    () => fakeBridge.answer('core-auth-sign-request', () => Promise.reject(new Error('no'))),
  ],
])('when %s, every call says so and none hangs', async (_case, arrange) => {
  arrange()
  const answers = await Promise.all(Array.from({ length: 8 }, () => coreApi.getListTop()))
  expect(answers).toEqual(Array(8).fill({ code: 500, msg: '网络连接超时，请稍后重试' }))
  expect(document.querySelector('.el-message')).toBeNull()
})

test('an unknown route is a failure', async () => {
  await expect(coreApi.getDirList()).rejects.toThrow('连接错误404')
})

const shownNotice = () => [...document.querySelectorAll('.el-message')].at(-1)?.textContent

test.each([
  ['a full disk', 'ENOSPC: no space', '磁盘空间不足'],
  ['a locked file', 'EBUSY: resource busy or locked, rename', '正被其他程序使用'],
  ['a drive that is away', '数据文件夹暂时无法访问', '数据文件夹暂时无法访问'],
  ['anything else', '笔记内容不存在 n1', '网络连接失败，请稍后重试'],
])('%s is called so, also by a caller with a text of its own', async (_case, cause, notice) => {
  fakeBridge.onCore('/tag/list', () => new Response(`{"code":500,"msg":"服务异常${cause}"}`, { status: 502 }))
  const { code, msg } = await coreApi.getTagList()
  expect(code).toBe(502)
  DoneMessage.error(msg || '保存失败')
  expect(shownNotice()).toContain(notice)
})

test('a caller who says that it has failed also gives the reason, and no later notice does', async () => {
  const full = new Response('{"code":500,"msg":"服务异常ENOSPC: no space"}', { status: 502 })
  fakeBridge.onCore('/tag/list', () => full)
  await coreApi.getTagList()
  DoneMessage.error('新建失败，请重试')
  expect(shownNotice()).toBe('新建失败：磁盘空间不足')
  await new Promise((resolve) => setTimeout(resolve))
  DoneMessage.error('名字不能为空')
  expect(shownNotice()).toBe('名字不能为空')
})

test.each([
  ["保存失败：ENOENT: no such file or directory, open '/home/我/笔记.json'", '保存失败：文件或文件夹不存在'],
  ['保存失败：EACCES: permission denied, mkdir', '保存失败：没有权限，或文件正被其他程序使用'],
  ['EIO: i/o error, write', 'EIO: i/o error, write'],
  ['Folder name is taken', 'Folder name is taken'],
  ['切换失败 ERROR: 余额不足', '切换失败 ERROR: 余额不足'],
])('a notice puts into words what the system says of a file, and nothing else: %s', (cause, notice) => {
  DoneMessage.error(cause)
  expect(shownNotice()).toBe(notice)
})

test('notes on their way to the cloud keep no connection from the others', async () => {
  const pushed = Promise.withResolvers<undefined>()
  fakeBridge.onCore('/sync/pushOneNote', () => pushed.promise)
  fakeBridge.onCore('/dir/list', () => [])
  const relayed = vi.spyOn(fakeBridge, 'invoke')
  const pushes = Array.from({ length: 8 }, (_none, at) => coreApi.pushOneNote(`n${at}`, true))
  relayed.mockClear()
  await coreApi.getDirList()
  expect(relayed.mock.calls.map(([channel]) => channel)).not.toContain('core-call')
  pushed.resolve(undefined)
  await Promise.all(pushes)
  relayed.mockRestore()
})

test('a core that moved to another port is found at the next call', async () => {
  const ports: string[] = []
  fakeBridge.onCore('/dir/list', () => [])
  const fetched = fakeBridge.fetch.bind(fakeBridge)
  fakeBridge.fetch = (request) => {
    ports.push(new URL(request.url).port)
    return fetched(request)
  }
  await coreApi.getDirList()
  for (const port of [46601, 80, undefined]) {
    fakeBridge.raise('bridge:changed', { port })
    await coreApi.getDirList()
  }
  expect(ports).toEqual(['46588', '46601', '46588', '46588'])
})

test.each([
  [() => coreApi.getList(), '/list/list', { dirName: '', tagIds: '', orderType: '1', ascType: '1' }],
  [() => coreApi.pushOneNote('n', true), '/sync/pushOneNote', { noteId: 'n', silent: '1' }],
  [() => coreApi.shareNote('n', { noteId: 'm', days: 3 }), '/sync/shareNote', { noteId: 'm', days: '3' }],
  [
    () => coreApi.moveMixtureNote('n', [2, 0, 1], undefined),
    '/note/moveMixtureNote',
    { noteId: 'n', pageIds: '2,0,1' },
  ],
  [
    () => coreApi.batchUpdateThings([{ id: '1' }, { id: '2' }]),
    '/things/batchUpdateThings',
    { json: '[{"id":"1"},{"id":"2"}]' },
  ],
  [() => coreApi.updateBook('a1', { localId: 'b2', name: 'x' }), '/book/update', { localId: 'a1', name: 'x' }],
  [
    () => coreApi.getBooks({ orderBy: 'desc', order: 'lastModified', localDirId: 'd' }),
    '/book/listV2',
    { localDirId: 'd', orderBy: 'lastModified', order: 'desc' },
  ],
  [
    () =>
      coreApi.restoreNoteHistory({
        noteId: 'n',
        noteType: '10',
        versionId: 'v',
        sessionId: 's',
        sessionEpoch: 1,
        currentPayload: { a: 1 },
        revision: '',
      }),
    '/note-history/restore',
    {
      noteId: 'n',
      noteType: '10',
      versionId: 'v',
      sessionId: 's',
      sessionEpoch: '1',
      currentPayloadJson: '{"a":1}',
      revision: '',
    },
  ],
  [
    () => coreApi.saveRichMixtureNote('n', 0, { pageId: 7, content: 'text', hwCount: 2, summary: undefined }, 'r1'),
    '/note/saveRichMixtureNote',
    { noteId: 'n', index: '0', pageId: '7', content: 'text', hwCount: '2', revision: 'r1' },
  ],
])('%s sends what the core reads', async (call, route, params) => {
  await call().catch(() => {})
  expect(fakeBridge.coreCalls).toMatchObject([{ route, params }])
  expect(Object.keys(fakeBridge.coreCalls[0]?.params ?? {}).toSorted()).toEqual(Object.keys(params).toSorted())
})

test('whether a change is stored shows with its answer; nobody waits for a read', async () => {
  const coreEnds = Promise.withResolvers<void>()
  const answer = async (): Promise<never> => {
    await coreEnds.promise
    throw new TypeError('Failed to fetch')
  }
  fakeBridge.onCore('/dir/list', answer)
  fakeBridge.onCore('/dir/create', answer)
  const read = coreApi.getDirList()
  expect(await runningChanges.areStored()).toBe(true)
  const change = coreApi.createDir('桥', '0')
  const areStored = runningChanges.areStored()
  coreEnds.resolve()
  expect(await areStored).toBe(false)
  await Promise.all([read, change])
})
