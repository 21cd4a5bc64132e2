/** Calls between the core's thread and another one, in both directions. They arrive in their order. */
import type { MessagePort, Worker } from 'node:worker_threads'
import { errorMessage } from '../../../base/error_message.ts'

type Functions<T> = { [K in keyof T]: (...args: never[]) => unknown }
type Message =
  | { readonly kind: 'call'; readonly id: number; readonly name: string; readonly args: readonly unknown[] }
  | { readonly kind: 'result'; readonly id: number; readonly value: unknown }
  | { readonly kind: 'failure'; readonly id: number; readonly message: string }

export class ThreadCalls<Other extends Functions<Other>> {
  private readonly port: MessagePort | Worker
  private readonly waiting = new Map<number, PromiseWithResolvers<unknown>>()
  private lastId = 0
  private ended: Error | undefined

  /** The methods of `own` are what the other side may call. */
  constructor(port: MessagePort | Worker, own: object) {
    this.port = port
    port.on('message', (message: Message) => {
      if (message.kind === 'call') return void this.answer(own, message)
      const call = this.waiting.get(message.id)
      this.waiting.delete(message.id)
      if (message.kind === 'result') call?.resolve(message.value)
      else call?.reject(new Error(message.message))
    })
  }

  call<K extends keyof Other & string>(name: K, ...args: Parameters<Other[K]>): Promise<Awaited<ReturnType<Other[K]>>> {
    if (this.ended) return Promise.reject(this.ended)
    const [id, call] = [++this.lastId, Promise.withResolvers<unknown>()]
    this.waiting.set(id, call)
    this.send({ kind: 'call', id, name, args })
    return call.promise as Promise<Awaited<ReturnType<Other[K]>>>
  }

  /** The other thread is gone: calls fail from now on, the waiting ones too. */
  end(reason: Error): void {
    this.ended ??= reason
    for (const call of this.waiting.values()) call.reject(reason)
    this.waiting.clear()
  }

  private async answer(own: object, { id, name, args }: Extract<Message, { kind: 'call' }>): Promise<void> {
    try {
      this.send({ kind: 'result', id, value: await Reflect.apply(Reflect.get(own, name), own, args) })
    } catch (error) {
      this.send({ kind: 'failure', id, message: errorMessage(error) })
    }
  }

  private send(message: Message): void {
    this.port.postMessage(message)
  }
}
