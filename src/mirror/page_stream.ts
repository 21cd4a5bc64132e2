/** Hands pictures and sound to the window's page, over this computer's own network and under an address to be known. */
import { randomBytes } from 'node:crypto'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { PICTURE_HEADER } from '../base/mirror.ts'
import { createServer } from '../base/node/http_module.ts'

/** Sound that a page has not taken yet; a page that falls further behind loses some. */
const MAX_SOUND_BYTES = 128_000

/**
 * The page asks for one picture after the other and always gets the newest, so nothing piles up however slow it is.
 * Each cast has a number of its own: what belongs to an earlier one ends.
 */
export class PageStream {
  /** Of the last picture that was worth showing; undefined when the cast has had none. */
  private picture: Buffer | undefined
  private pictureNumber = 0
  private cast = 0
  private readonly waiting = new Set<ServerResponse>()
  private readonly listeners = new Set<ServerResponse>()
  private readonly token = randomBytes(24).toString('hex')
  private server: Server | undefined

  /** Gives the address below which the page finds its streams. */
  async start(): Promise<string> {
    const server = createServer((request, response) => this.onRequest(request, response))
    this.server = server
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject)
      server.listen(0, '127.0.0.1', resolve)
    })
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}/${this.token}`
  }

  /** 0 between two casts. */
  startCast(cast: number): void {
    this.cast = cast
    this.picture = undefined
    for (const response of this.waiting) response.writeHead(410).end()
    this.waiting.clear()
    for (const response of this.listeners) response.end()
    this.listeners.clear()
  }

  show(picture: Buffer): void {
    if (!this.cast) return
    this.picture = picture
    this.pictureNumber++
    for (const response of this.waiting) this.send(response, picture)
    this.waiting.clear()
  }

  /** Whole samples of two bytes, whatever is lost on the way. */
  play(sound: Buffer): void {
    for (const response of this.listeners) {
      if (response.writableLength < MAX_SOUND_BYTES) response.write(sound)
    }
  }

  stop(): void {
    this.startCast(0)
    this.server?.close()
    this.server?.closeAllConnections()
  }

  private onRequest({ url = '' }: IncomingMessage, response: ServerResponse): void {
    // pages are files, so this address is a foreign one for them
    response.setHeader('access-control-allow-origin', '*')
    response.setHeader('access-control-expose-headers', PICTURE_HEADER)
    response.setHeader('cache-control', 'no-store')
    const [, token, cast, what, after] = url.split('/')
    if (token !== this.token) return void response.writeHead(403).end()
    if (Number(cast) !== this.cast || !this.cast) return void response.writeHead(410).end()
    if (what === 'sound') return this.listen(response)
    if (this.picture && Number(after) !== this.pictureNumber) return this.send(response, this.picture)
    this.waiting.add(response)
    response.on('close', () => this.waiting.delete(response))
  }

  private send(response: ServerResponse, picture: Buffer): void {
    response.writeHead(200, { 'content-type': 'image/jpeg', [PICTURE_HEADER]: this.pictureNumber }).end(picture)
  }

  private listen(response: ServerResponse): void {
    response.writeHead(200, { 'content-type': 'audio/pcm' }).flushHeaders()
    this.listeners.add(response)
    response.on('close', () => this.listeners.delete(response))
  }
}
