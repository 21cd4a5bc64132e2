import type { QueryFields } from '../../../base/utils/query_text.ts'

/** The body of a request, with what its signature needs to know of it. */
export interface PackedBody {
  readonly blob: Blob
  readonly sha256: ArrayBuffer
}

export async function packFields(fields: QueryFields): Promise<PackedBody> {
  const bytes = new TextEncoder().encode(JSON.stringify(fields))
  return { blob: new Blob([bytes]), sha256: await crypto.subtle.digest('SHA-256', bytes) }
}
