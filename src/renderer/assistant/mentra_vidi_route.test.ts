import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp, h, KeepAlive } from 'vue'
import { pageStorage } from '../../base/page_storage.ts'
import { svgIconPlugin } from '../icons/ai_svg.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { composeWord, finishWord } from '../shared/testing/input_method.ts'
import { unsentQuestion } from './input/unsent_question.ts'
import MentraVidiRoute from './mentra_vidi_route.vue'

test('a new conversation that is asked for inside a word waits for it', async () => {
  fakeBridge.reset()
  pageStorage.setJson('userInfo', { detail: { userId: 'u1' } })
  pageStorage.setText('mentra:active-session-id:v1', 'c1')
  const app = createApp({ render: () => h(KeepAlive, () => h(MentraVidiRoute)) }).use(svgIconPlugin)
  onTestFinished(() => app.unmount())
  app.mount(document.body.appendChild(document.createElement('div')))
  const composer = () => document.querySelector('.mentra-rich-composer')
  await expect.poll(() => document.activeElement === composer()).toBe(true)
  await composeWord('xie yi')
  await userEvent.keyboard('{Control>}n{/Control}')
  await finishWord('协议')
  await expect.poll(() => pageStorage.getText('mentra:active-session-id:v1')).toBeFalsy()
  expect([unsentQuestion('c1').readText(), composer()?.textContent]).toEqual(['协议', ''])
})
