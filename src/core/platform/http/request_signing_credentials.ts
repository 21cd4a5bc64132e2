import config from '../../../base/config.ts'
import type { SessionScope } from '../../../base/node/session_store.ts'
import { CLI_APP_SECRET } from '../../../base/settings.ts'
import { UserContext } from '../runtime/user_context.ts'

interface SigningCredentials {
  readonly appKey: string
  /** Signed, never sent. */
  readonly appSecret: string
}

const CLI_REQUEST_SIGNING_CREDENTIALS: SigningCredentials = { appKey: 'jmq-cli', appSecret: CLI_APP_SECRET }
const DESKTOP_REQUEST_SIGNING_CREDENTIALS: SigningCredentials = {
  appKey: config.APP.APP_KEY,
  appSecret: config.APP.APP_SECRET,
}

export const resolveRequestSigningCredentials = (
  scope: SessionScope = UserContext.getInstance().sessionScope,
): SigningCredentials => (scope === 'cli' ? CLI_REQUEST_SIGNING_CREDENTIALS : DESKTOP_REQUEST_SIGNING_CREDENTIALS)
