/** Links into the program: to a note, an event or a to-do. */
import type { NotifyMainMessage } from './page_notices.ts'

export const STRIVO_PROTOCOL_SCHEME = 'strivo'

export const STRIVO_LINK_EVENTS = {
  note: 'open-note__detail',
  schedule: 'open-schedule__detail',
  thing: 'open-thing__detail',
} as const

export interface StrivoLink {
  readonly target: keyof typeof STRIVO_LINK_EVENTS
  readonly id: string
}

export function parseStrivoLink(url: string): StrivoLink | undefined {
  const [, name = '', encoded = ''] = /^strivo:\/\/(note|schedule|thing)\/([^/?#]*)/i.exec(url) ?? []
  const target = name.toLowerCase() as StrivoLink['target']
  try {
    const id = decodeURIComponent(encoded).trim()
    return id ? { target, id } : undefined
  } catch {
    return undefined // a broken percent sequence names nothing
  }
}

/** What the main window's page is told, so that it opens the item. */
export function buildStrivoLinkNotifyPayload(url: string): NotifyMainMessage | undefined {
  const link = parseStrivoLink(url)
  return link && { event: STRIVO_LINK_EVENTS[link.target], data: { id: link.id, url } }
}

/** The first link among a program's arguments, or "". */
export const findStrivoLinkInArgs = (args: readonly string[] = []): string =>
  args.find((argument) => parseStrivoLink(argument)) ?? ''
