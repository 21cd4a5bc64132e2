import { delay } from '../../base/async.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { coreApi } from './clients/core_api.ts'
import { confirmDeletion } from './dialogs/confirm_deletion.ts'
import { logout } from './logout.ts'

const LONGEST_WAIT_MS = 10_000
const POLL_MS = 200

let isAsking = false

/** The user signs out, perhaps on a strange computer: what the cloud does not have stays on this one alone. */
export async function leaveAccount(): Promise<void> {
  if (isAsking) return
  isAsking = true
  try {
    const isWanted =
      (await isAllSent()) ||
      (await confirmDeletion({
        title: '退出登录',
        question: '还有内容没有同步到云端',
        hint: '现在退出，这些内容只留在这台电脑上，在这里重新登录后才会同步',
        action: '仍要退出',
        isForGood: true,
      }))
    if (isWanted) logout()
  } finally {
    isAsking = false
  }
}

/** Sends first what waits, until that fails. A core that does not answer holds up nobody. */
async function isAllSent(): Promise<boolean> {
  const isUnsent = async () => (await Promise.race([coreApi.hasUnsentChanges(), delay(POLL_MS * 5)]))?.data === true
  let hasFailed = false
  // the end of the run that is asked for below; one that was going before may fail, and this one still send all
  const stop = ipcClient.listen('sync_error', ({ event, source }) => {
    if (event === 'all' && source === 'manual') hasFailed = true
  })
  try {
    if (!(await isUnsent())) return true
    ipcClient.send('sync_all', { event: 'all', source: 'manual' })
    for (const end = Date.now() + LONGEST_WAIT_MS; Date.now() < end && !hasFailed; await delay(POLL_MS))
      if (!(await isUnsent())) return true
    return !(await isUnsent())
  } catch (error) {
    shell.logger.warn('[logout] the core did not say whether changes wait', error)
    return true
  } finally {
    stop()
  }
}
