import { randomUUID } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { spareMemory } from '../../../base/node/spare_memory.ts'

/** A file to send; it is read while it goes out, so its size does not matter. */
interface UploadFile {
  readonly path: string
}
export type UploadFields = Readonly<Record<string, string | number | boolean | null | undefined | UploadFile>>

interface MultipartBody {
  readonly headers: Record<string, string>
  readonly pieces: AsyncIterable<Uint8Array>
}

/** The body of a multipart form, in the order of the fields. Skips those without a value. */
export async function multipartBody(fields: UploadFields): Promise<MultipartBody> {
  const boundary = `----strivo${randomUUID()}`
  const parts: (Buffer | UploadFile)[] = []
  let size = 0
  const add = (text: string) => {
    const bytes = Buffer.from(text, 'utf8')
    parts.push(bytes)
    size += bytes.length
  }
  for (const [name, value] of Object.entries(fields)) {
    if (value === undefined || value === null) continue
    const head = `--${boundary}\r\nContent-Disposition: form-data; name="${quoted(name)}"`
    if (typeof value === 'object') {
      add(`${head}; filename="${quoted(basename(value.path))}"\r\nContent-Type: application/octet-stream\r\n\r\n`)
      parts.push(value)
      size += (await stat(value.path)).size
      add('\r\n')
    } else add(`${head}\r\n\r\n${value}\r\n`)
  }
  add(`--${boundary}--\r\n`)
  const headers = {
    'Content-Type': `multipart/form-data; boundary=${boundary}`,
    'Content-Length': String(size),
  }
  return { headers, pieces: readParts(parts) }
}

async function* readParts(parts: readonly (Buffer | UploadFile)[]): AsyncGenerator<Uint8Array> {
  for (const part of parts) {
    if (Buffer.isBuffer(part)) yield part
    else yield* spareMemory(createReadStream(part.path))
  }
}

const quoted = (text: string): string => text.replaceAll('"', '%22').replaceAll('\r', '%0D').replaceAll('\n', '%0A')
