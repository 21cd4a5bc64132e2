import { onScopeDispose, reactive } from 'vue'
import storag from '../../../../base/utils/storage_utils.ts'
import { testMobileRules } from '../../../../base/utils/validate.ts'
import { accountApi } from '../../../shared/clients/account_api.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { answerOf, changeMobile } from '../profile.ts'

export const CODE_LENGTH = 6
const LOCK_S = 60
const WRONG_CODE = 700001
const REFUSALS: Readonly<Record<number, string>> = { 700002: '错误次数太多,请稍后重试', 700005: '该手机号已被使用' }

/** Moves the account to another number: a code to the old one, then a code to the new one. */
export function usePhoneChange(onDone: () => void) {
  const userId = storag.getUserId()
  const oldMobile = storag.getUserInfo()?.detail.loginMobile ?? ''
  const form = reactive({
    step: 'old' as 'old' | 'new',
    mobile: '',
    mobileError: '',
    code: '',
    codeError: '',
    /** Until another code can be sent. */
    secondsLeft: 0,
    isSending: false,
    isConfirming: false,
  })
  let tempToken = ''
  let timer: number | undefined
  let isClosed = false

  function checkMobile(): boolean {
    form.mobileError = testMobileRules(form.mobile) ? '' : '请输入正确的手机号'
    return !form.mobileError
  }

  function checkCode(): boolean {
    form.codeError = !form.code ? '请输入验证码' : form.code.length === CODE_LENGTH ? '' : '验证码错误'
    return !form.codeError
  }

  async function sendCode(): Promise<void> {
    const { step } = form
    if (form.isSending || (step === 'new' && !checkMobile())) return
    form.isSending = true
    const answer = await answerOf(accountApi.pushLogin(step === 'new' ? form.mobile : oldMobile))
    form.isSending = false
    if (isClosed || form.step !== step) return
    if (answer?.code !== 200) return DoneMessage.error('发送验证码失败')
    form.secondsLeft = LOCK_S
    timer = window.setInterval(() => {
      form.secondsLeft -= 1
      if (form.secondsLeft <= 0) stopCountdown()
    }, 1000)
    DoneMessage.success('验证码已发送')
  }

  function stopCountdown(): void {
    window.clearInterval(timer)
    form.secondsLeft = 0
  }

  async function confirm(): Promise<void> {
    if (form.isConfirming || [form.step === 'old' || checkMobile(), checkCode()].includes(false)) return
    form.isConfirming = true
    await (form.step === 'old' ? confirmOld() : confirmNew())
    form.isConfirming = false
  }

  async function confirmOld(): Promise<void> {
    const answer = await answerOf(accountApi.checkOldMobile(userId, oldMobile, form.code))
    if (!answer) DoneMessage.error('网络连接超时，请稍后重试')
    else if (answer.code === 200) {
      ;({ tempToken } = answer.data)
      stopCountdown()
      form.step = 'new'
      form.code = ''
    } else form.codeError = '验证码错误'
  }

  async function confirmNew(): Promise<void> {
    const { mobile } = form
    const code = (await answerOf(accountApi.updateNewMobile(userId, tempToken, mobile, form.code)))?.code
    if (code === 200 || (await isChangedTo(mobile))) {
      changeMobile(mobile)
      onDone()
    } else if (code === WRONG_CODE) form.codeError = '验证码错误'
    else DoneMessage.error((code && REFUSALS[code]) || '修改失败')
  }

  /** A change whose answer was lost holds all the same, and the cloud refuses to make it again. */
  async function isChangedTo(mobile: string): Promise<boolean> {
    const answer = await answerOf(api.getUserDetail(userId))
    return mobile !== oldMobile && answer?.code === 200 && answer.data?.detail.loginMobile === mobile
  }

  onScopeDispose(() => {
    isClosed = true
    stopCountdown()
  })
  return { form, checkMobile, sendCode, confirm }
}
