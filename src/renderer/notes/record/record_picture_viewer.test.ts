import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp } from 'vue'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import RecordPictureViewer from './record_picture_viewer.vue'

test('a page fits the window at first, grows under Ctrl and the wheel, and closes by key', async () => {
  const sheet = document.createElement('canvas')
  Object.assign(sheet, { width: 1000, height: 4000 })
  let closed = 0
  const app = createApp(RecordPictureViewer, { source: sheet.toDataURL(), onClose: () => (closed += 1) })
  app.use(svgIconPlugin).mount(document.createElement('div'))
  onTestFinished(() => app.unmount())
  const box = () => document.querySelector('#zoom_pic')!.getBoundingClientRect()
  const middle = () => Math.round(box().left + box().width / 2)
  await expect.poll(() => Math.round(box().height)).toBe(window.innerHeight)
  await expect.poll(middle).toBe(Math.round(window.innerWidth / 2))

  const turn = { deltaY: -20, ctrlKey: true, bubbles: true, cancelable: true }
  for (let i = 0; i < 10; i++) document.querySelector('#zoom_pic')!.dispatchEvent(new WheelEvent('wheel', turn))
  expect(box().height).toBeGreaterThan(window.innerHeight * 1.2)
  await userEvent.keyboard('{Escape}')
  expect(closed).toBe(1)
})
