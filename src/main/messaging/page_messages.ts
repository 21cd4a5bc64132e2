/**
 * The main process's typed ends of the page channels. The shell hears the program's own pages only: no other document
 * gets its host, nor the token that a message carries. What a page sends is still checked where it matters.
 */
import type { MainMessages, PageMessages, PageRequests, PageSyncRequests } from '../../base/page_channels.ts'
import type { Channels, PageEvent } from '../shell/channels.ts'
import type { ShellWindow } from '../shell/window.ts'

type Requests = PageRequests & PageSyncRequests

/** Answers a request; an earlier handler of the channel is replaced. */
export function handlePageRequest<K extends keyof Requests>(
  channels: Channels,
  channel: K,
  handler: (
    event: PageEvent,
    ...args: Parameters<Requests[K]>
  ) => ReturnType<Requests[K]> | Promise<ReturnType<Requests[K]>>,
): void {
  channels.removeHandler(channel)
  channels.handle(channel, (event, ...args) => handler(event, ...(args as Parameters<Requests[K]>)))
}

/** Listens to a one-way message. */
export function onPageMessage<K extends keyof PageMessages>(
  channels: Channels,
  channel: K,
  listener: (event: PageEvent, ...args: PageMessages[K]) => void,
): void {
  channels.on(channel, (event, ...args) => listener(event, ...(args as PageMessages[K])))
}

/** Nothing happens when the window has gone. */
export function sendToPage<K extends keyof MainMessages>(
  window: ShellWindow | undefined,
  channel: K,
  payload: MainMessages[K],
): void {
  window?.send(channel, payload)
}
