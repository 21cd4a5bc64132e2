import { ElMessageBox } from 'element-plus'
import { h, watch } from 'vue'
import { FIRST_BUTTON } from '../field_focus.ts'
import './dialogs.css'

interface DeletionQuestion {
  readonly title: string
  readonly question: string
  readonly hint?: string
  /** The word on the button that does it. */
  readonly action: string
  readonly refusal?: string
  /** It cannot be undone: the button is red, and Enter refuses. */
  readonly isForGood?: boolean
  /** What takes a while: until it is done the dialog stays, and its button turns. */
  readonly act?: () => Promise<void>
  /** Reactive. Once it is true nothing is left to ask: the dialog goes, and the answer is yes. */
  readonly isSettled?: () => boolean
}

/** Asks before something is deleted or replaced. A click outside the dialog answers nothing. */
export async function confirmDeletion(asked: DeletionQuestion): Promise<boolean> {
  const { title, question, hint, action, refusal = '取消', isForGood = false, act, isSettled } = asked
  const icon = h('i', { class: ['iconfont icon-warning', { 'is-mild': !isForGood }] })
  const text = h('div', [h('p', [icon, question]), hint && h('p', { class: 'ai-delete__hint' }, hint)])
  let agree: (() => void) | undefined
  const stopWatching = isSettled && watch(isSettled, (settled) => settled && agree?.())
  try {
    await ElMessageBox({
      title,
      message({ confirm }) {
        agree = confirm
        return text
      },
      customClass: 'ai-delete ai-confirm no-drag',
      center: true,
      showClose: false,
      closeOnClickModal: false,
      showCancelButton: true,
      cancelButtonText: refusal,
      cancelButtonClass: isForGood ? FIRST_BUTTON : '',
      confirmButtonText: action,
      confirmButtonType: isForGood ? 'danger' : 'primary',
      beforeClose(choice, box, close) {
        if (box.confirmButtonLoading) return
        if (choice !== 'confirm' || !act) return close()
        box.confirmButtonLoading = true
        void act().finally(() => {
          box.action = choice // another one may have been tried
          close()
        })
      },
    })
    return true
  } catch {
    return false // cancelled
  } finally {
    stopWatching?.()
  }
}
