/** What the mirror engine, the main process and the mirror window's page tell each other. */

/** One line of a pointer on the mirrored screen, in the notebook's own pixels. A pointer that leaves has no `evt`. */
export interface MirrorTouch {
  readonly x: number
  readonly y: number
  readonly evt?: 0 | 1 | 2
}

/** Where the notebook's pen is, so that an enlarged picture can follow it. */
export interface MirrorPen {
  /** In the notebook's own pixels. */
  readonly y: number
  /** 0 down, 1 up, 2 moving. */
  readonly action: number
  /** "record" while the notebook records. */
  readonly app?: string
}

/** `cast` counts the casts of this window; 0 while it waits for one. `stream` is the address of pictures and sound. */
export interface MirrorState {
  readonly cast: number
  readonly stream: string
}

/** Engine to main process. */
export type MirrorEvent = ({ readonly kind: 'state' } & MirrorState) | ({ readonly kind: 'pen' } & MirrorPen)

/** Main process to engine. */
export type MirrorCommand = ({ readonly kind: 'touch' } & MirrorTouch) | { readonly kind: 'close' }

/** Tells the newest picture's number; the page asks for the one after it. */
export const PICTURE_HEADER = 'x-picture'

interface Address {
  readonly address: string
  readonly family: string | number
  readonly internal: boolean
}

/** The first address under which a notebook can find this computer, in the system's order. */
export function computerAddress(interfaces: Readonly<Record<string, readonly Address[] | undefined>>): string {
  const all = Object.values(interfaces).flatMap((addresses) => addresses ?? [])
  return (
    all.find(({ address, family, internal }) => family === 'IPv4' && !internal && address !== '127.0.0.1')?.address ??
    ''
  )
}
