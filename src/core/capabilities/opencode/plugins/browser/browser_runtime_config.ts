import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'

const STRIVO_BROWSER_RUNTIME_PROMPT_LINES: readonly string[] = [
  '浏览器工具路由：',
  '用户要求操作网页、检查已登录网站、打开网页、点击页面按钮、填写普通表单、读取当前 Chrome 页面或复用 Chrome 登录态时，优先使用 strivo_browser_* 原生工具。',
  '浏览器交互必须先调用 strivo_browser_snapshot 获取页面结构和元素 ref，再用 strivo_browser_click / strivo_browser_type / strivo_browser_press 操作 ref；不要猜 CSS selector、XPath 或页面内部实现。',
  '打开新 tab、切换 tab 或导航 URL 时，使用 strivo_browser_open_tab / strivo_browser_select_tab / strivo_browser_navigate，并在最终回复中说明实际打开或操作的是哪个页面。',
  '提交表单、发布内容、支付、删除、发送消息、修改账号或修改权限设置等会产生外部影响的动作，必须触发 Tessary 权限确认；用户拒绝时必须停止对应动作。',
  '密码、验证码、银行卡、身份证、短信码等敏感信息禁止通过浏览器工具自动输入；遇到这类字段时要求用户在 Chrome 中手动完成。',
  '浏览器工具结果不得复述 cookie、localStorage、sessionStorage、隐藏字段值或授权 header；如果工具返回脱敏结果，只基于脱敏结果继续操作。',
]

/** `browser` is that section of the settings; only a hand edit switches it on. */
export function isStrivoBrowserToolsEnabled(browser: unknown): boolean {
  const { enabled } = fieldsOf(browser)
  return enabled === true || ['1', 'true', 'on', 'enabled', 'yes'].includes(trimText(enabled).toLowerCase())
}

export const buildStrivoBrowserRuntimePromptLines = (browser: unknown): readonly string[] =>
  isStrivoBrowserToolsEnabled(browser) ? STRIVO_BROWSER_RUNTIME_PROMPT_LINES : []
