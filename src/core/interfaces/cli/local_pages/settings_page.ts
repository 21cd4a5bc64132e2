import {
  CLI_NOTE_QUERY_RANGE_OPTIONS,
  type CliNoteQuerySettings,
  DEFAULT_CLI_NOTE_QUERY_RANGE_DAYS,
} from '../../../../base/node/cli_settings.ts'
import type { CliSession } from '../cli_session.ts'
import { escapeHtml, inScript, renderPage } from './page_frame.ts'

const RANGE_LABELS: Readonly<Record<number, string>> = {
  0: '全部数据',
  90: '最近90天',
  30: '最近30天',
  7: '最近7天',
}

const MODULES = [
  { key: 'note', sign: '笔', name: '笔记', description: '访问你的笔记内容和相关信息' },
  { key: 'schedule', sign: '程', name: '日程', description: '访问你的日程安排和待办事项' },
  { key: 'office', sign: '文', name: '文档', description: '访问 Office 中心文档及内容' },
] as const

export const renderCliWebSettingsPage = (
  token: string,
  nonce: string,
  { account }: CliSession,
  { noteQueryRangeDays, capabilities }: CliNoteQuerySettings,
): string =>
  renderPage({
    title: '访问权限设置 - 霁砚墨屏本 CLI',
    label: '霁砚墨屏本 CLI 数据访问权限',
    nonce,
    tokenHeader: 'x-strivo-settings-token',
    token,
    style: STYLE,
    content: `
<header>
<div><p class="hint">CLI 数据访问权限</p><h2>访问权限设置</h2><p class="hint">选择允许独立 CLI 访问的模块，并设置笔记数据范围。</p></div>
<div class="account"><span class="avatar" aria-hidden="true">霁</span><div><p class="hint">登录账号</p><b>${escapeHtml(masked(account))}</b></div><button id="switch">切换账号</button></div>
</header>
<h3>访问权限设置</h3>
<p class="hint">请选择允许 CLI 访问的模块，以便提供更适合你的服务。</p>
<ul role="group" aria-label="CLI 可访问模块">${MODULES.map(
      ({ key, sign, name, description }) => `
<li><span class="sign ${key}" aria-hidden="true">${sign}</span><div><b>${name}</b><p class="hint">${description}</p></div><button id="${key}" class="switch" role="switch" aria-label="切换${name}访问权限"></button></li>`,
    ).join('')}
</ul>
<h3>访问范围</h3>
<div class="range"><div><b>笔记创建时间范围</b><p class="hint">笔记未授权时保留当前选择，重新授权后继续使用。</p></div>
<select id="range" aria-label="笔记可访问时间范围">${CLI_NOTE_QUERY_RANGE_OPTIONS.map((days) => `<option value="${days}">${RANGE_LABELS[days]}</option>`).join('')}</select></div>
<p class="hint info"><span aria-hidden="true">i</span>仅访问你授权的数据。全部数据不会限制笔记创建时间；笔记开关关闭时，CLI 不会进入笔记查询和操作接口。</p>
<footer><span id="state" role="status"></span><button id="reset">恢复默认</button><button id="save" class="primary">确认授权</button></footer>
<div id="notice" role="alert" hidden></div>`,
    script: `const LABELS = ${inScript(RANGE_LABELS)}
const DEFAULT_RANGE = ${DEFAULT_CLI_NOTE_QUERY_RANGE_DAYS}
let range = ${inScript(noteQueryRangeDays)}
let allowed = ${inScript(capabilities)}
${SCRIPT}`,
  })

const masked = (account = ''): string =>
  /^\d{11}$/.test(account) ? `${account.slice(0, 3)} **** ${account.slice(7)}` : account || '未记录账号'

const STYLE = `
.card { max-width: 1000px; }
.content { padding: 32px 40px; }
header { display: flex; align-items: flex-start; justify-content: space-between; gap: 24px; }
h3 { margin: 20px 0 0; font-size: 16px; line-height: 24px; }
.account { flex: none; display: flex; align-items: center; gap: 12px; padding: 12px; border-radius: 6px; background: var(--tray); white-space: nowrap; }
ul { margin: 8px 0 0; padding: 0; list-style: none; }
li, .range { display: flex; align-items: center; gap: 12px; padding: 12px 0; border-bottom: 1px solid var(--line); }
li > div, .range > div { flex: 1; }
.sign { flex: none; display: grid; place-items: center; width: 36px; height: 36px; border-radius: 6px; color: #fff; }
.sign.note { background: #284d83; }
.sign.schedule { background: #2c6a4a; }
.sign.office { background: #7d5600; }
.switch { position: relative; flex: none; width: 44px; height: 24px; padding: 0; border: 0; border-radius: 12px; background: #84888e; }
.switch:hover { background: var(--ink-3); }
.switch::after { content: ''; position: absolute; top: 3px; left: 3px; width: 18px; height: 18px; border-radius: 50%; background: #fff; }
.switch[aria-checked=true] { background: var(--accent); }
.switch[aria-checked=true]::after { left: 23px; }
.switch:disabled { opacity: .5; }
select { height: 36px; min-width: 128px; padding: 0 8px; border: 1px solid var(--line-control); border-radius: 6px; background: var(--paper); }
select:disabled { background: var(--tray); color: var(--ink-4); }
.info { display: flex; gap: 8px; margin-top: 12px; }
.info span { flex: none; display: grid; place-items: center; width: 18px; height: 18px; margin-top: 1px; border-radius: 50%; background: var(--accent-soft); color: var(--accent); font-weight: 600; }
footer { display: flex; align-items: center; gap: 12px; margin-top: 20px; }
#state { flex: 1; color: var(--ink-3); }
#state.good { color: var(--good); }
#notice { position: fixed; left: 50%; bottom: 32px; transform: translateX(-50%); padding: 10px 20px; border-radius: 6px; background: var(--seal); color: #fff; }
#notice.good { background: var(--good); }
@media (max-width: 820px) {
  .card { flex-direction: column; }
  .brand { width: 100%; padding: 24px; }
  .brand .rule { margin: 12px 0 0; }
  .brand img { display: none; }
  .content { padding: 24px; }
  header { flex-direction: column; }
}
`

const SCRIPT = String.raw`
const KINDS = ['note', 'schedule', 'office']
let changes = 0, isFinished = false, noticeTimer

const setState = (text, isGood = false) => {
  $('state').textContent = text
  $('state').classList.toggle('good', isGood)
}
const notify = (text, isGood = false) => {
  $('notice').textContent = text
  $('notice').classList.toggle('good', isGood)
  $('notice').hidden = false
  clearTimeout(noticeTimer)
  noticeTimer = setTimeout(() => { $('notice').hidden = true }, 3200)
}
const render = () => {
  for (const kind of KINDS) $(kind).setAttribute('aria-checked', allowed[kind])
  $('range').value = range
  $('range').disabled = !allowed.note
  setState('当前范围：' + (LABELS[range] || '全部数据'))
}
const change = (act) => {
  changes++
  act()
  render()
}
for (const kind of KINDS) $(kind).onclick = () => change(() => { allowed = { ...allowed, [kind]: !allowed[kind] } })
$('range').onchange = () => change(() => { range = Number($('range').value) })
$('reset').onclick = () => change(() => {
  range = DEFAULT_RANGE
  allowed = { note: true, schedule: true, office: true }
})

$('save').onclick = async () => {
  const sentAt = changes
  $('save').disabled = true
  $('save').textContent = '保存中…'
  try {
    const { settings } = await call('/api/settings', { noteQueryRangeDays: range, capabilities: allowed })
    const isCurrent = changes === sentAt
    if (isCurrent) {
      range = settings.noteQueryRangeDays
      allowed = settings.capabilities
      render()
    }
    setState(isCurrent ? '已保存 · 刚刚' : '已保存 · 有未保存修改', true)
    notify('授权设置已保存', true)
  } catch (error) {
    notify(error.message || '保存失败，请稍后重试')
  }
  $('save').disabled = false
  $('save').textContent = '确认授权'
}

const controls = document.querySelectorAll('button, select')
$('switch').onclick = async () => {
  for (const control of controls) control.disabled = true
  try {
    const { loginPath } = await call('/api/switch-account')
    isFinished = true
    location.replace('.' + loginPath)
  } catch (error) {
    for (const control of controls) control.disabled = false
    render()
    notify(error.message || '无法打开账号切换页面')
  }
}
addEventListener('pagehide', () => {
  if (!isFinished) fetch('./api/close', { method: 'POST', headers, body: '{}', keepalive: true }).catch(() => {})
})
render()
`
