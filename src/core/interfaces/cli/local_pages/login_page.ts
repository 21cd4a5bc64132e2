import config from '../../../../base/config.ts'
import type { CliSession } from '../cli_session.ts'
import { escapeHtml, inScript, renderPage } from './page_frame.ts'
import { toCliLoginAccountView } from './sign_in_calls.ts'

/** `expiresAt` is when the server closes if nobody signs in. */
export function renderCliWebLoginPage(
  token: string,
  nonce: string,
  session: CliSession | null,
  expiresAt: number | null,
): string {
  const { USER_AGREEMENT_URL, POLICY_AGREEMENT_URL } = config.AI_CONFIG
  const link = (address: string, name: string) =>
    `<a href="${escapeHtml(address)}" target="_blank" rel="noreferrer">${name}</a>`
  return renderPage({
    title: '登录 - 霁砚墨屏本 CLI',
    label: '霁砚墨屏本 CLI 登录',
    nonce,
    tokenHeader: 'x-strivo-login-token',
    token,
    style: STYLE,
    content: `
<form id="login" novalidate>
<h2>欢迎登录霁砚账号</h2>
<p class="hint">请使用墨屏本绑定的账号登录</p>
<div class="tabs" role="group" aria-label="登录方式">
<button type="button" id="code-tab" aria-pressed="true">验证码登录</button>
<button type="button" id="password-tab" aria-pressed="false">密码登录</button>
</div>
<p id="deadline" class="hint"></p>
<input id="account" type="text" inputmode="numeric" maxlength="11" placeholder="请输入手机号" aria-label="手机号" autocomplete="username">
<div id="code-field" class="code">
<input id="code" type="text" inputmode="numeric" maxlength="6" placeholder="请输入验证码" aria-label="验证码" autocomplete="one-time-code">
<button type="button" id="get-code">获取验证码</button>
</div>
<input id="password" type="password" maxlength="16" placeholder="请输入密码" aria-label="密码" autocomplete="current-password" hidden>
<label class="consent"><input id="agreed" type="checkbox"><span>我已阅读并同意 ${link(USER_AGREEMENT_URL, '《用户协议》')} 和 ${link(POLICY_AGREEMENT_URL, '《隐私政策》')}</span></label>
<button id="submit" class="primary">登录</button>
<p id="login-message" class="message" role="status"></p>
</form>
<div id="account-view" hidden>
<h2>已登录</h2>
<p class="hint">当前服务将访问你已授权的霁砚智能墨屏本数据</p>
<div class="account"><span class="avatar" aria-hidden="true">墨</span><div><p><span class="hint">登录账号</span> <b id="mobile">-</b></p><p></p></div></div>
<div class="buttons"><button type="button" id="switch">切换账号</button><button type="button" id="complete" class="primary">完成</button></div>
<p id="account-message" class="message" role="status"></p>
</div>
<div id="timeout" class="end" hidden>
<span class="mark">!</span><h2>登录页面已超时</h2>
<p>15 分钟内未完成登录，本机登录服务已关闭。<br>请重新运行 <b>strivo-cli --login-browser</b> 打开新的本机登录页面。</p>
</div>
<div id="done" class="end" hidden>
<span class="mark good">✓</span><h2>登录设置已完成</h2>
<p>临时登录服务已经关闭。<br>现在可以关闭此页面并继续使用 CLI。</p>
</div>`,
    script: `let account = ${inScript(toCliLoginAccountView(session))}
let expiresAt = ${inScript(expiresAt)}
${SCRIPT}`,
  })
}

const STYLE = `
.content { min-height: 460px; display: flex; flex-direction: column; justify-content: center; }
form, #account-view { width: 100%; max-width: 360px; margin: 0 auto; }
.tabs { display: flex; gap: 24px; margin: 20px 0 8px; border-bottom: 1px solid var(--line); }
.tabs button { height: 36px; padding: 0; border: 0; border-bottom: 2px solid transparent; border-radius: 0; background: none; color: var(--ink-3); }
.tabs button[aria-pressed=true] { border-color: var(--accent); color: var(--ink-1); font-weight: 600; }
#deadline { min-height: 20px; margin-bottom: 8px; }
form > input, .code { width: 100%; height: 40px; margin-bottom: 12px; }
form > input, .code input { padding: 0 12px; border: 1px solid var(--line-control); border-radius: 6px; background: var(--paper); }
.code { display: flex; gap: 8px; }
.code input { flex: 1; min-width: 0; }
.code button { flex: none; height: 40px; min-width: 112px; color: var(--accent); }
.code button:disabled { color: var(--ink-4); }
input::placeholder { color: var(--ink-hint); opacity: 1; }
input::-webkit-credentials-auto-fill-button { display: none !important; visibility: hidden; width: 0; margin: 0; }
.consent { display: flex; gap: 8px; margin: 4px 0 16px; color: var(--ink-2); font-size: 13px; }
.consent input { flex: none; width: 16px; height: 16px; margin: 3px 0 0; accent-color: var(--accent); }
#submit { width: 100%; height: 40px; }
.message { min-height: 22px; margin-top: 8px; color: var(--seal); }
.message.good { color: var(--good); }
.account { display: flex; align-items: center; gap: 16px; margin: 24px 0; padding: 20px; border-radius: 6px; background: var(--tray); }
.account b { margin-left: 8px; }
.buttons { display: flex; gap: 12px; }
.buttons button { flex: 1; height: 40px; }
.end { text-align: center; color: var(--ink-2); }
.end h2 { margin: 16px 0 8px; color: var(--ink-1); }
.end .mark { display: inline-grid; place-items: center; width: 56px; height: 56px; border-radius: 50%; background: #f7e6e3; color: var(--seal); font-size: 28px; }
.end .mark.good { background: #e2efe8; color: var(--good); }
@media (max-width: 760px) {
  .card { flex-direction: column; }
  .brand { width: 100%; padding: 24px; }
  .brand .rule { margin: 12px 0 0; }
  .brand img { display: none; }
  .content { padding: 32px 24px; }
}
`

const SCRIPT = String.raw`
const VIEWS = ['login', 'account-view', 'timeout', 'done']
const show = (name) => { for (const view of VIEWS) $(view).hidden = view !== name }
const say = (id, text, isGood = false) => {
  $(id).textContent = text
  $(id).classList.toggle('good', isGood)
}
let countdown, codeCountdown, isByCode = true

const showAccount = () => {
  clearInterval(countdown)
  const mobile = account.account
  $('mobile').textContent = /^\d{11}$/.test(mobile) ? mobile.slice(0, 3) + ' **** ' + mobile.slice(7) : mobile || '未记录（旧版会话）'
  say('account-message', '')
  show('account-view')
}
const count = () => {
  const seconds = Math.ceil(Math.max(0, expiresAt - Date.now()) / 1000)
  if (seconds === 0) {
    clearInterval(countdown)
    stopCodeCountdown()
    return show('timeout')
  }
  const rest = String(seconds % 60).padStart(2, '0')
  $('deadline').textContent = '请在 ' + Math.floor(seconds / 60) + ':' + rest + ' 内完成登录，超时后需重新打开登录页面。'
}
const startCountdown = () => {
  clearInterval(countdown)
  $('deadline').textContent = ''
  if (!expiresAt) return
  countdown = setInterval(count, 1000)
  count()
}
const stopCodeCountdown = () => {
  clearInterval(codeCountdown)
  $('get-code').disabled = false
  $('get-code').textContent = '获取验证码'
}
const chooseTab = (byCode) => {
  isByCode = byCode
  $('code-tab').setAttribute('aria-pressed', byCode)
  $('password-tab').setAttribute('aria-pressed', !byCode)
  $('code-field').hidden = !byCode
  $('password').hidden = byCode
  say('login-message', '')
}
$('code-tab').onclick = () => chooseTab(true)
$('password-tab').onclick = () => chooseTab(false)
for (const id of ['account', 'code']) $(id).oninput = () => { $(id).value = $(id).value.replace(/\D/g, '') }

const isMobile = () => /^\d{11}$/.test($('account').value)
$('get-code').onclick = async () => {
  say('login-message', '')
  if (!isMobile()) return say('login-message', '请输入正确的 11 位手机号')
  $('get-code').disabled = true
  try {
    await call('/api/request-code', { account: $('account').value })
    say('login-message', '验证码已发送，请注意查收', true)
    let left = 60
    const tick = () => {
      if (left === 0) return stopCodeCountdown()
      $('get-code').textContent = left + ' 秒后重试'
      left--
    }
    clearInterval(codeCountdown)
    codeCountdown = setInterval(tick, 1000)
    tick()
  } catch (error) {
    stopCodeCountdown()
    say('login-message', error.message || '验证码发送失败，请稍后重试')
  }
}

const fault = () => {
  if (!isMobile()) return '请输入正确的 11 位手机号'
  if (isByCode && !/^\d{6}$/.test($('code').value.trim())) return '请输入 6 位验证码'
  const { length } = $('password').value
  if (!isByCode && (length < 6 || length > 16)) return '请输入 6-16 位密码'
  return $('agreed').checked ? '' : '请先阅读并同意用户协议和隐私政策'
}
$('login').onsubmit = async (event) => {
  event.preventDefault()
  if ($('submit').disabled) return
  const complaint = fault()
  if (complaint) return say('login-message', complaint)
  $('submit').disabled = true
  $('submit').textContent = '登录中…'
  say('login-message', '')
  try {
    const mobile = $('account').value
    const answer = isByCode
      ? await call('/api/code-login', { account: mobile, code: $('code').value.trim() })
      : await call('/api/login', { account: mobile, password: $('password').value })
    account = answer.account
    expiresAt = null
    $('code').value = $('password').value = ''
    showAccount()
  } catch (error) {
    say('login-message', error.message || '登录失败，请稍后重试')
  }
  $('submit').disabled = false
  $('submit').textContent = '登录'
}

$('switch').onclick = async () => {
  $('switch').disabled = true
  say('account-message', '')
  try {
    const answer = await call('/api/switch-account')
    account = null
    expiresAt = answer.loginExpiresAt
    stopCodeCountdown()
    $('login').reset()
    chooseTab(true)
    show('login')
    startCountdown()
    $('account').focus()
  } catch (error) {
    say('account-message', error.message || '切换失败')
  }
  $('switch').disabled = false
}
$('complete').onclick = async () => {
  $('complete').disabled = true
  try {
    await call('/api/complete')
    show('done')
    setTimeout(() => window.close(), 500)
  } catch (error) {
    say('account-message', error.message || '关闭服务失败')
    $('complete').disabled = false
  }
}

addEventListener('pagehide', () => {
  fetch('./api/leave', { method: 'POST', headers, body: '{}', keepalive: true }).catch(() => {})
})
if (account) showAccount()
else startCountdown()
`
