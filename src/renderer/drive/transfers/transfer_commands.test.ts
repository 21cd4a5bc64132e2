import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { CloudTransferController } from './cloud_transfer_controller.ts'
import { serveTransferCommands } from './transfer_commands.ts'
import { TASK_MODE } from './transfer_task.ts'

test('a file that is chosen for two folders goes to both; within one folder the later choice counts', async () => {
  fakeBridge.files.set('/home/a.pdf', 'x')
  fakeBridge.answer('bridge:readFileMd5', () => 'abc')
  const controller = new CloudTransferController('u1', () => new Promise(() => undefined))
  serveTransferCommands(controller)
  const folders = () => controller.getList(TASK_MODE.UPLOAD).map(({ dirId }) => dirId)
  for (const [dirId, expected] of [
    ['1', ['1']],
    ['2', ['1', '2']],
    ['1', ['2', '1']],
  ] as const) {
    fakeBridge.raise('msg', { action: 'add', type: 'file', filePaths: ['/home/a.pdf'], dirId })
    await expect.poll(folders).toEqual(expected)
  }
})
