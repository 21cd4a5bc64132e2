import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createApp } from 'vue'
import config from '../../../base/config.ts'
import storag from '../../../base/utils/storage_utils.ts'
import '../../reading/reading.css'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import '../../shared/theme/tokens.css'
import App from './app.vue'
import { readerView, reportPlace } from './reader_session.ts'

const { getTxtCatalog, getTxtChapter } = config.READER_API
const places = () =>
  fakeBridge
    .sentOn('notify_main')
    .map((notice) => notice as { event: string; data: Record<string, unknown> })
    .filter(({ event }) => event === 'update_reader_info')
    .map(({ data }) => data)

test('a book opens at its place; only what the reader does is reported as read, and the style is kept', async () => {
  await page.viewport(1080, 680)
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  fakeBridge.onCloud(getTxtCatalog, () => ({
    returnCode: '0000',
    data: ['序', '上', '下'].map((title) => ({ title })),
  }))
  fakeBridge.onCloud(getTxtChapter, ({ chapterId }) => ({
    returnCode: '0000',
    data: { content: Array.from({ length: 90 }, (_, i) => `${chapterId}-${i} 桥上有屋`).join('\n') },
  }))
  createApp(App).mount(document.body.appendChild(document.createElement('div')))
  reportPlace()
  expect(places()).toEqual([])

  const book = { fileName: '桥.txt', type: 'txt', bookSource: 1, bookId: 's1', file: '', localId: 'b1' }
  fakeBridge.raise('get_data', { ...book, index: 1, readProgress: 50 })
  await expect.poll(() => readerView.isLoading).toBe(false)
  expect(document.title).toBe('桥-墨笺笔记')
  reportPlace()
  expect(places()).toEqual([expect.objectContaining({ localId: 'b1', index: 1, moved: false })])
  expect(places()[0]?.['readProgress']).toBeCloseTo(50, 0)

  const scrollEnd = new Promise((resolve) =>
    document.getElementById('container')?.addEventListener('scrollend', resolve, { once: true }),
  )
  await userEvent.keyboard('{PageDown}')
  await scrollEnd
  await expect.poll(() => (reportPlace(), places().some(({ moved }) => moved))).toBe(true)
  reportPlace()
  expect(places().at(-1)).toMatchObject({ moved: false })

  const reached = { index: 2, readProgress: 60 }
  fakeBridge.raise('notify_reader', { event: 'read_on', localId: 'b1', data: reached })
  await expect.poll(() => (reportPlace(), places().at(-1))).toMatchObject({ index: 2, moved: false, known: reached })

  const elsewhere = { index: 1, readProgress: 40 }
  await userEvent.click(page.getByTitle('设置'))
  const reset = page.getByText('恢复默认').element() as HTMLElement
  reset.click()
  // before the book has been opened anew
  fakeBridge.raise('notify_reader', { event: 'read_on', localId: 'b1', data: elsewhere })
  await expect.poll(() => readerView.isLoading).toBe(false)
  reportPlace()
  expect(places().at(-1)).toMatchObject({ index: 1, moved: false, known: elsewhere })
  expect(places().at(-1)?.['readProgress']).toBeCloseTo(40, 0)

  await userEvent.click(page.getByTitle('设置'))
  await userEvent.click(page.getByLabelText('黑色'))
  await userEvent.click(page.getByLabelText('增大字号'))
  expect(storag.getRendererStorage('u1')).toEqual({ pageMode: 0, theme: 'dark', fontSize: '17' })
  expect(document.documentElement.dataset['readerTheme']).toBe('dark')
})
