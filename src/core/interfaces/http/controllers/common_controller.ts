import { Answers } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { testProxy } from '../../../platform/http/proxy_test.ts'

export class CommonController {
  /** Tries a proxy before it is saved: does the cloud answer through it? */
  static readonly testProxy = Answers<'/common/testProxy'>(
    ['type', { key: 'host', default: '' }, { key: 'port', default: '' }],
    async (sent) => ResponseUtils.success(await testProxy(sent)),
  )
}
