import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { testProxy } from '../../../platform/http/proxy_test.ts'

export class CommonController {
  /** Tells the proxy settings page whether the cloud answers through the proxy that the user has typed in. */
  static readonly testProxy = Answers<'/common/testProxy'>(
    ['type', { key: 'host', default: '' }, { key: 'port', default: '' }],
    async (sent) => ResponseUtils.success(await testProxy(sent)),
  )
}
