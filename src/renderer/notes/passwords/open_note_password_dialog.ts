import { createApp, h, ref } from 'vue'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import PasswordDialog from './password_dialog.vue'
import { maskedMobile, type PasswordDialogType } from './password_kinds.ts'

interface NotePasswordDialogOptions {
  readonly type: PasswordDialogType
  readonly title: string
  readonly description?: string
  readonly onCancel?: () => void
  /** After an accepted submission; the dialog closes when this has settled. */
  readonly onConfirm?: () => unknown
  /** After each submission; nobody waits for it. */
  readonly onResult?: (isAccepted: boolean) => unknown
}

interface NotePasswordDialog {
  showLoading(): void
  hideLoading(): void
}

/** Opens a reading-password dialog over the page, whichever it is. */
export function openNotePasswordDialog(options: NotePasswordDialogOptions): NotePasswordDialog {
  const { type, title, description, onCancel, onConfirm, onResult } = options
  const loading = ref(false)
  const host = document.body.appendChild(document.createElement('div'))

  const confirm = async () => {
    try {
      await onConfirm?.()
    } finally {
      close()
    }
  }
  const app = createApp(() =>
    h(PasswordDialog, {
      type,
      title,
      description,
      loading: loading.value,
      onCancel: () => {
        close()
        onCancel?.()
      },
      onConfirm: () => void confirm(),
      onResult: (isAccepted: boolean) => void onResult?.(isAccepted),
      onForgotten: () => {
        close() // nothing has been confirmed
        openForgottenPassword()
      },
    }),
  )
  app.use(svgIconPlugin).mount(host)

  function close() {
    app.unmount()
    host.remove()
  }
  return { showLoading: () => void (loading.value = true), hideLoading: () => void (loading.value = false) }
}

/** Sets a new reading password after a code to the account's phone; `onFound` when there is one. */
export function openForgottenPassword(onFound?: () => void): void {
  openNotePasswordDialog({
    type: 'Forget',
    title: '忘记笔记阅读密码',
    description: `为了验证您的身份，我们会向您的账号${maskedMobile()}发送验证码。`,
    onResult: (isAccepted) => {
      if (!isAccepted) return
      DoneMessage.success('阅读密码找回成功')
      onFound?.()
    },
  })
}
