import { onScopeDispose } from 'vue'
import { errorMessage } from '../../../../base/error_message.ts'
import { isMentraVidiEnabled } from '../../../shared/mentra_vidi_feature.ts'
import { openAssistant } from './assistant_entry.ts'

/**
 * Links this window with the notebook and WeChat as long as somebody is signed in, whichever view is open. Nothing of it loads
 * before the assistant is switched on.
 */
export function useNotebookLink(): void {
  let link: Promise<() => void> | undefined
  let isGone = false
  const start = () => {
    link ??= startNotebookLink()
    link.catch((error: unknown) => shell.logger.error('[mentra] no notebook link', errorMessage(error)))
  }
  // Once started, the link follows the switch by itself.
  const stopWatching = shell.on('mentra-vidi-feature-config-changed', (_event, { enabled }) => {
    if (enabled) start()
  })
  if (isMentraVidiEnabled()) start()
  onScopeDispose(() => {
    isGone = true
    stopWatching()
    void link?.then((stop) => stop())
  })

  async function startNotebookLink(): Promise<() => void> {
    const [{ startNotebookQuestions }, { startWechatReplies }, { startUnseenAsks }] = await Promise.all([
      import('../../../assistant/notebook_link/notebook_questions.ts'),
      import('../../../assistant/wechat/wechat_replies.ts'),
      import('../../../assistant/asks/unseen_asks.ts'),
    ])
    if (isGone) return () => undefined
    const stops = [startNotebookQuestions(), startWechatReplies(), startUnseenAsks(() => void openAssistant())]
    return () => stops.forEach((stop) => stop())
  }
}
