/** What of a page may reach the model, and how risky an action on it is. */
import { fieldsOf } from '../../../../../base/is_record.ts'
import { trimText } from '../../common/text_utils.ts'

export const STRIVO_BROWSER_STATUS_TOOL = 'strivo_browser_status'

export const BROWSER_EXTERNAL_EFFECTS = [
  'submit-form',
  'publish',
  'pay',
  'delete',
  'send-message',
  'change-account',
  'change-permission',
] as const

const NAVIGATION_TOOL = /^strivo_browser_(?:open_tab|close_tab|select_tab|navigate)$/
const SENSITIVE_AUTOCOMPLETE =
  /(?:^|\s)(?:current-password|new-password|one-time-code|cc-number|cc-csc|cc-exp|tel|bday|sex)(?:\s|$)/i
const SENSITIVE_NAME = /密码|验证码|银行卡|身份证|password|verification|passcode|card/i

/** Whether a browser tool only reads, leads elsewhere, or changes something outside. */
export function classifyBrowserActionRisk(toolName: string, { effect }: { effect?: unknown } = {}) {
  if (BROWSER_EXTERNAL_EFFECTS.some((external) => external === effect)) return 'external_effect'
  return NAVIGATION_TOOL.test(toolName) ? 'navigation' : 'readonly'
}

/** Without login, query and fragment; the empty text for anything but a web address. */
export function sanitizeBrowserUrl(address: unknown): string {
  const url = URL.parse(trimText(address, 2000))
  return url && /^https?:$/.test(url.protocol) ? url.origin + url.pathname : ''
}

export function isSensitiveBrowserElement(element: unknown): boolean {
  const { sensitive, inputType, autocomplete, name } = fieldsOf(element)
  if (sensitive === true || trimText(inputType, 80).toLowerCase() === 'password') return true
  return SENSITIVE_AUTOCOMPLETE.test(trimText(autocomplete, 120)) || SENSITIVE_NAME.test(trimText(name, 200))
}

export function sanitizeBrowserSnapshot(snapshot: unknown) {
  const { title, url, snapshotVersion, elements } = fieldsOf(snapshot)
  return {
    title: trimText(title, 300),
    url: sanitizeBrowserUrl(url),
    snapshotVersion: trimText(snapshotVersion, 120),
    elements: (Array.isArray(elements) ? elements.map(fieldsOf) : [])
      .map((element) => ({
        ref: trimText(element.ref, 80),
        role: trimText(element.role, 80),
        name: trimText(element.name, 300),
        text: trimText(element.text, 1000),
        inputType: trimText(element.inputType, 80),
        autocomplete: trimText(element.autocomplete, 120),
        disabled: element.disabled === true,
        ...(isSensitiveBrowserElement(element) ? { sensitive: true } : {}),
      }))
      .filter((element) => element.ref),
  }
}
