import { type App, type Component, createApp, h } from 'vue'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import config from '../../../base/config.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import CloudImage from './cloud_image.vue'
import CloudImageChooserPage from './cloud_image_chooser_page.vue'

let app: App | undefined
let pictures: object[]

function show(component: Component, props: object = {}): void {
  const root = document.body.appendChild(document.createElement('div'))
  root.style.cssText = 'display: flex; height: 100vh'
  app = createApp({ render: () => h(component, props) }).use(svgIconPlugin)
  app.mount(root)
}

const picture = (name: string, updateDate: string) => ({
  fileId: name,
  fileName: `${name}.jpg`,
  fileType: 'image',
  url: `image/${name}.jpg`,
  thumbnail: `image/thumbnail_${name}.jpg`,
  updateDate,
  updateTime: new Date(updateDate).getTime(),
})

beforeEach(() => {
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  pictures = [picture('甲', '2026-12-02'), picture('乙', '2026-12-01'), picture('丙', '2026-12-02')]
  fakeBridge.onCloud(config.FILE.getCloudFileList, () => ({ code: 200, data: { list: pictures, total: 3 } }))
})
afterEach(() => {
  app?.unmount()
  document.body.replaceChildren()
  fakeBridge.reset()
})

test('pictures go into the note in the order of ticking', async () => {
  show(CloudImageChooserPage)
  for (const name of ['丙', '乙', '甲', '乙']) await page.getByTitle(`${name}.jpg`).click()
  await expect.element(page.getByText('已选2张')).toBeVisible()
  await page.getByText('确定').click()
  expect(fakeBridge.sentOn('notify_main')).toEqual([{ what: 'add_image2', list: '["丙.jpg","甲.jpg"]' }])
})

test('the pictures of a folded day are not deleted with the others', async () => {
  const deleted: unknown[] = []
  fakeBridge.onCloud(config.IMAGE.delPic, (fields) => {
    deleted.push(fields)
    return { code: 200 }
  })
  show(CloudImage, { title: '图片' })
  for (const name of ['甲', '乙', '丙']) await page.getByRole('checkbox', { name: `${name}.jpg` }).click()
  await page.getByRole('button', { name: '收起' }).first().click()
  await page.getByRole('button', { name: '删除' }).click()
  await expect.element(page.getByText('你确定要删除该照片吗')).toBeVisible()
  await page.getByRole('button', { name: '删除' }).last().click()
  await expect.poll(() => JSON.stringify(deleted)).toContain('乙')
  expect(JSON.stringify(deleted)).not.toMatch(/甲|丙/)
})

test('pictures of one day stand together, and only those in view are fetched', async () => {
  show(CloudImage, { title: '图片' })
  const days = () => [...document.querySelectorAll('.image-list')].map((day) => day.textContent?.trim())
  await expect.poll(days).toEqual(['2026年12月02日', '2026年12月01日'])
  await expect.poll(() => document.querySelectorAll('.image-list:first-child .picture-grid__cell').length).toBe(2)
  pictures = Array.from({ length: 9999 }, (_, i) => picture(`p${i}`, '2026-12-03'))
  await page.getByRole('tab', { name: '最近上传' }).click()
  await expect.element(page.getByTitle('p0.jpg')).toBeVisible()
  expect(document.querySelectorAll('.picture-grid__cell').length).toBeLessThan(200)
  const area = document.querySelector('.cloud-image__body')
  area?.scrollTo(0, area.scrollHeight)
  await expect.element(page.getByTitle('p9998.jpg')).toBeVisible()
})
