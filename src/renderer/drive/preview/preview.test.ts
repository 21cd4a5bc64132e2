import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import config from '../../../base/config.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { savePictureAs } from './keep_picture.ts'
import { usePreview } from './use_preview.ts'

const RES = '/app/strivo/data/u1/n1/res'
const CACHE = '/app/strivo/data/u1/images'

/** A picture is there as soon as its file is. */
const open = async (request: object, isLoadable = async () => true) => {
  const preview = usePreview(() => undefined, isLoadable)
  await preview.open(request)
  return preview
}

beforeEach(() => {
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u1' } }))
  const pictures = ['A.jpg', 'B.jpg', '../C.jpg'].map((name, i) => ({
    id: i,
    picName: `图 ${name}`,
    url: `image/${name}`,
    thumbnail: `image/thumbnail_${name}`,
  }))
  fakeBridge.onCloud(config.IMAGE.getPicList, () => ({ code: 200, data: { list: pictures } }))
  fakeBridge.onCloud(config.URL_COMMON.get_download_url, ({ objectName }) => ({
    code: 200,
    data: { code: true, url: [`http://store/${objectName}`] },
  }))
})
afterEach(() => fakeBridge.reset())

test('a picture that arrives late does not replace the one that was turned to', async () => {
  fakeBridge.files.set(`${CACHE}/A.jpg`, 'a')
  const late = Promise.withResolvers<void>()
  fakeBridge.answer('bridge:downloadFile', () => late.promise)
  const preview = await open({ type: 'cloud', id: 0 })
  expect(preview.state.source).toBe(`file://${CACHE}/A.jpg`)
  const second = preview.show(1)
  await preview.show(0)
  late.resolve()
  await second
  expect(preview.state).toMatchObject({ index: 0, source: `file://${CACHE}/A.jpg` })
  expect(preview.list.value[1]?.thumbnail).toBe(`file://${CACHE}/B.jpg`)
})

test('a name that leads out of the cache shows its thumbnail and fetches nothing', async () => {
  const fetched = vi.fn<() => void>()
  fakeBridge.answer('bridge:downloadFile', fetched)
  const preview = await open({ type: 'cloud', id: 2 })
  expect(preview.state.source).toMatch(/\/public\/image\/.*C\.jpg$/)
  expect(fetched).not.toHaveBeenCalled()
})

test.each([
  ['by its address', `file://${RES}/b%23.png`, 'b#.png'],
  ['one the core has not stored yet', 'new.png', 'new.png'],
  ['the first when there is none of that name', 'gone.png', 'a.png'],
])('a picture of a note: %s', async (_case, id, shown) => {
  for (const name of ['a.png', 'b#.png', 'new.png']) fakeBridge.files.set(`${RES}/${name}`, 'x')
  fakeBridge.onCore('/note/getImages', () => ['a.png', 'b#.png'])
  const preview = await open({ type: '10', id, noteId: 'n1' })
  expect(preview.current.value?.name).toBe(shown)
  expect(preview.state.source).toBe(`file://${RES}/${encodeURIComponent(shown)}`)
})

test.each([
  ['handwriting only as JPEG', '1', 'a.jpg', undefined],
  ['other pictures as they are', '10', 'a.png', 'x'],
])('save as: %s', async (_case, mode, proposed, saved) => {
  fakeBridge.files.set(`${RES}/a.png`, 'x')
  const ask = vi.fn<() => { canceled: boolean; filePath: string }>(() => ({
    canceled: false,
    filePath: '/home/mine.png',
  }))
  fakeBridge.answer('bridge:showSaveDialog', ask)
  await savePictureAs({ id: 'a', name: 'a.png', thumbnail: '', filepath: `${RES}/a.png` }, mode)
  expect(ask).toHaveBeenCalledWith(expect.objectContaining({ defaultPath: proposed }))
  expect(fakeBridge.files.get('/home/mine.png')).toBe(saved)
  await expect.poll(() => document.body.textContent).toContain(saved ? '保存成功' : '请使用 JPG 格式保存')
})
