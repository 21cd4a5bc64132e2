import { createHash } from 'node:crypto'
import { OUTSIDE_HOSTS } from '../../base/config.ts'
import { resolveProfile } from '../../base/env_profiles.ts'
import { ANALYTICS } from '../../base/settings.ts'
import { WECHAT_FRAME_SCRIPT, WECHAT_WIDGET_PATH } from '../../base/wechat_frame_script.ts'
import type { PagePolicies } from '../shell/content_policy.ts'
import { SYNC_URL } from '../shell/page_link.ts'

/** `startPage` loads it. Its entry script loads the rest of it from the same host. */
const COLLECTOR = ANALYTICS.host ? [`https://${ANALYTICS.host}`] : []

/** A frame from a data address inherits the policy of its page. */
const WECHAT_FRAME = [
  `'sha256-${createHash('sha256').update(WECHAT_FRAME_SCRIPT).digest('base64')}'`,
  OUTSIDE_HOSTS.weixinWidget + WECHAT_WIDGET_PATH,
]

/**
 * What a page needs beyond the policy of every page (shell/content_policy.ts), and no more than that: never
 * scripts that are 'unsafe-inline' or 'unsafe-eval'. What the policy refuses stands in the log as an error of the page.
 */
export const PAGE_POLICIES: PagePolicies = {
  // documents are other people's; the decoders of their pictures are compiled when one is needed
  'pdf-viewer.html': {
    'default-src': ["'self'"],
    'script-src': ["'wasm-unsafe-eval'"],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:', 'blob:'],
    'font-src': ["'self'", 'data:'],
    'connect-src': ["'self'", SYNC_URL],
  },
  '*': { 'script-src': COLLECTOR },
  'login.html': { 'script-src': WECHAT_FRAME },
  // books name what they like; only the store's texts come from the network
  'reader.html': {
    'default-src': ["'self'"],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:', 'blob:'],
    'font-src': ["'self'", 'data:'],
    'connect-src': ["'self'", SYNC_URL, new URL(resolveProfile().BASE_API_URL3).origin],
  },
}
