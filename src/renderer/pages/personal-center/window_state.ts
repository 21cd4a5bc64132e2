import { onScopeDispose, ref } from 'vue'
import type { NotifyPersonMessage } from '../../../base/page_notices.ts'

/** 0: no update; 1: one is to be downloaded; 3: it is ready to install. */
export const softStatus = ref(0)
/** Whether feedback takes the log files along; true again whenever the window has been closed. */
export const attachLogs = ref(true)

/** Hears what is said to this window as long as the component lives. */
export function onPersonNotice(listener: (notice: NotifyPersonMessage) => void): void {
  onScopeDispose(shell.on('notify_person', (_record, notice) => listener(notice)))
}
