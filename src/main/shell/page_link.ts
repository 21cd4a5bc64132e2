import { EventEmitter, once } from 'node:events'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { errorMessage } from '../../base/error_message.ts'
import { logger } from '../../base/node/logger.ts'
import { removeLeftover } from '../../base/node/whole_file.ts'
import type { Channels, PageEvent } from './channels.ts'
import type { Session } from './cdp.ts'
import { decode, encode } from './wire.ts'

export const BINDING = '__shell'
/** A name that no server can have; requests to it never leave the browser. */
export const SYNC_URL = 'http://shell.invalid/'

/** The pipe carries 5 MB in 600 ms, a file in 30; from here on a file is faster. */
const LONGEST_BY_PIPE = 40_000
const FILE_LIFE_MS = 30_000
let lastFile = 0

interface PageLinkOptions {
  readonly token: string
  readonly session: Session
  readonly channels: Channels
  readonly event: PageEvent
  /** Where long messages lie for a moment. */
  readonly folder: string
  /** Takes what the shell's own page scripts report. */
  readonly onShell: (what: string, args: readonly unknown[]) => void
}

/** The main process's end of one page's messages. */
export class PageLink {
  /** The page's own script context; messages from any other, such as a frame's, are dropped. */
  context = 0
  readonly options: PageLinkOptions
  /** The document that has announced itself last. */
  private documentId = ''
  private readonly announcements = new EventEmitter<{ document: [] }>()

  constructor(options: PageLinkOptions) {
    this.options = options
  }

  async receive(context: number, payload: string): Promise<void> {
    if (context !== this.context) return
    const { channels, event, onShell } = this.options
    const [kind, id, channel, args] = decode(payload) as [string, number, string, unknown[]]
    if (kind === 'send') {
      if (channel === 'shell:document') this.announce(String(args[0]))
      else if (channel.startsWith('shell:')) onShell(channel.slice('shell:'.length), args)
      else if (!channels.emit(channel, event, ...args)) throw new Error(`Nobody listens to '${channel}'`)
      return
    }
    try {
      this.deliver(['answer', id, await channels.call(channel, event, args)])
    } catch (error) {
      this.deliver(['error', id, errorMessage(error)])
    }
  }

  /**
   * Answers the text of a synchronous call; undefined when it does not come from the page's bridge.
   *
   * The browser learns of a new document on the way that announcements take, and requests may overtake it. A page that
   * opens its storage before that finds it empty, and what it writes is lost. So the first answer waits.
   */
  async answerSync(text: string): Promise<string | undefined> {
    const { token, channels, event } = this.options
    const end = text.indexOf('\n')
    if (end < 0 || text.slice(0, end) !== token) return undefined
    const [channel, args, documentId] = decode(text.slice(end + 1)) as [string, unknown[], string]
    while (this.documentId !== documentId) await once(this.announcements, 'document')
    try {
      return this.shorten(encode([true, await channels.call(channel, event, args)]))
    } catch (error) {
      return encode([false, errorMessage(error)])
    }
  }

  private announce(documentId: string): void {
    this.documentId = documentId
    this.announcements.emit('document')
  }

  send(channel: string, args: readonly unknown[]): void {
    this.deliver(['event', channel, args])
  }

  private deliver(message: readonly unknown[]): void {
    if (!this.context) return
    const { session, token } = this.options
    session.tell('Runtime.callFunctionOn', {
      executionContextId: this.context,
      functionDeclaration: `function (key, text) { 'use strict'; ${BINDING}_receive(key, text) }`,
      arguments: [{ value: token }, { value: this.shorten(encode(message)) }],
      silent: true,
    })
  }

  private shorten(text: string): string {
    if (text.length < LONGEST_BY_PIPE) return text
    const path = join(this.options.folder, `message-${process.pid}-${++lastFile}.json`)
    // beyond its life it is only a leftover, as is what a full disk has taken of it
    setTimeout(() => void removeLeftover(path), FILE_LIFE_MS).unref()
    try {
      writeFileSync(path, text, { mode: 0o600 })
    } catch (error) {
      logger.warn('[shell] a long message takes the slower way', error)
      return text
    }
    return `@${pathToFileURL(path).href}`
  }
}
