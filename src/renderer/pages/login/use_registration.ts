/*
 * Sends a typed account, code and password to the cloud, along with the WeChat identity from the
 * query, and then leads back to the login page. registerNew checks the fields and the consent
 * before doRegister makes the request. A successful reply flips isRegister and starts a countdown
 * that ends in goToLogin, which the page can also call earlier. Field faults land in errorMsg,
 * while refusals and network failures appear as notices.
 */
import { onScopeDispose, reactive, ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { accountApi } from '../../shared/clients/account_api.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { listenToPage } from '../../shared/listen_to_page.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { faultOf, type FieldName } from './field_rules.ts'

const SHOWN_S = 3

/** Makes an account, or ties a phone number to the WeChat identity that the route names. */
export function useRegistration() {
  const { openId, loginType, userName } = useRoute().query
  const router = useRouter()
  const registerInfo = reactive({
    account: '',
    code: '',
    password: '',
    userName: String(userName ?? ''),
    loginType: String(loginType ?? ''),
    openId: String(openId ?? ''),
  })
  const isBinding = registerInfo.loginType === 'weixin'
  /** False once the account is there. */
  const isRegister = ref(true)
  const agreeChecked = ref(false)
  const showPolicyDialog = ref(false)
  const errorMsg = ref('')
  const isSending = ref(false)
  const number = ref(SHOWN_S)
  let countdown: number | undefined
  // A reply can arrive after the scope is gone. Without this flag showSuccess would then start an
  // interval that no cleanup clears, and it would pull the user to the login page from elsewhere.
  let isLeft = false

  listenToPage('blurTest', () => regTest('code'))
  onScopeDispose(() => {
    isLeft = true
    window.clearInterval(countdown)
  })

  function regTest(...names: FieldName[]): boolean {
    errorMsg.value = faultOf(registerInfo, names)
    return !errorMsg.value
  }

  async function registerNew(): Promise<void> {
    if (isSending.value || !regTest('account', 'code', 'password')) return
    if (agreeChecked.value) await doRegister()
    else showPolicyDialog.value = true
  }

  // Records the consent without submitting; the next registerNew then passes on to doRegister.
  function agreePolicy(): void {
    agreeChecked.value = true
    showPolicyDialog.value = false
  }

  async function doRegister(): Promise<void> {
    const { account, code, password } = registerInfo
    isSending.value = true
    DoneMessage.close()
    try {
      const reply = await accountApi.register(
        account,
        code,
        password,
        registerInfo.openId,
        registerInfo.loginType,
        registerInfo.userName,
      )
      if (isCloudSuccess(reply)) showSuccess()
      else DoneMessage.warning(`注册失败，${reply.data.message || '服务异常'}`)
    } catch (error) {
      shell.logger.error('[login] the registration failed', error)
      DoneMessage.error('注册失败，网络异常')
    } finally {
      isSending.value = false
    }
  }

  function showSuccess(): void {
    if (isLeft) return
    isRegister.value = false
    // Counts 3, 2, 1 and leaves on the third tick, when number reaches 0.
    countdown = window.setInterval(() => {
      number.value -= 1
      if (number.value <= 0) goToLogin()
    }, 1000)
  }

  /** Whoever came from WeChat is signed in there with what was typed here. */
  function goToLogin(): void {
    // Leaving before the countdown ends must stop it, or a later tick would navigate a second
    // time.
    window.clearInterval(countdown)
    const { account, password } = registerInfo
    void router.replace({ path: '/login', query: isBinding ? { account, password } : { account } })
  }

  return {
    registerInfo,
    isBinding,
    isRegister,
    agreeChecked,
    showPolicyDialog,
    errorMsg,
    isSending,
    number,
    regTest,
    registerNew,
    agreePolicy,
    goToLogin,
  }
}
