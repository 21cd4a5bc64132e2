import { text } from 'node:stream/consumers'
import { Agent, request } from '../../base/node/http_module.ts'
import type { CoreReply, CoreRequestInput } from '../../base/page_records.ts'
import { signCoreRequest } from './core_security.ts'

/**
 * Beyond these, calls wait for each other; a sync or an export may hold one for minutes. A connection serves one call:
 * a kept one may be closed by the core in the moment of its next use, and that call would be lost.
 */
const agent = new Agent({ maxSockets: 64 })

/** Sends a page's call to the core, signed as if the page had sent it. */
export function callCore(port: number, { method, path, body }: CoreRequestInput): Promise<CoreReply> {
  return new Promise((resolve, reject) => {
    const headers = {
      'Content-Type': 'application/x-www-form-urlencoded;charset=utf-8',
      ...signCoreRequest({ method, path, body }),
    }
    const call = request({ agent, host: '127.0.0.1', port, method, path, headers }, (response) => {
      text(response).then((answer) => resolve({ status: response.statusCode ?? 0, text: answer }), reject)
    })
    call.on('error', reject)
    call.end(body)
  })
}
