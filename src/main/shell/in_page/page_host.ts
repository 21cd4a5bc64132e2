import type { PageHost } from '../../../base/page_host.ts'

interface HostSettings {
  /** Global name of the function that the debugging protocol puts into every new page. */
  readonly binding: string
  /** Known to this closure and the main process only; proves that a message comes from the other one. */
  readonly token: string
  readonly syncUrl: string
  /** Only documents below this address get a host. */
  readonly pages: string
}

/**
 * Runs before any script of the page. What it calls later is taken now: a page that replaces JSON.stringify or
 * XMLHttpRequest must not get to see the token.
 */
export function createPageHost({ binding, token, syncUrl, pages }: HostSettings): PageHost | undefined {
  const page = globalThis as unknown as Record<string, unknown>
  const post = page[binding] as (text: string) => void
  delete page[binding]
  if (window.top !== window || !location.href.startsWith(pages)) return undefined

  const { apply, defineProperty } = Reflect
  const { parse, stringify } = JSON
  const { freeze } = Object
  const Request = XMLHttpRequest
  // oxlint-disable-next-line typescript/unbound-method -- called with `apply`
  const { open, send } = Request.prototype

  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  const listeners = new Map<string, readonly ((...args: unknown[]) => void)[]>()
  let lastId = 0
  const documentId = crypto.randomUUID()
  post(encode(['send', 0, 'shell:document', [documentId]]))

  // a page can call this too, but without the token nothing happens
  defineProperty(page, `${binding}_receive`, {
    value(key: string, text: string) {
      if (key !== token) return
      const [kind, target, value] = decode(whole(text)) as [string, string | number, unknown]
      if (kind === 'event') return deliver(String(target), value as unknown[])
      const call = waiting.get(Number(target))
      waiting.delete(Number(target))
      if (kind === 'answer') call?.resolve(value)
      else call?.reject(new Error(String(value)))
    },
  })

  return {
    invoke<T>(channel: string, ...args: unknown[]) {
      return new Promise<T>((resolve, reject) => {
        const id = ++lastId
        post(encode(['invoke', id, channel, args]))
        waiting.set(id, { resolve: resolve as (value: unknown) => void, reject })
      })
    },
    send(channel, ...args) {
      post(encode(['send', 0, channel, args]))
    },
    sendSync<T>(channel: string, ...args: unknown[]) {
      const text = fetchNow('POST', syncUrl, `${token}\n${encode([channel, args, documentId])}`)
      const [isGood, value] = decode(whole(text)) as [boolean, unknown]
      if (!isGood) throw new Error(String(value))
      return value as T
    },
    on(channel, listener) {
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener])
      return () => {
        listeners.set(
          channel,
          (listeners.get(channel) ?? []).filter((one) => one !== listener),
        )
      }
    },
    pathForFile(file) {
      // the main process sees this stop, looks the file up and fills `path` in
      let path = ''
      const shellAsksForPathOf = file
      // oxlint-disable-next-line no-debugger
      debugger
      return shellAsksForPathOf ? path : ''
    },
    publish(name, value) {
      defineProperty(page, name, { value: freeze(value), enumerable: true })
    },
  }

  function deliver(channel: string, args: unknown[]): void {
    for (const listener of listeners.get(channel) ?? []) {
      try {
        listener(...args)
      } catch (error) {
        console.error(error)
      }
    }
  }

  /** Long messages come as the address of a file, which is faster than the pipe by far. */
  function whole(text: string): string {
    return text[0] === '@' ? fetchNow('GET', text.slice(1)) : text
  }

  function fetchNow(method: string, url: string, body?: string): string {
    const request = new Request()
    apply(open, request, [method, url, false])
    apply(send, request, [body])
    return request.responseText
  }

  function encode(value: unknown): string {
    return stringify(value, function (this: unknown, _key: string, part: unknown) {
      if (part === undefined && Array.isArray(this)) return { $absent: true }
      const bytes =
        part instanceof ArrayBuffer
          ? new Uint8Array(part)
          : ArrayBuffer.isView(part)
            ? new Uint8Array(part.buffer, part.byteOffset, part.byteLength)
            : undefined
      if (!bytes) return part
      let text = ''
      for (let start = 0; start < bytes.length; start += 32768) {
        text += String.fromCharCode(...bytes.subarray(start, start + 32768))
      }
      return { $bytes: btoa(text) }
    })
  }

  function decode(text: string): unknown {
    return parse(text, (_key, part: unknown) => {
      if (typeof part !== 'object' || part === null) return part
      if ('$bytes' in part && typeof part.$bytes === 'string') {
        const letters = atob(part.$bytes)
        const bytes = new Uint8Array(letters.length)
        for (let index = 0; index < letters.length; index++) bytes[index] = letters.charCodeAt(index)
        return bytes
      }
      return '$absent' in part ? undefined : part
    })
  }
}
