import { onScopeDispose, ref } from 'vue'
import type { NotifyPersonMessage } from '../../../base/page_notices.ts'
import { versionUtils } from '../../shared/version_utils.ts'

/** 0: no update; 1: one is to be downloaded; 2: it is on its way; 3: it is ready to install; 4: its download has failed. */
export const softStatus = ref(0)
/** Whether feedback takes the log files along; true again whenever the window has been closed. */
export const attachLogs = ref(true)

/** Not during a download, which is checked against the version that it was begun for. A failure stays in sight. */
export async function checkVersion(): Promise<void> {
  if (softStatus.value === 2) return
  try {
    const found = (await versionUtils.launchCheck()) ?? 0
    if (softStatus.value !== 2 && !(softStatus.value === 4 && found === 1)) softStatus.value = found
  } catch (error) {
    shell.logger.warn('[personal_center] the version could not be checked', error)
  }
}

/** Hears what is said to this window as long as the component lives. */
export function onPersonNotice(listener: (notice: NotifyPersonMessage) => void): void {
  onScopeDispose(shell.on('notify_person', (_record, notice) => listener(notice)))
}
