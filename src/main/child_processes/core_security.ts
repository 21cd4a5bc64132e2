/** The pair that proves a request to the running core comes from one of our pages. It exists as long as that core. */
import {
  type CoreSessionSecurity,
  type RequestToSign,
  makeCoreSessionSecurity,
  signRequest,
} from '../../base/node/core_request_signature.ts'
import type { CoreRequestSignature } from '../../base/page_records.ts'

let current: CoreSessionSecurity | undefined

export function refreshCoreSessionSecurity(): CoreSessionSecurity {
  return (current = makeCoreSessionSecurity())
}

export function clearCoreSessionSecurity(): void {
  current = undefined
}

export function signCoreRequest(input: RequestToSign): CoreRequestSignature {
  if (!current) throw new Error('core session security not initialized')
  return signRequest(current, input)
}
