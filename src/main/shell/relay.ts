import type { Served, ServedRequest } from './served.ts'

/** Belong to the browser's own connection, or tell the cloud about a page that it need not know. */
const DROPPED_FROM_REQUEST = /^(host|origin|referer|connection|content-length|accept-encoding|sec-.*)$/i
const DROPPED_FROM_ANSWER = /^(access-control-.*|content-encoding|content-length|transfer-encoding|connection)$/i

/**
 * Answers for a cloud host that sends no CORS headers: the main process makes the page's request itself. `send` is
 * a `fetch` that goes the program's way out.
 */
export function relayWith(send: typeof fetch): (request: ServedRequest) => Promise<Served> {
  return async ({ url, method, headers, body }) => {
    const kept = Object.entries(headers).filter(([name]) => !DROPPED_FROM_REQUEST.test(name))
    const answer = await send(url, {
      method,
      headers: kept,
      ...(body?.length && method !== 'GET' && method !== 'HEAD' && { body: new Uint8Array(body) }),
    })
    return {
      status: answer.status,
      type: answer.headers.get('content-type') ?? 'application/octet-stream',
      body: new Uint8Array(await answer.arrayBuffer()),
      headers: Object.fromEntries([...answer.headers].filter(([name]) => !DROPPED_FROM_ANSWER.test(name))),
    }
  }
}
