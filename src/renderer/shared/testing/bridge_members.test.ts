import { beforeEach, expect, test, vi } from 'vitest'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { analyticsMembers } from '../../../page_bridge/analytics.ts'
import { startBridge } from '../../../page_bridge/index.ts'
import { MainProcess } from '../../../page_bridge/main_process.ts'
import { fakeBridge } from './fake_bridge.ts'

beforeEach(() => fakeBridge.reset())

test.each([
  [
    'messages of the main process',
    (hear: () => void) => shell.on('notify_main', hear),
    () => fakeBridge.raise('notify_main', { event: 'theme' }),
  ],
  [
    'events of the core',
    (hear: () => void) => ipcClient.listen('sync_done', hear),
    () => fakeBridge.raiseCore('sync_done', { msg: '' }),
  ],
  ['events of the page', (hear: () => void) => main.onEvent('REFRESH_BAR', hear), () => main.emitEvent('REFRESH_BAR')],
])('a component that leaves stops hearing %s, the others go on', (_case, listen, raise) => {
  const heard: string[] = []
  // made by the same code, as in a component that is mounted twice
  const [first, second] = ['first', 'second'].map((name) => listen(() => heard.push(name)))
  raise()
  first?.()
  first?.()
  raise()
  second?.()
  raise()
  expect(heard).toEqual(['first', 'second', 'second'])
})

test('a listener that registered twice is removed once at a time, and all go together', () => {
  let heard = 0
  const listener = () => heard++
  shell.on('get_data', listener)
  shell.on('get_data', listener)
  shell.removeIPCListener('get_data', listener)
  fakeBridge.raise('get_data', 1)
  expect(heard).toBe(1)
  shell.removeAllIPCListeners('get_data')
  fakeBridge.raise('get_data', 1)
  expect(heard).toBe(1)
})

test('a bridge opens page storage only after the first answer; until then the browser may show it empty', () => {
  pageStorage.setJson('userInfo', { detail: { userId: '42', userToken: 'token', refreshToken: 'refresh' } })
  const constants = fakeBridge.sendSync<object>('bridge:start')
  const storage = vi.spyOn(window, 'localStorage', 'get')
  let openings = -1
  fakeBridge.answer('bridge:start', () => {
    openings = storage.mock.calls.length
    return constants as never
  })
  startBridge(fakeBridge, 'export_api')
  storage.mockRestore()
  expect(openings).toBe(0)
  expect(storag.getUserInfo()?.detail).toMatchObject({ userId: '42', userToken: 'token', refreshToken: 'refresh' })
})

test('after a restart of the core the page asks for its events again', () => {
  const stop = ipcClient.listen('sync_done', () => {})
  fakeBridge.reset()
  ipcClient.renew()
  stop()
  expect(fakeBridge.sentOn('CENTRE_MSG_SUBSCRIBE_R')).toEqual([
    { event: 'sync_done', on: true },
    { event: 'sync_done', on: false },
  ])
})

test('usage events carry the common properties as text; without settings there is no collector', () => {
  shell.idataInit()
  expect(globalThis.VexoCollector).toBeUndefined()
  const start = fakeBridge.sendSync<object>('bridge:start')
  fakeBridge.answer(
    'bridge:start',
    () => ({ ...start, analytics: { host: 'x.invalid', integrity: '', appId: 'a' } }) as never,
  )
  const members = analyticsMembers(new MainProcess(fakeBridge), shell)
  members.idataInit()
  const collector = globalThis.VexoCollector as unknown as {
    _e: [string, unknown[]][]
    onEvent: typeof Function.prototype
  }
  members.setVexoCollector(globalThis.VexoCollector)
  members.setVexoCollector(globalThis.VexoCollector)
  collector.onEvent('opened', { is_pro: 1, user_id: 'x', flag: true, odd: {} }, 'module')
  collector.onEvent('listed', ['as it is'])
  expect(collector._e.map(([method]) => method)).toEqual([
    'init',
    'setDuid',
    'bindUser',
    'setAppVersion',
    'onEvent',
    'onEvent',
  ])
  const common = { user_id: 'x', is_login: '0', client: 'PC_app', os: 'windows', app_version: '3.0.0.8' }
  expect(collector._e.slice(-2)).toEqual([
    ['onEvent', ['opened', { ...common, flag: '1', odd: '' }, 'module']],
    ['onEvent', ['listed', ['as it is']]],
  ])
  globalThis.VexoCollector = undefined
})

test("an export into a folder takes no other export's place", () => {
  fakeBridge.files.set('/out/周报.pdf', 'earlier')
  window.export.export('pdf', 'n1', '周报', false, '', false, '/out')
  expect(fakeBridge.sentOn('CENTRE_MSG_REQUEST_CLIENT')).toMatchObject([
    { event: 'export_pdf', data: { noteId: 'n1', filepath: '/out/周报(1).pdf' } },
  ])
  expect(window.export.export('pdf', 'n1', '周报')).toBe(-1)
})
