import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../shared/testing/fake_bridge.ts'
import { PICTURE_KINDS } from './file_rules.ts'
import { uploadDropped } from './hand_over.ts'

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
