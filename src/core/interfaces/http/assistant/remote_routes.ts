/*
 * Connects the remote-control routes to the functions of the remote control service. A route with
 * a `:provider` segment first passes the request through `providerOf`, so the service is called
 * with one of the four listed names. The `/wechat/runtime` routes carry no such segment, and
 * except for the QR code check, which picks `qrcode` out of the body, they name the service
 * function directly.
 */
import type { RemoteControlRoutes, RemoteProvider } from '../../../../base/assistant/remote_control.ts'
import {
  checkWechatLoginQrcodeService,
  clearRemoteConfig,
  createWechatLoginQrcodeService,
  getRemoteConfig,
  getRemoteStatus,
  getWechatRuntimeStatusView,
  saveRemoteConfig,
  startWechatRuntimeService,
  stopWechatRuntimeService,
  testRemoteProviderConnection,
  validateWechatBindingOnOpenView,
} from '../../../capabilities/wechat/remote_control_service.ts'
import type { AssistantHandlers, AssistantRequest } from './assistant_handler.ts'

const PROVIDERS: readonly RemoteProvider[] = ['feishu', 'qq', 'dingtalk', 'wechat']

/**
 * Narrows the path segment to a `RemoteProvider` without a cast, by returning the list's own
 * element: `qq` is found, while `QQ` throws before the service is called.
 */
function providerOf({ path }: AssistantRequest): RemoteProvider {
  const provider = PROVIDERS.find((one) => one === path.provider)
  if (!provider) throw new Error('provider 不合法')
  return provider
}

export const REMOTE_ROUTES = {
  'GET /remote/:provider/config': (request) => getRemoteConfig(providerOf(request)),
  'POST /remote/:provider/config': (request) => saveRemoteConfig(providerOf(request), request.body),
  'DELETE /remote/:provider/config': (request) => clearRemoteConfig(providerOf(request)),
  'POST /remote/:provider/test': (request) => testRemoteProviderConnection(providerOf(request), request.body),
  'GET /remote/:provider/status': (request) => getRemoteStatus(providerOf(request)),
  'GET /wechat/runtime/status': getWechatRuntimeStatusView,
  'POST /wechat/runtime/validate-binding': validateWechatBindingOnOpenView,
  'POST /wechat/runtime/start': startWechatRuntimeService,
  'POST /wechat/runtime/stop': stopWechatRuntimeService,
  'POST /wechat/runtime/create-qrcode': createWechatLoginQrcodeService,
  'POST /wechat/runtime/check-qrcode': ({ body }) => checkWechatLoginQrcodeService(body.qrcode),
} satisfies Pick<AssistantHandlers, keyof RemoteControlRoutes>
