import type { Protocol } from 'devtools-protocol'

export interface ServedRequest {
  readonly url: string
  readonly method: string
  readonly headers: Readonly<Record<string, string>>
  readonly body?: Buffer
}

export interface Served {
  readonly type: string
  readonly body: Uint8Array | string
  readonly status?: number
  readonly headers?: Readonly<Record<string, string>>
}

export type Server = (request: ServedRequest) => Promise<Served>

/** Addresses that the main process answers for the program's own pages. */
export class ServedAddresses {
  private readonly servers = new Map<string, Server>()

  serve(prefix: string, server: Server): void {
    this.servers.set(prefix, server)
  }

  get patterns(): Protocol.Fetch.RequestPattern[] {
    return [...this.servers.keys()].map((prefix) => ({ urlPattern: `${prefix}*` }))
  }

  find(url: string): Server | undefined {
    for (const [prefix, server] of this.servers) if (url.startsWith(prefix)) return server
    return undefined
  }
}

export function toServedRequest({ url, method, headers, postDataEntries }: Protocol.Network.Request): ServedRequest {
  const parts = postDataEntries?.map((entry) => Buffer.from(entry.bytes ?? '', 'base64'))
  return { url, method, headers, ...(parts && { body: Buffer.concat(parts) }) }
}

/** The browser's answer record. Pages are files, so every other address is a foreign origin for them. */
export function toFulfilment(
  requestId: string,
  served: Served,
  request: Protocol.Network.Request,
): Protocol.Fetch.FulfillRequestRequest {
  const headers: Record<string, string> = {
    'content-type': served.type,
    'access-control-allow-origin': header(request, 'origin') ?? '*',
    'access-control-allow-credentials': 'true',
    'access-control-allow-methods': header(request, 'access-control-request-method') ?? '*',
    'access-control-allow-headers': header(request, 'access-control-request-headers') ?? '*',
    'access-control-expose-headers': Object.keys(served.headers ?? {}).join(', '),
    ...served.headers,
  }
  return {
    requestId,
    responseCode: served.status ?? 200,
    responseHeaders: Object.entries(headers).map(([name, value]) => ({ name, value })),
    body: Buffer.from(served.body as Uint8Array).toString('base64'),
  }
}

function header(request: Protocol.Network.Request, wanted: string): string | undefined {
  return Object.entries(request.headers).find(([name]) => name.toLowerCase() === wanted)?.[1]
}
