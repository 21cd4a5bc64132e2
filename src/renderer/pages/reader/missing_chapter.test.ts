import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createApp } from 'vue'
import config from '../../../base/config.ts'
import '../../reading/reading.css'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import '../../shared/theme/tokens.css'
import App from './app.vue'
import { reportPlace } from './reader_session.ts'

const { getTxtCatalog, getTxtChapter } = config.READER_API

test('a chapter that the store does not give is told, costs no place, and the catalogue leads to another one', async () => {
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  fakeBridge.onCloud(getTxtCatalog, () => ({ returnCode: '0000', data: ['序', '上'].map((title) => ({ title })) }))
  const requests: unknown[] = []
  fakeBridge.onCloud(getTxtChapter, ({ chapterId }) => {
    requests.push(chapterId)
    if (chapterId === '1') throw new TypeError('Failed to fetch')
    return { returnCode: '0000', data: { content: '桥上有屋' } }
  })
  createApp(App).mount(document.body.appendChild(document.createElement('div')))
  const book = { fileName: '桥.txt', type: 'txt', bookSource: 1, bookId: 's1', file: '', localId: 'b1' }
  fakeBridge.raise('get_data', { ...book, index: 1, readProgress: 50 })
  await expect.poll(() => document.querySelector('.el-message')?.textContent).toContain('章节加载失败')
  reportPlace()
  expect(fakeBridge.sentOn('notify_main')).not.toContainEqual(expect.objectContaining({ event: 'update_reader_info' }))

  await userEvent.click(page.getByTitle('目录'))
  await userEvent.click(page.getByText('序'))
  await expect.element(page.getByText('桥上有屋')).toBeVisible()

  const { length } = requests
  await userEvent.click(page.getByTitle('目录'))
  await userEvent.click(page.getByText('上', { exact: true }))
  await expect.poll(() => requests.length).toBeGreaterThan(length)
  await expect.element(page.getByText('桥上有屋')).toBeVisible()
})
