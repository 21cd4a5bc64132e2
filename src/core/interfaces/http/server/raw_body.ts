import type { IncomingMessage } from 'node:http'

const EMPTY = Buffer.alloc(0)
const rawBodies = new WeakMap<IncomingMessage, Buffer>()

/** The bytes of a JSON or form body as they arrived; empty for every other body. */
export const rawBodyOf = (request: IncomingMessage): Buffer => rawBodies.get(request) ?? EMPTY

/** For the body parsers, which call it before they parse. */
export const keepRawBody = (request: IncomingMessage, _response: unknown, bytes: Buffer): void => {
  rawBodies.set(request, bytes)
}
