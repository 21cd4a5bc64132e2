import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { userState } from '../shared/store/user_state.ts'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { PICTURE_KINDS } from './file_rules.ts'
import { uploadByPicker, uploadDropped } from './hand_over.ts'

beforeEach(() => fakeBridge.reset())

test('a hundred dropped pictures go up without a question that holds the page', async () => {
  const files = Array.from({ length: 100 }, (_, place) => new File(['x'], `${place}.jpg`))
  for (const file of files) {
    fakeBridge.paths.set(file, `/home/${file.name}`)
    fakeBridge.files.set(`/home/${file.name}`, 'x')
  }
  const direct = vi.spyOn(fakeBridge, 'sendSync')
  await uploadDropped(files, PICTURE_KINDS, '0')
  expect(direct).not.toHaveBeenCalled()
  const filePaths = files.map(({ name }) => `/home/${name}`)
  expect(fakeBridge.sentOn('notify_trans_list')).toMatchObject([['msg', { action: 'add', filePaths }]])
})

test('capitals in an ending make no difference, and the user hears of what the drive does not take', async () => {
  for (const path of ['/IMG_0001.JPG', '/notes.xyz']) fakeBridge.files.set(path, 'x')
  fakeBridge.answer('bridge:showOpenDialog', () => ({ canceled: false, filePaths: ['/IMG_0001.JPG', '/notes.xyz'] }))
  await uploadByPicker(PICTURE_KINDS, '0')
  expect(document.body.textContent).toContain('文件格式不支持上传')
  expect(fakeBridge.sentOn('notify_trans_list')).toMatchObject([['msg', { filePaths: ['/IMG_0001.JPG'] }]])
})

test.each([
  ['of its own size', 10 * 1024 * 1024 + 1, '无法上传超过10MB的图片'],
  ['that the drive is full', 1, '空间不足'],
])('who chooses a picture for a full drive hears %s', async (_case, size, notice) => {
  userState.usedStorageInfo = { residue: 0 }
  onTestFinished(() => {
    userState.usedStorageInfo = {}
    document.body.replaceChildren()
  })
  fakeBridge.files.set('/a.jpg', 'x'.repeat(size))
  fakeBridge.answer('bridge:showOpenDialog', () => ({ canceled: false, filePaths: ['/a.jpg'] }))
  void uploadByPicker(PICTURE_KINDS, '')
  await expect.poll(() => document.body.textContent).toContain(notice)
  expect(fakeBridge.sentOn('notify_trans_list')).toEqual([])
})
