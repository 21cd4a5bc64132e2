/** The calls by which the settings reach the messaging channels and the service behind WeChat. */
import type { RemoteControlConfig, RemoteProvider } from '../../../base/assistant/remote_control.ts'
import { requestCore } from './opencode_bridge.ts'

type Section<P extends RemoteProvider> = Partial<RemoteControlConfig[P]>

export const fetchRemoteConfig = (provider: RemoteProvider) => requestCore('GET /remote/:provider/config', { provider })
export const storeRemoteConfig = <P extends RemoteProvider>(provider: P, config: Section<P>) =>
  requestCore('POST /remote/:provider/config', { provider, ...config })
export const clearRemoteConfig = (provider: RemoteProvider) =>
  requestCore('DELETE /remote/:provider/config', { provider })
/** Tries the connection with settings that are not saved yet. */
export const testRemoteConfig = <P extends RemoteProvider>(provider: P, config: Section<P>) =>
  requestCore('POST /remote/:provider/test', { provider, ...config })
export const fetchRemoteStatus = (provider: RemoteProvider) => requestCore('GET /remote/:provider/status', { provider })

export const fetchWechatRuntimeStatus = () => requestCore('GET /wechat/runtime/status')
export const requestWechatBindingCheck = () => requestCore('POST /wechat/runtime/validate-binding')
export const requestWechatRuntimeStart = () => requestCore('POST /wechat/runtime/start')
export const requestWechatRuntimeStop = () => requestCore('POST /wechat/runtime/stop')
export const requestWechatQrcode = () => requestCore('POST /wechat/runtime/create-qrcode')
export const pollWechatQrcode = (qrcode: string) => requestCore('POST /wechat/runtime/check-qrcode', { qrcode })
