/** The maker's built-in models. The agent server reaches them through a proxy in the core. */
import { randomBytes } from 'node:crypto'
import type { Modality } from './model_utils.ts'

export const BUILTIN_RUNTIME_PROVIDER_ID = 'builtin_sse'
export const BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL = 'http://127.0.0.1:1/v1'
export const BUILTIN_RUNTIME_INPUT_MODALITIES: readonly Modality[] = ['text', 'image']

/** The provider's API key, new in every core. It arrives at the proxy as `Authorization: Bearer`. */
export const BUILTIN_RUNTIME_PROXY_SECRET = randomBytes(24).toString('hex')

/**
 * Starts the proxy when needed and answers its address; with `deferProxy` it answers the placeholder at once. With
 * `wechatRemote` it is the address for the WeChat bridge.
 */
export type BuiltinBaseUrlResolver = (options: {
  readonly deferProxy?: boolean
  readonly wechatRemote?: boolean
}) => Promise<string> | string
