import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, createApp } from 'vue'
import config from '../../base/config.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import ProxyPage from './proxy_page.vue'
import { isBeforeLogin } from './use_proxy_form.ts'

const saved = { type: 'http', host: 'proxy.example', port: '8080', username: '', password: '' }
const SERVER_TIME = config.URL_COMMON.get_server_time
let app: App
let steps: string[]

beforeEach(() => {
  fakeBridge.reset()
  steps = []
  isBeforeLogin.value = true
  localStorage.setItem('proxy_info', JSON.stringify(saved))
  fakeBridge.answer('test_proxy', ({ host, port }) => {
    steps.push(`use ${host}:${port}`)
    return 'test-1'
  })
  fakeBridge.answer('restore_test_proxy', (id) => steps.push(`end ${id}`) > 0)
  app = createApp(ProxyPage)
  app.mount(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  app.unmount()
  document.body.replaceChildren()
})

const shown = () => document.body.textContent
const fields = () => [...document.querySelectorAll<HTMLInputElement>('.el-input__inner')]
const click = (text: string) =>
  [...document.querySelectorAll('button')].find((button) => button.textContent?.trim() === text)?.click()

async function type(index: number, text: string) {
  const field = fields()[index]
  if (!field) throw new Error('no such field')
  field.value = text
  field.dispatchEvent(new Event('input'))
  await vi.waitUntil(() => fields()[index]?.value === text)
}

test.each([
  ['reaches the cloud', () => ({ code: 200, data: 1 }), '代理服务器连接正常'],
  ['answers for the cloud itself', () => '<html>', '代理服务器连接失败'],
])('a test of a proxy that %s says so and gives the earlier one back', async (_case, answer, message) => {
  fakeBridge.onCloud(SERVER_TIME, () => {
    steps.push('ask')
    return answer()
  })
  await type(0, '10.0.0.1')
  click('测试')
  await expect.poll(shown).toContain(message)
  await expect.poll(() => steps).toEqual(['use 10.0.0.1:8080', 'ask', 'end test-1'])
  expect(JSON.parse(localStorage.getItem('proxy_info') ?? '')).toEqual(saved)
})

test.each([
  [0, '', '请输入代理地址!'],
  [1, '', '请输入代理端口!'],
  [1, '70000', '请输入代理端口!'],
])('an incomplete proxy is not tried (field %i: %j)', async (index, text, message) => {
  await type(index, text)
  click('测试')
  await expect.poll(shown).toContain(message)
  expect(steps).toEqual([])
})

test('a proxy that cannot be applied is not kept', async () => {
  fakeBridge.answer('set_proxy', () => {
    throw new Error('refused')
  })
  await type(0, '10.0.0.1')
  click('保存')
  await expect.poll(shown).toContain('代理设置失败')
  expect(JSON.parse(localStorage.getItem('proxy_info') ?? '')).toEqual(saved)
})

test('the last word of a test is that the earlier proxy is not back', async () => {
  fakeBridge.onCloud(SERVER_TIME, () => ({ code: 200, data: 1 }))
  fakeBridge.answer('restore_test_proxy', () => {
    throw new Error('refused')
  })
  click('测试')
  const notices = () => [...document.querySelectorAll('.el-message')].map((notice) => notice.textContent)
  await expect.poll(notices).toEqual(['代理测试后恢复失败'])
})
