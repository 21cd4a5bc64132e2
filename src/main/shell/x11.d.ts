/** The part of the package `x11` that the shell uses. */
declare module 'x11' {
  import type { EventEmitter } from 'node:events'

  // The callback takes the error first, as is usual in Node; the value counts only when there is
  // no error.
  type Reply<T> = (error: unknown, value: T) => void

  export interface XEvent {
    readonly name: string
    readonly wid: number
    readonly atom: number
    readonly overrideRedirect: boolean
    readonly parent: number
  }

  export interface XClient {
    on(event: 'event', listener: (event: XEvent) => void): void
    InternAtom(onlyIfExists: boolean, name: string, reply: Reply<number>): void
    /**
     * The literal type 0 of the first argument rules out the variant that deletes the property
     * once it is read. Offset and length count in units of four bytes, not in bytes.
     */
    GetProperty(
      isDeleted: 0,
      window: number,
      property: number,
      type: number,
      offset: number,
      length: number,
      reply: Reply<{ readonly data: Buffer }>,
    ): void
    /**
     * Mode 0 replaces the old value. The unit is the number of bits in one element, which lets the
     * server swap bytes for clients of another byte order.
     */
    ChangeProperty(mode: 0, window: number, property: number, type: number, unit: 8 | 32, data: Buffer): void
    ChangeWindowAttributes(
      window: number,
      values: { backgroundPixel?: number; eventMask?: number; overrideRedirect?: boolean },
    ): void
    /**
     * The buffer has to hold a whole event of 32 bytes.
     */
    SendEvent(window: number, propagate: boolean, mask: number, event: Buffer): void
    AllocID(): number
    CreateWindow(
      window: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      border: number,
      depth: number,
      kind: number,
      visual: number,
      values: { eventMask?: number; overrideRedirect?: boolean },
    ): void
    ReparentWindow(window: number, parent: number, x: number, y: number): void
    MapWindow(window: number): void
    UnmapWindow(window: number): void
    terminate(): void
  }

  export interface X11 {
    createClient(
      options: { display?: string },
      ready: Reply<{ readonly client: XClient; readonly screen: readonly { readonly root: number }[] }>,
    ): EventEmitter
  }

  const x11: X11
  export default x11
}
