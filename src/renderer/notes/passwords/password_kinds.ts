import type { FormItemRule } from 'element-plus'
import storag from '../../../base/utils/storage_utils.ts'
import { type CloudReply, isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { NO_PASSWORD, notePasswordApi } from '../../shared/clients/note_password_api.ts'

/** What is typed into a dialog. */
export const emptyForm = () => ({ code: '', oldPassword: '', password: '', checkPassWord: '' })
type PasswordForm = ReturnType<typeof emptyForm>

/** Why a submission was refused; the text stands under its field, or in a notice when it has none. */
export interface Refusal {
  readonly field?: keyof PasswordForm
  readonly message: string
}

interface PasswordField {
  readonly name: keyof PasswordForm
  readonly placeholder: string
  readonly rules: (form: PasswordForm) => FormItemRule[]
}

export interface PasswordKind {
  readonly className: string
  readonly fields: readonly PasswordField[]
  /** Nothing when it was accepted. */
  readonly submit: (form: PasswordForm) => Promise<Refusal | undefined>
}

export const MAX_PASSWORD_LENGTH = 20
const WRONG_CODE = 700001

/** The reading-password dialogs. What is typed stays in the page; only a digest goes on. */
export const PASSWORD_KINDS = {
  Verify: {
    className: 'verify-pwd',
    fields: [password('password', '请输入密码')],
    submit: async (form) =>
      digest(form.password) === storag.getStorageNotePwd() ? undefined : { field: 'password', message: '密码错误' },
  },
  Set: {
    className: 'set-pwd',
    fields: [password('password', '请输入密码'), repeated('请再次输入密码', '请输入再次密码!')],
    submit: async (form) =>
      keepDigest(form, await notePasswordApi.addNoteReadPwd(storag.getUserId(), digest(form.password))),
  },
  Update: {
    className: 'update-pwd',
    fields: [
      password('oldPassword', '请输入旧密码'),
      password('password', '请输入新密码'),
      repeated('请再次输入新密码'),
    ],
    submit: async (form) => {
      const [old, next] = [digest(form.oldPassword), digest(form.password)]
      return keepDigest(form, await notePasswordApi.updateNoteReadPwd(storag.getUserId(), old, next))
    },
  },
  Forget: {
    className: 'forget-pwd',
    fields: [
      // having the code sent takes the cursor out of the field, which is no reason to complain yet
      { name: 'code', placeholder: '请输入验证码', rules: () => [{ ...required('请输入验证码'), trigger: 'submit' }] },
      password('password', '请输入新密码'),
      repeated('请再次输入新密码'),
    ],
    submit: async (form) => {
      const { code } = form
      const next = digest(form.password)
      const reply = await notePasswordApi.findNoteReadPwd(storag.getUserId(), loginMobile(), code, next)
      return reply.data.code === WRONG_CODE ? { field: 'code', message: '验证码错误' } : keepDigest(form, reply)
    },
  },
  Delete: {
    className: 'delete-pwd',
    fields: [password('password', '请输入密码进行验证', '请输入密码')],
    submit: async (form) => {
      const refusal = refusalOf(await notePasswordApi.deleteNoteReadPwd(storag.getUserId(), digest(form.password)))
      if (refusal && !(await isInCloud(''))) return refusal
      shell.send('notify_main', { event: 'remove-note_pwd' })
      storag.removeStorageNotePwd()
      return undefined
    },
  },
} satisfies Record<string, PasswordKind>

export type PasswordDialogType = keyof typeof PASSWORD_KINDS

export const loginMobile = (): string => storag.getUserInfo()?.detail.loginMobile ?? ''

/** As people are shown it: 138****0000. */
export const maskedMobile = (): string => loginMobile().replace(/(\d{3})\d{4}(\d{4})/, '$1****$2')

function password(name: keyof PasswordForm, placeholder: string, missing = placeholder): PasswordField {
  const length = { min: 4, max: MAX_PASSWORD_LENGTH, message: '密码长度4-20字符', trigger: 'blur' }
  return { name, placeholder, rules: () => [required(missing), length] }
}

function repeated(placeholder: string, missing = placeholder): PasswordField {
  const isSame = (form: PasswordForm): FormItemRule => ({
    validator: (_rule, text, done) => done(text === form.password ? undefined : new Error('两次输入密码不一致!')),
    trigger: 'blur',
  })
  return { name: 'checkPassWord', placeholder, rules: (form) => [required(missing), isSame(form)] }
}

const required = (message: string): FormItemRule => ({ required: true, message, trigger: 'blur' })

const digest = (text: string): string => shell.md5Encrypt(text)

async function keepDigest(form: PasswordForm, reply: CloudReply): Promise<Refusal | undefined> {
  const refusal = refusalOf(reply)
  const next = digest(form.password)
  if (refusal && !(await isInCloud(next))) return refusal
  storag.setStorageNotePwd(next)
  return undefined
}

/** An earlier try may have been accepted, and only its answer lost. */
async function isInCloud(wanted: string): Promise<boolean> {
  const reply = await notePasswordApi.getNoteReadPwd(storag.getUserId()).catch(() => undefined)
  if (reply?.data.code === NO_PASSWORD) return !wanted
  return !!reply && isCloudSuccess(reply) && reply.data.data?.readPwd === wanted
}

const refusalOf = ({ data }: CloudReply): Refusal | undefined =>
  data.code === 200 ? undefined : { message: data.message ?? '' }
