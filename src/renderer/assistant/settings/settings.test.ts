import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { type App, type Component, createApp, h, KeepAlive } from 'vue'
import config from '../../../base/config.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { sha256Encrypt } from '../../../base/utils/digest.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { coreAddress } from '../../shared/clients/core_address.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { createCloudAutomationTask } from '../opencode_bridge/automation_tasks.ts'
import { takeHandedSkills } from '../skills/skill_notices.ts'
import MemoryTab from './memory_tab.vue'
import AutomationTab from './automation/automation_tab.vue'
import { NEW_TASK, taskOfForm } from './automation/task_form.ts'
import ModelTab from './models/model_tab.vue'
import { changeOutsideAccess, readOutsideAccess } from './outside/outside_access.ts'
import PersonalTab from './personal_tab.vue'
import SettingsWindow from './settings_window.vue'
import SkillsTab from './skills/skills_tab.vue'

const { URL_MENTRA_CHAT: urls, URL_USER } = config
const success = (data?: unknown) => ({ code: 200, success: true, data })
/** What the core was asked, without reads. */
let changes: [path: string, fields: Record<string, unknown>][]
let app: App | undefined

const onCore = (path: string, answer: (fields: Record<string, string>) => unknown) =>
  fakeBridge.onCloud(`${coreAddress()}/opencode/${path}`, (fields) => {
    if (Object.keys(fields).length) changes.push([path, fields])
    return success(answer(fields))
  })

function open(tab: Component) {
  const place = document.body.appendChild(document.createElement('div'))
  place.className = 'mentra-settings'
  app = createApp(() => h(KeepAlive, null, () => h(tab)))
  app.use(svgIconPlugin).mount(place)
}

beforeEach(() => {
  changes = []
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
})
afterEach(() => {
  app?.unmount()
  fakeBridge.reset()
  document.body.replaceChildren()
})

test('a profile keeps what nobody has typed over, read late or changed on another computer', async () => {
  const stored = { name: '老板', userInfo: '编辑', howToAnswer: '简短' }
  let saved: object | undefined
  let isDown = true
  const answer = () => (isDown ? { code: 500, message: '读不到' } : success({ vidiSettings: JSON.stringify(stored) }))
  fakeBridge.onCloud(URL_USER.getVidiSettings, answer)
  fakeBridge.onCloud(URL_USER.saveVidiSettings, ({ vidiSettings = '' }) => {
    saved = JSON.parse(vidiSettings) as object
    Object.assign(stored, saved)
    return success()
  })
  open(PersonalTab)
  const save = page.getByRole('button', { name: '保存个性化设置' })
  await userEvent.fill(page.getByPlaceholder(/产品经理/), '木匠')
  await save.click()
  await expect.element(save).toBeEnabled()
  expect(saved).toBeUndefined()
  // another tab and back
  app?.unmount()
  open(PersonalTab)
  isDown = false
  await save.click()
  await expect.poll(() => saved).toEqual({ name: '老板', userInfo: '木匠', howToAnswer: '简短' })
  await expect.element(save).toBeEnabled()
  stored.howToAnswer = '详细'
  let warmups = 0
  onCore('runtime/warmup', () => (warmups += 1))
  await save.click()
  await expect.poll(() => saved).toEqual({ name: '老板', userInfo: '木匠', howToAnswer: '详细' })
  await expect.poll(() => warmups).toBe(1)
  // what was saved before is not typed anew
  stored.userInfo = '石匠'
  await userEvent.fill(page.getByPlaceholder(/先给结论|请给出结构/), '慢慢说')
  await save.click()
  await expect.poll(() => saved).toEqual({ name: '老板', userInfo: '石匠', howToAnswer: '慢慢说' })
  await expect.element(save).toBeEnabled()
  saved = undefined
  fakeBridge.onCloud(URL_USER.getVidiSettings, () => ({ code: 200 }))
  await save.click()
  await expect.element(save).toBeEnabled()
  expect(saved).toBeUndefined()
})

test('forms of the settings stay half written while the user looks at another tab', async () => {
  app = createApp(SettingsWindow, { initialTab: 'model' })
  app.use(svgIconPlugin).mount(document.body.appendChild(document.createElement('div')))
  const tab = (name: string) => page.getByRole('navigation').getByRole('button', { name, exact: true }).click()
  await page.getByRole('button', { name: '添加自定义模型' }).click()
  await userEvent.fill(page.getByPlaceholder('请输入供应商名称'), 'half')
  await tab('自动任务')
  await page.getByRole('button', { name: '新建任务' }).click()
  await userEvent.fill(page.getByPlaceholder('请输入任务名称'), 'half')
  await tab('模型')
  await expect.element(page.getByPlaceholder('请输入供应商名称')).toHaveValue('half')
  await tab('自动任务')
  await expect.element(page.getByPlaceholder('请输入任务名称')).toHaveValue('half')
})

test('a timed task that is on its way to the cloud is saved once, and closes no other form', async () => {
  const created = Promise.withResolvers<void>()
  let creations = 0
  fakeBridge.onCloud(URL_USER.saveOrUpdateVidiTask, async () => {
    creations += 1
    await created.promise
    return success({ id: 't1' })
  })
  open(AutomationTab)
  const name = page.getByPlaceholder('请输入任务名称')
  const write = async (text: string) => {
    await page.getByRole('button', { name: '新建任务' }).click()
    await userEvent.fill(name, text)
    await userEvent.fill(page.getByPlaceholder(/请输入执行内容/), text)
  }
  await write('first')
  await page.getByRole('button', { name: '保存' }).click()
  await page.getByRole('button', { name: '返回' }).click()
  await write('second')
  await expect.element(page.getByRole('button', { name: '保存中...' })).toBeDisabled()
  created.resolve()
  await expect.element(page.getByRole('button', { name: '保存' })).toBeEnabled()
  await expect.element(name).toHaveValue('second')
  expect(creations).toBe(1)
})

test('a timed task whose answer was lost is made once, however often it is saved or corrected', async () => {
  const rows: Record<string, string>[] = []
  let isLost = true
  fakeBridge.onCloud(URL_USER.getVidiTaskList, () => success(rows))
  fakeBridge.onCloud(URL_USER.saveOrUpdateVidiTask, (fields) => {
    const place = rows.findIndex(({ id }) => id === fields['id'])
    rows.splice(place < 0 ? rows.length : place, 1, { id: `t${rows.length}`, ...fields })
    return isLost ? { code: 502 } : success()
  })
  const task = taskOfForm({ ...NEW_TASK, name: '周报', action: '总结', scheduleType: 'weekly' })
  const saved = () => rows.map(({ executionContent }) => executionContent)
  const form = {}
  await expect(createCloudAutomationTask(task, form)).rejects.toThrow('创建自动任务失败')
  await expect(createCloudAutomationTask({ ...task, action: '列出' }, form)).rejects.toThrow('创建自动任务失败')
  isLost = false
  await createCloudAutomationTask({ ...task, action: '写下' }, form)
  expect(saved()).toEqual(['写下'])
  await createCloudAutomationTask(task, {})
  expect(saved()).toEqual(['写下', '总结'])
})

test('an old form of a timed task sends only what was changed in it, and brings back none that is gone', async () => {
  const row = { id: 't1', taskName: '提要', executionContent: '总结', triggerType: '1', executeTime: '08:30' }
  let rows = [{ ...row, isEnabled: '1' }]
  const saved: object[] = []
  fakeBridge.onCloud(URL_USER.getVidiTaskList, () => success(rows))
  fakeBridge.onCloud(URL_USER.saveOrUpdateVidiTask, (fields) => {
    saved.push(fields)
    return success({ id: 't1' })
  })
  const labels = { triggerLabel: '', nextRunLabel: '', lastRunLabel: '', statusLabel: '', lastNotificationError: '' }
  const view = { ...labels, id: 't1', name: '提要', action: '总结', sendApps: [], enabled: true, triggerType: 'time' }
  onCore('automation/tasks/cache/sync', () => [{ ...view, scheduleType: 'daily', time: '08:30', weekdays: [] }])
  open(AutomationTab)
  const rename = async (name: string) => {
    await page.getByText('提要').first().click()
    await userEvent.fill(page.getByPlaceholder('请输入任务名称'), name)
    await page.getByRole('button', { name: '保存' }).click()
  }
  await expect.element(page.getByText('提要').first()).toBeVisible()
  rows = [{ ...row, executeTime: '10:00', isEnabled: '0' }]
  await rename('周报')
  await expect.poll(() => saved).toMatchObject([{ taskName: '周报', executeTime: '10:00', isEnabled: '0' }])
  await expect.element(page.getByRole('button', { name: '新建任务' })).toBeVisible()
  rows = []
  await rename('月报')
  await expect.element(page.getByText('该自动任务已在其他设备上删除')).toBeVisible()
  expect(saved).toHaveLength(1)
})

test('deleting a memory names the text that was shown, and its markup stays text', async () => {
  const text = '喜欢<img src=x onerror="document.title=1">简短的回答'
  const items = [{ id: 'general-0', source: 'general', sourceLabel: '长期记忆', text }]
  onCore('config/memory/entries', () => ({ enabled: true, root: '/m', items }))
  onCore('memory/local/entries/general-0', () => ({ success: true }))
  open(MemoryTab)
  await page.getByRole('listitem').getByRole('button', { name: '删除' }).click()
  const dialog = page.getByRole('dialog')
  await expect.element(dialog.getByText(text)).toBeVisible()
  expect(document.querySelector('img[src=x]')).toBeNull()
  await dialog.getByRole('button', { name: '删除' }).click()
  await expect.poll(() => changes).toEqual([['memory/local/entries/general-0', { digest: sha256Encrypt(text) }]])
})

test('a new key of a provider that is in use reaches account and core', async () => {
  const key = { id: 9, supplierId: 'deepseek', name: 'DeepSeek', baseUrl: 'https://d/v1', apiKey: 'old' }
  let saved: Record<string, string> = {}
  fakeBridge.onCloud(urls.getUserModelList, () => success([{ code: 'chat', supplierId: 'deepseek' }]))
  fakeBridge.onCloud(urls.getUserModelKeyList, () => success([key]))
  fakeBridge.onCloud(urls.getUserVidiSidebar, () => success({ tavikUserModelSelected: { code: 'deepseek/chat' } }))
  // Without the record the form shows the models of the list, and nothing is saved over what another computer may have set.
  let isDown = true
  fakeBridge.onCloud(urls.getUserModelKeyInfo, () =>
    // a record without a key, too
    isDown ? { code: 500 } : success({ ...key, apiKey: '', models: [{ code: 'chat' }] }),
  )
  fakeBridge.onCloud(urls.saveUserModel, (fields) => {
    saved = fields
    return success()
  })
  const provider = { deepseek: { name: 'DeepSeek', npm: '', options: { baseURL: '', apiKey: 'old' }, models: {} } }
  onCore('config', () => ({ model: 'deepseek/chat', small_model: '', provider }))
  onCore('config/providers', () => ({ success: true }))
  open(ModelTab)
  await expect.element(page.getByText('chat').first()).toBeVisible()
  await page.getByRole('button', { name: '配置 DeepSeek' }).click()
  await userEvent.fill(page.getByPlaceholder('输入 API Key'), 'new')
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect.element(page.getByText('保存失败：获取供应商详情失败')).toBeVisible()
  expect(saved).toEqual({})
  isDown = false
  changes = []
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect.poll(() => changes).toContainEqual(['config/providers', expect.objectContaining({ apiKey: 'new' })])
  expect(saved).toMatchObject({ id: '9', apiKey: 'new', models: '[{"code":"chat","name":"chat"}]' })
})

test('an old form of a provider brings no old key back', async () => {
  const key = { id: 'k1', supplierId: 'press', name: '书社', baseUrl: 'https://p/v1', apiKey: 'old', protocol: '' }
  const models = [{ code: 'm', name: 'm' }]
  let saved = {}
  fakeBridge.onCloud(urls.getUserModelList, () => success([{ code: 'm', supplierId: 'press' }]))
  fakeBridge.onCloud(urls.getUserModelKeyList, () => success([key]))
  fakeBridge.onCloud(urls.getUserVidiSidebar, () => success({ tavikUserModelSelected: { code: 'press/m' } }))
  fakeBridge.onCloud(urls.getUserModelKeyInfo, () => success({ ...key, models }))
  fakeBridge.onCloud(urls.saveUserModel, (fields) => {
    saved = fields
    return success()
  })
  onCore('config', () => ({ model: 'press/m', small_model: '', provider: {} }))
  onCore('config/providers', () => ({ success: true }))
  open(ModelTab)
  await page.getByRole('button', { name: '配置 书社' }).click()
  await userEvent.fill(page.getByPlaceholder('请输入供应商名称'), '新书社')
  key.apiKey = 'new'
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect.poll(() => saved).toMatchObject({ id: 'k1', name: '新书社', apiKey: 'new' })
})

test("the user's own providers are listed while the cloud does not answer", async () => {
  const own = { name: '书社', npm: '', options: { baseURL: 'https://p/v1', apiKey: 'k' }, models: {} }
  onCore('config', () => ({ model: 'press/m', small_model: '', provider: { press: own } }))
  fakeBridge.onCloud(urls.getUserModelList, () => new Promise(() => undefined))
  open(ModelTab)
  await expect.element(page.getByText('书社')).toBeVisible()
})

test('skills are found, forbidden and handed to the chat once', async () => {
  const skill = (name: string, displayName: string) => ({
    id: `custom:${name}`,
    name,
    displayName,
    directoryName: name,
    description: '',
    location: `/s/${name}`,
    source: 'custom',
    builtin: false,
    removable: true,
    hidden: false,
  })
  const permission = (stored: object) => ({ model: '', provider: {}, permission: { skill: stored } })
  onCore('config', () => permission({}))
  onCore('skills', () => ({ success: true, skills: [skill('news', '书讯'), skill('proof', '校对')] }))
  onCore('config/skills/permission', ({ skillName = '', permission: chosen }) => ({
    success: true,
    config: permission({ [skillName]: chosen }),
  }))
  open(SkillsTab)
  await userEvent.fill(page.getByPlaceholder('搜索技能名称、描述、路径'), 'PROOF')
  await expect.element(page.getByText('书讯')).not.toBeVisible()
  const button = page.getByRole('button', { name: '切换校对权限' })
  await expect.element(button).toHaveTextContent('询问')
  await button.click()
  const menu = fakeBridge.sentOn('bridge:context-menu').at(-1)
  const place = menu?.items.findIndex(({ label }) => label === '禁止') ?? -1
  fakeBridge.raise('bridge:context-menu-choose', { id: menu?.id ?? 0, path: [place] })
  await expect.element(button).toHaveTextContent('禁止')
  expect(changes).toEqual([['config/skills/permission', { skillName: 'proof', permission: 'deny' }]])

  await page.getByText('校对', { exact: true }).click()
  await page.getByRole('button', { name: '使用技能' }).click()
  const taken: string[] = []
  for (const _page of ['first', 'second']) takeHandedSkills((name) => taken.push(name))()
  expect(taken).toEqual(['proof'])
})

test('taking data back closes it before a skill refuses', async () => {
  onCore('open-model/config', (features) => features)
  onCore('config/skills/permission', () => ({ success: false, error: '文件被占用' }))
  await expect(changeOutsideAccess(false)).rejects.toThrow('文件被占用')
  const off = { enabled: false }
  expect(changes).toEqual([
    ['open-model/config', { note: off, schedule: off, book: off, office: off }],
    ['config/skills/permission', { skillName: 'strivo', permission: 'deny' }],
  ])
})

test.each([
  ['a skill that is asked about', { strivo: 'ask' }, {}, true],
  ['closed office documents', {}, { office: { enabled: false } }, true],
  ['one forbidden skill', { strivo: 'allow', mojian: 'deny' }, {}, false],
  ['one closed feature', {}, { book: { enabled: false } }, false],
])('the switch for outside tools with %s', async (_case, skill, features, isOn) => {
  onCore('config', () => ({ model: '', provider: {}, permission: { skill } }))
  onCore('open-model/config', () => features)
  expect(await readOutsideAccess()).toBe(isOn)
})
