import { expect, onTestFinished, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { exportMap } from './map_export.ts'

test('a map whose Markdown finds no room on the disk counts as failed', async () => {
  const element = document.body.appendChild(document.createElement('div'))
  element.style.cssText = 'width: 1200px; height: 900px'
  onTestFinished(() => element.remove())
  fakeBridge.files.set('/map.json', JSON.stringify({ data: { text: '桥' }, children: [] }))
  let text = ''
  fakeBridge.answer('bridge:writeImgBufferSync', (_path, bytes) => {
    text = new TextDecoder().decode(bytes as Uint8Array)
    throw new Error('ENOSPC')
  })
  const job = { noteId: 'n', filepath: '/map.md', jsonPath: '/map.json', type: 'mind2md' } as const
  await expect(exportMap(job, element)).rejects.toThrow('ENOSPC')
  expect(text).toContain('# 桥')
})
