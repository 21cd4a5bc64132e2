/*
 * Collects a request's fields from the query, a form body or a multipart body into one
 * URLSearchParams, which keeps repeated names. `form` records which way they came, because
 * `isSignedWell` builds the signed text differently for each.
 */
import type { IncomingMessage } from 'node:http'
import type { SignedForm } from './signature.ts'

export interface ReadRequest {
  readonly fields: URLSearchParams
  readonly file: string | undefined
  readonly form: SignedForm
}

/** Reads the fields of a call, however it carries them. */
export async function readRequest(request: IncomingMessage, url: URL): Promise<ReadRequest> {
  if (request.method === 'GET') return { fields: url.searchParams, file: undefined, form: 'get' }
  const body = await readBody(request)
  const type = request.headers['content-type'] ?? ''
  if (!type.startsWith('multipart/form-data'))
    return { fields: new URLSearchParams(body.toString('utf8')), file: undefined, form: 'post' }

  const parts = await new Response(body, { headers: { 'content-type': type } }).formData()
  const fields = new URLSearchParams()
  let file: string | undefined
  for (const [name, value] of parts) {
    // Parts that are neither text nor named "file" are ignored; of several named "file", the last
    // one counts.
    if (typeof value === 'string') fields.append(name, value)
    else if (name === 'file') file = await value.text()
  }
  return { fields, file, form: 'multipart' }
}

export async function readBody(request: IncomingMessage): Promise<Buffer<ArrayBuffer>> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  // Joined before decoding, so a character split between two chunks stays whole.
  return Buffer.concat(chunks)
}
