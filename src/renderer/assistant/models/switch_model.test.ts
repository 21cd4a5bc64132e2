import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import config from '../../../base/config.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { coreAddress } from '../../shared/clients/core_address.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { createConversation } from '../conversation/conversation.ts'
import { resolveReadyModel } from '../conversation/model_selection.ts'
import { handleSend } from '../conversation/send_flow.ts'
import { getCurrentMentraModelCode, setCurrentMentraModel } from './current_model.ts'
import { watchModelConfigUpdated } from './model_config_notice.ts'
import { loadModelSwitchOptions, switchChatModel, syncRemoteSelectedModel } from './switch_model.ts'

const { URL_MENTRA_CHAT: urls } = config
const success = (data?: unknown) => ({ code: 200, data })

/** What core and cloud hold. */
let held: { core: string; cloud: string; providers: string[]; wechat?: object }
let rows: unknown

beforeEach(() => {
  held = { core: 'glint-x2', cloud: 'glint-x2', providers: [] }
  rows = [
    { code: 'glint-x2', name: 'Glint X2', isSystem: '1' },
    { code: 'deepseek-v4-flash', isSystem: '1' },
    { code: 'editor-32b', supplierId: 'press' },
    { code: 'no-key', supplierId: 'empty' },
  ]
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  const core = (path: string, handle: (fields: Record<string, string>) => unknown) =>
    fakeBridge.onCloud(`${coreAddress()}/opencode/${path}`, (fields) => success(handle(fields)))
  core('config', () => ({ model: held.core, small_model: held.core, provider: {} }))
  core('config/default-model', ({ model = '' }) => {
    held.core = model
    return { success: true }
  })
  core('config/providers', ({ id = '' }) => {
    held.providers.push(id)
    return { success: true }
  })
  core('remote/wechat/config', ({ model, smallModel }) => {
    held.wechat = { model, smallModel }
    return { success: true }
  })
  core('runtime/warmup', () => ({ success: true }))
  fakeBridge.onCloud(urls.getUserModelList, () => success(rows))
  fakeBridge.onCloud(urls.getUserModelKeyList, () =>
    success([{ id: 1, supplierId: 'press', baseUrl: 'https://press/v1', apiKey: 'sk' }]),
  )
  fakeBridge.onCloud(urls.getUserVidiSidebar, () => success({ tavikUserModelSelected: { code: held.cloud } }))
  fakeBridge.onCloud(urls.saveUserModelSelected, ({ code = '' }) => {
    held.cloud = code
    return success()
  })
})
afterEach(() => fakeBridge.reset())

test('a switch holds in page, core, cloud and WeChat, and brings the provider into the core first', async () => {
  const code = 'press/editor-32b'
  await switchChatModel(code)
  expect(held).toEqual({ core: code, cloud: code, providers: ['press'], wechat: { model: code, smallModel: code } })
  expect(getCurrentMentraModelCode()).toBe('press/editor-32b')
  // an older choice of the account does not take its place at the next start
  held.cloud = 'glint-x2'
  expect(await syncRemoteSelectedModel()).toEqual({ success: true, skipped: true, model: 'press/editor-32b' })
  expect(held.core).toBe('press/editor-32b')
})

test.each([
  [
    'the core',
    () =>
      fakeBridge.onCloud(`${coreAddress()}/opencode/config/default-model`, () =>
        success({ success: false, error: '不行' }),
      ),
  ],
  ['the cloud', () => fakeBridge.onCloud(urls.saveUserModelSelected, () => ({ code: 500, message: '不行' }))],
  [
    'the WeChat channel',
    () => fakeBridge.onCloud(`${coreAddress()}/opencode/remote/wechat/config`, () => ({ code: 500, message: '不行' })),
  ],
])('a switch that %s refuses leaves the former model everywhere', async (_who, refuse) => {
  const choices = await loadModelSwitchOptions()
  refuse()
  await expect(switchChatModel('deepseek-v4-flash', choices)).rejects.toThrow('不行')
  expect({ ...held, page: getCurrentMentraModelCode() }).toMatchObject({
    core: 'glint-x2',
    cloud: 'glint-x2',
    page: 'glint-x2',
  })
})

test.each([
  ['', '请选择模型'],
  ['gone', '当前模型不可用，请刷新模型列表后重试'],
  ['empty/no-key', '自定义模型配置不完整，请先在模型设置中检查 Base URL 和 API Key'],
])('the choice "%s" is refused before anything changes', async (value, reason) => {
  await expect(switchChatModel(value)).rejects.toThrow(reason)
  expect(held).toEqual({ core: 'glint-x2', cloud: 'glint-x2', providers: [] })
})

test("a question to a provider's model and its answer are stored with the provider", async () => {
  const core = `${coreAddress()}/opencode`
  fakeBridge.onCloud(`${core}/config`, () => success({ model: 'press/editor-32b', provider: { press: {} } }))
  const result =
    'event: result\ndata: {"ok":true,"reply":"在浙南","model":"press/editor-32b"}\n\nevent: done\ndata: {}\n\n'
  const headers = { 'Content-Type': 'text/event-stream' }
  fakeBridge.onCloud(`${core}/chat/stream`, () => new Response(result, { headers }))
  await handleSend('廊桥在哪里', { conversation: createConversation(), isShown: () => true })
  const saved = () =>
    fakeBridge.coreCalls
      .filter(({ route }) => route === '/mentra-chat-local/save-message')
      .map(({ params }) => JSON.parse(String(params.message)) as { role: string; model: string })
  await expect.poll(saved).toMatchObject(['user', 'assistant'].map((role) => ({ role, model: 'press/editor-32b' })))
})

test('a model chosen on another computer answers here too once the choices are loaded, and all pages hear it', async () => {
  setCurrentMentraModel('glint-x2', { source: 'model-switch' })
  held.cloud = 'press/editor-32b'
  const told: unknown[] = []
  onTestFinished(watchModelConfigUpdated(({ selectedModel }) => void told.push(selectedModel)))
  expect((await loadModelSwitchOptions()).selectedModel).toBe('press/editor-32b')
  expect(held).toMatchObject({ core: 'press/editor-32b', providers: ['press'] })
  await loadModelSwitchOptions()
  expect(told).toEqual(['press/editor-32b'])
})

test('the cloud is asked once which model was chosen elsewhere, and again only after a failure', async () => {
  pageStorage.setJson('userInfo', { detail: { userId: 'u2' } })
  let asked = 0
  const selected = success({ tavikUserModelSelected: { code: 'deepseek-v4-flash' } })
  fakeBridge.onCloud(urls.getUserVidiSidebar, () => (++asked === 1 ? { code: 500 } : selected))
  expect(await resolveReadyModel()).toBe('glint-x2')
  for (const _question of [1, 2]) expect(await resolveReadyModel()).toBe('deepseek-v4-flash')
  expect(asked).toBe(2)
})

test('when nobody offers the former model any longer, the preferred official one takes over', async () => {
  setCurrentMentraModel('gone/m1')
  held = { core: 'gone/m1', cloud: 'gone/m1', providers: [] }
  expect((await loadModelSwitchOptions()).selectedModel).toBe('deepseek-v4-flash')
  expect(held.core).toBe('deepseek-v4-flash')
})

test.each([
  ['an answer that is no list', {}, 'glint-x2'],
  ['an empty list', [], ''],
])('%s leaves the current model as "%s"', async (_case, answer, model) => {
  setCurrentMentraModel('glint-x2')
  rows = answer
  expect(await syncRemoteSelectedModel()).toMatchObject({ success: false, skipped: true })
  expect(getCurrentMentraModelCode()).toBe(model)
})

test('the record of another user does not count, and that of another window does', () => {
  setCurrentMentraModel('glint-x2')
  const record = { userId: 'u2', modelCode: 'm2', source: 'model-switch' }
  pageStorage.setJson('mentra:vidi:current-model-state:v1', record)
  expect(getCurrentMentraModelCode()).toBe('glint-x2')
  pageStorage.setJson('mentra:vidi:current-model-state:v1', { ...record, userId: 'u1' })
  expect(getCurrentMentraModelCode()).toBe('m2')
})
