import { coreApi } from '../../../shared/clients/core_api.ts'
import { confirmDeletion } from '../../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'

export const clearRecycleBin = (): Promise<boolean> =>
  confirmDeletion({
    title: '清空回收站',
    question: '你确定要永久删除回收站内的所有笔记吗',
    hint: '此操作无法撤销，请谨慎操作',
    action: '清空',
    isForGood: true,
    act: removeAll,
  })

async function removeAll(): Promise<void> {
  const answer = await coreApi.removeAllNote()
  if (answer.code !== 200) return DoneMessage.error('清空回收站失败')
  DoneMessage.success('清空回收站成功')
  main.emitEvent('CLEAR_RECYCLE')
}
