import { nextTick, onScopeDispose, reactive, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { pageStorage } from '../../../base/page_storage.ts'
import { keepLoginAccount, readLoginAccount } from '../../account/login_account.ts'
import { isReviewMode } from '../../account/review_mode.ts'
import { accountApi, isLoginAnswer } from '../../shared/clients/account_api.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { faultOf, type FieldName } from './field_rules.ts'
import { afterLogin, type LoginSettings, reportLogin } from './complete_login.ts'

const AUTOLOGIN_DELAY_MS = 1000

export function useLoginForm() {
  const route = useRoute()
  const router = useRouter()
  const userLogin = reactive({ account: '', code: '', password: '', rememberPsw: true, autologin: false })
  /** By a code that the phone receives; otherwise by password. */
  const codeLogin = ref(true)
  const agreeChecked = ref(false)
  /** What waits for the user's consent, while the dialog shows. */
  const pendingPolicyAction = ref<'account' | 'wechat'>()
  /** The password is the last login's. Whoever sits here now may sign in with it, but not read it. */
  const isRemembered = ref(false)
  const errorMsg = ref('')
  const loading = ref(false)
  /** A reviewer of the App Store sees neither registration nor WeChat. */
  const isAudit = isReviewMode()
  let autologinTimer: number | undefined

  watch(
    () => userLogin.autologin,
    (isOn) => isOn && (userLogin.rememberPsw = true),
  )
  watch(
    () => userLogin.rememberPsw,
    (isOn) => !isOn && (userLogin.autologin = false),
  )
  watch(codeLogin, () => {
    errorMsg.value = ''
    DoneMessage.close()
  })
  // a remembered password belongs to its number
  watch(
    () => userLogin.account,
    (_account, before) => {
      const last = readLoginAccount()
      if (last?.username === before && last.password === userLogin.password) userLogin.password = ''
    },
  )
  listenToPage('blurTest', () => codeLogin.value && regTest('code'))
  onScopeDispose(() => window.clearTimeout(autologinTimer))
  // the main process could not open the notes, so the window stays
  onScopeDispose(
    shell.on('login-failed', () => {
      void refuse('登录失败，服务异常')
    }),
  )
  // the login ran out before they opened; the frame says so
  onScopeDispose(shell.on('token-outdate', () => (loading.value = false)))

  function start(): void {
    const { account, password, rememberPsw } = route.query
    userLogin.account = String(account ?? '')
    userLogin.password = String(password ?? '')
    if (!account) return restore()
    userLogin.rememberPsw = rememberPsw !== 'false'
    codeLogin.value = false
    if (!password) return
    // somebody who has just bound a number: with consent, and with nothing to do with the last login
    agreeChecked.value = true
    void doPSWLogin()
  }

  /** Fills in what the last login left. */
  function restore(): void {
    const settings = pageStorage.getJson('loginSettings') as LoginSettings | undefined
    const last = readLoginAccount()
    if (!settings || !last) return
    const { rememberPsw = false, autologin = false } = settings
    userLogin.account = last.username ?? ''
    userLogin.password = rememberPsw || autologin ? (last.password ?? '') : ''
    isRemembered.value = !!userLogin.password
    userLogin.rememberPsw = rememberPsw || autologin
    userLogin.autologin = autologin
    if (!autologin) return
    codeLogin.value = false
    autologinTimer = window.setTimeout(() => void doPSWLogin(), AUTOLOGIN_DELAY_MS)
  }

  function regTest(...names: FieldName[]): boolean {
    errorMsg.value = faultOf(userLogin, names)
    return !errorMsg.value
  }

  /**
   * Nobody can go on writing in a password that he can't read, so the first key replaces all of a remembered one. Set
   * from here, it doesn't come back with an undo either.
   */
  function beforeTyping({ target }: Event): void {
    if (!isRemembered.value || !(target instanceof HTMLInputElement)) return
    target.value = ''
    userLogin.password = ''
    isRemembered.value = false
  }

  async function doPSWLogin(): Promise<void> {
    window.clearTimeout(autologinTimer)
    if (loading.value || !regTest('account', codeLogin.value ? 'code' : 'password')) return
    if (agreeChecked.value) await logIn()
    else pendingPolicyAction.value = 'account'
  }

  function openWechat(): void {
    if (agreeChecked.value) void router.push('/wechat')
    else pendingPolicyAction.value = 'wechat'
  }

  function agreePolicy(): void {
    const action = pendingPolicyAction.value
    agreeChecked.value = true
    pendingPolicyAction.value = undefined
    if (action === 'wechat') openWechat()
    else void doPSWLogin()
  }

  /** Covers the form until the main process takes the window away. */
  async function logIn(): Promise<void> {
    const { account, code, password } = userLogin
    const isByCode = codeLogin.value
    const method = isByCode ? 'email_verify_code_login' : 'email_pwd_login'
    loading.value = true
    DoneMessage.close()
    try {
      const reply = await (isByCode ? accountApi.codeLogin(account, code) : accountApi.pwd_login(account, password))
      if (isCloudSuccess(reply) && isLoginAnswer(reply.data.data)) {
        reportLogin(method)
        keepLogin(account, isByCode ? undefined : password)
        await afterLogin(reply.data.data)
        return
      }
      reportLogin(method, 'account_error')
      await refuse((!isCloudSuccess(reply) && reply.data.message) || '登录失败，服务异常')
    } catch (error) {
      shell.logger.error('[login] the login failed', error)
      reportLogin(method, 'network_error')
      await refuse('登录失败，服务异常，重新登录')
    }
  }

  /** The form answers again before the notice looks for a place beside its links. */
  async function refuse(reason: string): Promise<void> {
    loading.value = false
    await nextTick()
    DoneMessage.warning(reason)
  }

  /** After a login by code, the password of the same number stays remembered; what a hidden field holds does not count. */
  function keepLogin(username: string, typed?: string): void {
    const { rememberPsw, autologin } = userLogin
    const last = readLoginAccount()
    const password = typed ?? (last?.username === username ? last.password : undefined) ?? ''
    keepLoginAccount({ username, password: rememberPsw ? password : '' })
    pageStorage.setJson('loginSettings', { rememberPsw, autologin } satisfies LoginSettings)
  }

  return {
    userLogin,
    codeLogin,
    agreeChecked,
    pendingPolicyAction,
    isRemembered,
    errorMsg,
    loading,
    isAudit,
    start,
    regTest,
    beforeTyping,
    doPSWLogin,
    openWechat,
    agreePolicy,
  }
}
