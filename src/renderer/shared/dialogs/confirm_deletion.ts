import { ElMessageBox } from 'element-plus'
import { h } from 'vue'
import './dialogs.css'

interface DeletionQuestion {
  readonly title: string
  readonly question: string
  readonly hint?: string
  /** The word on the button that does it. */
  readonly action: string
  readonly refusal?: string
  /** Red, because it cannot be undone. */
  readonly isForGood?: boolean
}

/** Asks before something is deleted or replaced. A click outside the dialog answers nothing. */
export async function confirmDeletion(asked: DeletionQuestion): Promise<boolean> {
  const { title, question, hint, action, refusal = '取消', isForGood = false } = asked
  const icon = h('i', { class: ['iconfont icon-warning', { 'is-mild': !isForGood }] })
  const message = h('div', [h('p', [icon, question]), hint && h('p', { class: 'ai-delete__hint' }, hint)])
  try {
    await ElMessageBox({
      title,
      message,
      customClass: 'ai-delete ai-confirm no-drag',
      center: true,
      showClose: false,
      closeOnClickModal: false,
      showCancelButton: true,
      cancelButtonText: refusal,
      confirmButtonText: action,
      confirmButtonType: isForGood ? 'danger' : 'primary',
    })
    return true
  } catch {
    return false // cancelled
  }
}
