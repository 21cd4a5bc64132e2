/*
 * Stores binary objects for users and serves them over signed, expiring addresses. The table maps
 * user, directory and name to an ordered list of parts, while the bytes lie in files named by
 * random ids. Routes hand out addresses made by `address`, and `serve` later checks the same
 * signature before it reads or stores bytes. Both ways of writing, `put` and `receive`, finish in
 * `keep`, which records a part only after its file is complete.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import { createReadStream, createWriteStream, mkdirSync } from 'node:fs'
import { readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { LOG_UPLOAD_USER_ID } from '../../../src/base/settings.ts'
import { numberField, Refusal, textField, type Call, type Routes } from '../server/call.ts'
import type { Fault } from '../server/faults.ts'
import type { Store, Table } from '../server/store.ts'

/** An object is a user, a directory and a name; a growing recording has several parts. */
interface StoredObject {
  /**
   * In the order of arrival, which is the order in which the bytes are joined; `id` is the file's
   * name in the folder.
   */
  readonly parts: readonly { readonly id: string; readonly size: number }[]
  readonly isPublic: boolean
}

/** The object store: presigned addresses, and the bytes behind them in files of its own naming. */
export class Objects {
  private readonly store: Store
  private readonly objects: Table<StoredObject>
  private readonly folder: string
  private readonly key: string

  constructor(store: Store) {
    this.store = store
    this.objects = store.table('objects')
    this.folder = join(store.folder, 'objects')
    mkdirSync(this.folder, { recursive: true })
    const keys = store.table<string>('objectKey')
    // Made on first use and read from the table afterwards. Replacing it would invalidate the
    // addresses already handed out, since their signatures depend on it.
    this.key = keys.get('', 'key') ?? keys.set('', 'key', randomBytes(16).toString('hex'))
  }

  /** Stores an object whole, or with `append` as a further part of it. */
  async put(userId: string, dir: string, name: string, bytes: string | Uint8Array, append = false): Promise<void> {
    const id = randomUUID()
    // The file is written before `keep` records it, so a failed write leaves the object as it was.
    await writeFile(join(this.folder, id), bytes)
    await this.keep(userId, dir, name, { id, size: Buffer.byteLength(bytes) }, append)
  }

  /** The whole object, its parts joined. */
  async read(userId: string, dir: string, name: string): Promise<Buffer> {
    const parts = this.objects.get(userId, `${dir}/${name}`)?.parts
    if (!parts) throw new Refusal(500, '文件不存在')
    // The files are read at the same time, but `Promise.all` returns them in the order of the
    // parts.
    return Buffer.concat(await Promise.all(parts.map(({ id }) => readFile(join(this.folder, id)))))
  }

  has(userId: string, dir: string, name: string): boolean {
    return this.objects.get(userId, `${dir}/${name}`) !== undefined
  }

  /** The bytes stored for a user, by directory. */
  usedBytes(userId: string): number {
    // Sums over the parts: objects with parts of 10 and 5 bytes and of 20 bytes give 35. No
    // objects give 0.
    return this.objects.all(userId).reduce((sum, { parts }) => sum + parts.reduce((all, part) => all + part.size, 0), 0)
  }

  /** Lets everybody read an object at its address without a signature. */
  publish(userId: string, dir: string, name: string): void {
    const object = this.objects.get(userId, `${dir}/${name}`)
    if (!object) throw new Refusal(500, '文件不存在')
    this.objects.set(userId, `${dir}/${name}`, { ...object, isPublic: true })
  }

  async remove(userId: string, dir: string, name: string): Promise<void> {
    // An unknown object counts as having no parts, so removing it twice does no harm. The entry
    // goes first, so that later lookups do not find an object whose files are being deleted.
    const parts = this.objects.get(userId, `${dir}/${name}`)?.parts ?? []
    this.objects.delete(userId, `${dir}/${name}`)
    await Promise.all(parts.map(({ id }) => rm(join(this.folder, id), { force: true })))
  }

  routes(): Routes {
    // Accepts the caller's own id and two shared owners; another user's id is refused before an
    // address is made or an object published.
    const owner = (call: Call) => {
      const userId = textField(call, 'userId')
      if (userId !== call.userId && userId !== 'public' && userId !== LOG_UPLOAD_USER_ID)
        throw new Refusal(403, '没有权限访问该文件')
      return userId
    }
    const place = (call: Call) => [owner(call), textField(call, 'dir'), textField(call, 'objectName')] as const
    return {
      '/tavik-api/common/common/getUploadUrl': {
        anyUser: true,
        handle: (call) => {
          const append = numberField(call, 'increment') === 1 ? '&append=1' : ''
          return { url: this.address(call, 'PUT', ...place(call)) + append }
        },
      },
      '/tavik-api/common/common/getDownloadUrl': {
        anyUser: true,
        handle: (call) => {
          const [userId, dir, name] = place(call)
          const object = this.objects.get(userId, `${dir}/${name}`)
          if (!object) return { code: false }
          // With `increment` set to 1 each part gets its own address, so a client can fetch just
          // the parts it lacks. Otherwise the single undefined entry yields one address for the
          // whole object. `url` is a list in both cases.
          const parts = numberField(call, 'increment') === 1 ? object.parts.map(({ id }) => id) : [undefined]
          return { code: true, url: parts.map((part) => this.address(call, 'GET', userId, dir, name, part)) }
        },
      },
      '/tavik-api/common/common/setObjectPublic': {
        anyUser: true,
        handle: (call) => this.publish(...place(call)),
      },
    }
  }

  /**
   * Answers a GET or PUT on an address of the store with the HTTP status; undefined when the address is none of its
   * own. `cut` breaks the connection in the middle of the bytes, or after storing them.
   */
  async serve(
    request: IncomingMessage,
    response: ServerResponse,
    url: URL,
    cut?: Fault['cut'],
  ): Promise<number | undefined> {
    // Splitting comes before decoding, so an encoded slash stays inside its name.
    // "/objects/u1/image/a.png" gives user "u1", directory "image" and name "a.png"; a fourth
    // piece selects one part.
    const [, root, ...rest] = url.pathname.split('/').map(decode)
    // Public addresses carry no user piece, so the owner is put in front to give both forms the
    // same layout.
    const [userId, dir, name, part] = root === 'public' ? ['public', ...rest] : root === 'objects' ? rest : []
    if (!userId || !dir || !name) return undefined
    const end = (status: number) => {
      response.writeHead(status).end()
      return status
    }
    // A HEAD request is checked as a GET, so an address signed for reading serves both.
    const method = request.method === 'HEAD' ? 'GET' : (request.method ?? '')
    const object = this.objects.get(userId, `${dir}/${name}`)
    const mayRead = method === 'GET' && object?.isPublic
    // Being public opens reading only; a PUT needs a signature either way. Without one, a missing
    // object answers 403 just like an existing private one.
    if (!mayRead && !this.isSigned(method, url)) return end(403)

    if (method === 'PUT') {
      await this.receive(request, userId, dir, name, url.searchParams.has('append'))
      // The bytes are already stored here, so the client loses the answer to an upload that
      // succeeded.
      if (cut) request.socket.destroy()
      return end(200)
    }
    const parts = object?.parts.filter(({ id }) => !part || id === part) ?? []
    if (!parts.length) return end(404)
    const size = parts.reduce((sum, one) => sum + one.size, 0)
    // Announces the full size even when `cut` is set, so a client can tell that the bytes ended
    // early.
    response.writeHead(200, { 'content-length': size, 'content-type': typeOf(name) })
    if (request.method !== 'HEAD')
      for (const { id, size: partSize } of parts) {
        // Without `cut` this is undefined and the whole file is streamed. `end` is inclusive: a
        // part of 10 bytes gives 5, which sends six bytes.
        const half = cut && { end: Math.floor(partSize / 2) }
        // `end: false` keeps the response open for the next part; it is closed once after the
        // loop.
        await pipeline(createReadStream(join(this.folder, id), half), response, { end: false })
        if (cut) request.socket.destroy()
      }
    response.end()
    return 200
  }

  private async receive(request: IncomingMessage, userId: string, dir: string, name: string, append: boolean) {
    const id = randomUUID()
    const file = join(this.folder, id)
    try {
      // The upload goes to a temporary name first. If the connection breaks, that file is removed
      // and the error passed on, and the object keeps its earlier parts.
      await pipeline(request, createWriteStream(`${file}.part`))
    } catch (error) {
      await rm(`${file}.part`, { force: true })
      throw error
    }
    await rename(`${file}.part`, file)
    await this.keep(userId, dir, name, { id, size: (await stat(file)).size }, append)
    // Waits for the flush, so that `serve` answers 200 only after it.
    await this.store.flush()
  }

  private async keep(
    userId: string,
    dir: string,
    name: string,
    part: StoredObject['parts'][number],
    append: boolean,
  ): Promise<void> {
    const before = this.objects.get(userId, `${dir}/${name}`)
    // Appending turns [a] into [a, b]; without `append` the list becomes [b]. Appending to an
    // unknown object starts it.
    const parts = append ? [...(before?.parts ?? []), part] : [part]
    // Being public outlasts new content; a new object starts out private.
    this.objects.set(userId, `${dir}/${name}`, { parts, isPublic: before?.isPublic ?? false })
    // Old files are deleted only after the entry points to the new one, so the entry does not name
    // files that are gone.
    if (!append) await Promise.all((before?.parts ?? []).map(({ id }) => rm(join(this.folder, id), { force: true })))
  }

  private address(call: Call, method: string, userId: string, dir: string, name: string, part?: string): string {
    // The expiration is sent in seconds and the clock runs in milliseconds; the default of 86,400
    // gives one day.
    const expires = Date.now() + numberField(call, 'expiration', 86_400) * 1000
    const root = userId === 'public' ? ['public'] : ['objects', userId]
    // The path is signed in its encoded form, because `isSigned` checks `url.pathname`, which is
    // still encoded. Encoding each piece keeps a slash within a name from adding a piece.
    const path = `/${[...root, dir, name, ...(part ? [part] : [])].map(encodeURIComponent).join('/')}`
    return `${call.origin}${path}?expires=${expires}&signature=${this.signature(method, path, String(expires))}`
  }

  private isSigned(method: string, url: URL): boolean {
    const expires = url.searchParams.get('expires') ?? ''
    const signature = url.searchParams.get('signature') ?? ''
    // The expiry is part of the signed text, so changing it in the query makes the signature fail.
    // The method is too: an address for reading cannot be used to write.
    const expected = this.signature(method, url.pathname, expires)
    return (
      signature.length === expected.length &&
      timingSafeEqual(Buffer.from(signature), Buffer.from(expected)) &&
      Number(expires) > Date.now()
    )
  }

  private signature(method: string, path: string, expires: string): string {
    return createHmac('sha256', this.key).update(`${method} ${path} ${expires}`).digest('hex')
  }
}

const TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  svg: 'image/svg+xml',
  webp: 'image/webp',
  json: 'application/json',
  pdf: 'application/pdf',
}

/**
 * Goes by the text after the last dot, in lower case: "Photo.JPG" gives image/jpeg. Unknown
 * endings are served as plain bytes.
 */
const typeOf = (name: string) => TYPES[name.split('.').at(-1)?.toLowerCase() ?? ''] ?? 'application/octet-stream'

function decode(part: string): string {
  try {
    return decodeURIComponent(part)
  } catch {
    // A malformed escape becomes empty, so `serve` does not take an address with a broken user,
    // directory or name as its own.
    return ''
  }
}
