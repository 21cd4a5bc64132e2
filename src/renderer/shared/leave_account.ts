import { delay } from '../../base/async.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { coreApi } from './clients/core_api.ts'
import { confirmDeletion } from './dialogs/confirm_deletion.ts'
import { isDriveUploading } from './drive_uploads.ts'
import { logout } from './logout.ts'
import { DoneMessage } from './reset_message.ts'
import { runModuleActions } from './sync/sync_registry.ts'

const LONGEST_WAIT_MS = 10_000
const POLL_MS = 200
/** The core answers within some milliseconds, unless it hangs. */
const ANSWER_MS = 2000

let isAsking = false

/** The user signs out, perhaps on a strange computer: what the cloud does not have stays on this one alone. */
export async function leaveAccount(): Promise<void> {
  if (isAsking) return
  isAsking = true
  try {
    tellLeaving()
    // words in other windows, such as sticky notes, are stored first, so that they are sent or asked about
    if (!(await shell.invoke('may-log-out'))) return DoneMessage.close()
    const areChangesSent = await isAllSent()
    const isUploading = await isDriveUploading()
    const asked = coreApi.getUnsentDocuments().catch(() => undefined)
    const { code, data: documents = [] } = (await Promise.race([asked, delay(ANSWER_MS)])) ?? {}
    const isSent = areChangesSent && code === 200
    if (!isSent || isUploading || documents.length) {
      DoneMessage.close()
      if (!(await confirmLeaving(isSent, isUploading, documents))) return
      tellLeaving()
    }
    logout()
  } finally {
    isAsking = false
  }
}

const tellLeaving = () => DoneMessage.info({ message: '正在退出登录，请稍候', duration: 0 })

async function confirmLeaving(isSent: boolean, isUploading: boolean, documents: readonly string[]): Promise<boolean> {
  const hints = [
    !isSent && '现在退出，这些内容只留在这台电脑上，在这里重新登录后才会同步',
    isUploading && '没有传完的云盘文件，重新登录后可以在传输列表中重试',
    documents.length > 0 && `这些文档的最新版本还没有上传：${documents.join('、')}`,
  ]
  const unfinished = isUploading ? '还有文件正在上传到云盘' : '还有文档没有上传到云端'
  // notes that stay on top would cover the question
  shell.top()
  shell.show()
  try {
    return await confirmDeletion({
      title: '退出登录',
      question: isSent ? unfinished : '还有内容没有同步到云端',
      hint: hints.filter(Boolean).join('。'),
      action: '仍要退出',
      isForGood: true,
    })
  } finally {
    shell.untop()
  }
}

/** Sends first what waits, until that fails. A core that does not say that all is sent leaves it to the user. */
async function isAllSent(): Promise<boolean> {
  let isOver = false
  const late = delay(LONGEST_WAIT_MS).then(() => void (isOver = true))
  const isSent = async () =>
    (await Promise.race([coreApi.hasUnsentChanges().catch(() => undefined), late]))?.data === false
  // the end of the run that is asked for below; one that was going before may fail, and this one still send all
  const stop = ipcClient.listen('sync_error', ({ event, source }) => {
    if (event === 'all' && source === 'manual') isOver = true
  })
  try {
    await Promise.race([runModuleActions(), late]) // the last words may not be stored yet
    if (await isSent()) return true
    ipcClient.send('sync_all', { event: 'all', source: 'manual' })
    while (!isOver) {
      await delay(POLL_MS)
      if (await isSent()) return true
    }
    return false
  } finally {
    stop()
  }
}
