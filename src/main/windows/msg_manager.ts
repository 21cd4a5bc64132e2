import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { isMac } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import type { ReminderNotice } from '../../base/schedule/reminder_notice.ts'
import { type MainService, mainReady } from '../main_context.ts'
import { onPageMessage } from '../messaging/page_messages.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { Window } from './window.ts'

const SIZE = { width: 320, height: 170 }
const MARGIN_PX = 10

/** The pop-up of one reminder, in the lower right corner. It is opened with the item as JSON text. */
class MsgManager extends Window<string> {
  protected readonly bridge = 'common_api'
  /** Distance from the right edge; it grows, so that several pop-ups can be told apart. */
  private static iMsgPos = MARGIN_PX

  name(): string {
    return 'msg'
  }

  protected async initWindow(): Promise<WindowOptions> {
    const offset = (MsgManager.iMsgPos = MsgManager.iMsgPos >= 100 ? MARGIN_PX : MsgManager.iMsgPos + 5)
    const { x, y, width, height } = (await (await mainReady).shell.display()).workArea
    const place = { x: x + width - SIZE.width - offset, y: y + height - SIZE.height - MARGIN_PX }
    return { ...SIZE, ...place, resizable: false, minimizable: false, maximizable: false, alwaysOnTop: true }
  }

  protected override onCreated(window: ShellWindow, needNoticeItem: string): void {
    window.on('did-finish-load', () => this.notify('notify_msg', { needNoticeItem }))
  }

  /** The keys stay with the window in which the user writes. */
  protected override onShow(window: ShellWindow): boolean {
    window.show(false)
    return true
  }
}

export const reminderNotices: MainService = {
  register({ shell }) {
    onPageMessage(shell.channels, 'show-msg', (_event, { needNoticeItem, notice }) => {
      const shown = isMac ? showSystemNotice(notice) : new MsgManager().createWindow(needNoticeItem)
      shown.catch((error: unknown) => logger.error('[reminder] the notice could not be shown', error))
    })
  },
}

/** The words come from the page: this process keeps the clock of its start. */
async function showSystemNotice({ heading, time, text }: ReminderNotice): Promise<void> {
  // The texts are arguments, never part of the script.
  const script = 'on run argv\ndisplay notification (item 2 of argv) with title (item 1 of argv)\nend run'
  await promisify(execFile)('osascript', ['-e', script, '--', heading + time, text])
}
