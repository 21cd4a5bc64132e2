import { notify } from '../shell/tray.ts'

/** Says why the program ends when it has no window to say it in: in the terminal, and on the desktop. */
export async function reportExit(reason: string): Promise<void> {
  console.error(reason)
  if (process.env.STRIVO_HEADLESS !== '1') await notify({ title: '墨笺笔记', body: reason })
}
