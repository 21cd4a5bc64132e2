/*
 * Turns calls that name windows and properties into requests of the X protocol, over one
 * connection to a display. The constructor is private, so an instance comes from open, which
 * connects, fetches a number for each name in ATOMS, subscribes to the root window and only then
 * hands the connection out. After that, the methods look up names without waiting. Reads go
 * through property and give promises, while changes and messages are sent off without an answer.
 * What happens to the root, its children and watched windows comes out as 'event'.
 */
import { EventEmitter } from 'node:events'
import x11, { type XClient, type XEvent } from 'x11'

/**
 * A name added here becomes part of AtomName and gets its number in open; a name that is not
 * listed does not compile as an argument.
 */
const ATOMS = [
  '_NET_SUPPORTED',
  '_NET_WM_NAME',
  '_NET_WM_PID',
  '_NET_WM_STATE',
  '_NET_WM_USER_TIME',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_SKIP_TASKBAR',
  '_NET_WM_STATE_SKIP_PAGER',
  '_NET_WM_STATE_MODAL',
  '_NET_WM_STATE_MAXIMIZED_VERT',
  '_NET_WM_STATE_MAXIMIZED_HORZ',
  '_NET_WM_STATE_HIDDEN',
  '_NET_WM_STATE_FULLSCREEN',
  '_NET_ACTIVE_WINDOW',
  '_NET_CURRENT_DESKTOP',
  '_NET_WM_DESKTOP',
  '_MOTIF_WM_HINTS',
  'WM_STATE',
  'WM_NORMAL_HINTS',
  'WM_PROTOCOLS',
  'WM_TRANSIENT_FOR',
] as const
export type AtomName = (typeof ATOMS)[number]

/** Types that every X server knows by number. */
export const X_TYPE = { ATOM: 4, CARDINAL: 6, WINDOW: 33, SIZE_HINTS: 41 } as const

const PROPERTY_CHANGE = 0x400000
const STRUCTURE_NOTIFY = 0x20000
const SUBSTRUCTURE_NOTIFY = 0x80000
const SUBSTRUCTURE_REDIRECT = 0x100000
const UNMAP_NOTIFY = 18
const CLIENT_MESSAGE = 33

/** Properties, events and messages of the X server, with names in place of numbers. */
export class XConnection extends EventEmitter<{ event: [XEvent] }> {
  readonly root: number
  private readonly client: XClient
  private readonly atoms = new Map<AtomName, number>()

  static async open(display: string | undefined): Promise<XConnection> {
    const { client, screen } = await new Promise<{ client: XClient; screen: readonly { root: number }[] }>(
      (resolve, reject) => {
        // An undefined or empty display is left out of the options, so that the package picks its
        // own default.
        x11
          .createClient({ ...(display && { display }) }, (error, ready) => {
            if (error) reject(new Error(`No connection to the display ${display ?? ''}`, { cause: error }))
            else resolve(ready)
          })
          // from now on only faults about windows that have just closed, which nobody can act on
          .on('error', reject)
      },
    )
    const connection = new XConnection(client, screen[0]?.root ?? 0)
    // atom answers at once from the map, so the numbers must be there before anybody gets the
    // connection. If one fails, open rejects.
    await Promise.all(ATOMS.map((name) => connection.intern(name)))
    client.ChangeWindowAttributes(connection.root, { eventMask: PROPERTY_CHANGE | SUBSTRUCTURE_NOTIFY })
    client.on('event', (event) => connection.emit('event', event))
    return connection
  }

  private constructor(client: XClient, root: number) {
    super()
    this.client = client
    this.root = root
  }

  atom(name: AtomName): number {
    return this.atoms.get(name) ?? 0
  }

  async text(window: number, name: AtomName): Promise<string> {
    return (await this.property(window, name)).toString()
  }

  /**
   * Each value takes four bytes: 8 bytes give two numbers, an empty property gives an empty list,
   * and an incomplete rest is dropped. Values come back unsigned, so a stored -1 reads as
   * 4294967295.
   */
  async numbers(window: number, name: AtomName): Promise<number[]> {
    const data = await this.property(window, name)
    return Array.from({ length: data.length >> 2 }, (_, index) => data.readUInt32LE(index * 4))
  }

  setNumbers(window: number, name: AtomName, type: number, values: readonly number[]): void {
    this.client.ChangeProperty(0, window, this.atom(name), type, 32, toBytes(values))
  }

  /**
   * The mask replaces the one that this connection set on the window before; it does not add to
   * it.
   */
  watch(window: number): void {
    this.client.ChangeWindowAttributes(window, { eventMask: PROPERTY_CHANGE | STRUCTURE_NOTIFY })
  }

  /** The window manager cares for it from its next appearance on. */
  setManaged(window: number): void {
    this.client.ChangeWindowAttributes(window, { overrideRedirect: false })
  }

  /** The display fills a window with this colour until its program has drawn into it. */
  setBackground(window: number, rgb: number): void {
    this.client.ChangeWindowAttributes(window, { backgroundPixel: rgb })
  }

  /** A window that is never seen, nor anything in it. It tells what happens to its children. */
  makeHiddenPlace(): number {
    // Override-redirect keeps the window manager away from it. As it is not mapped here, its
    // children stay unseen even when they are mapped themselves.
    const place = this.client.AllocID()
    const [copied, drawable] = [0, 1]
    const values = { overrideRedirect: true, eventMask: SUBSTRUCTURE_NOTIFY }
    this.client.CreateWindow(place, this.root, 0, 0, 1, 1, 0, copied, drawable, copied, values)
    return place
  }

  moveToRoot(window: number): void {
    this.client.ReparentWindow(window, this.root, 0, 0)
  }

  map(window: number): void {
    this.client.MapWindow(window)
  }

  /** Unmaps it and tells the window manager, which then forgets the window. */
  withdraw(window: number): void {
    // A minimised window may be unmapped already, and then this call causes no event. The event
    // built below reaches the window manager in either case.
    this.client.UnmapWindow(window)
    const event = Buffer.alloc(32)
    event[0] = UNMAP_NOTIFY
    event.writeUInt32LE(this.root, 4)
    event.writeUInt32LE(window, 8)
    this.client.SendEvent(this.root, false, SUBSTRUCTURE_NOTIFY | SUBSTRUCTURE_REDIRECT, event)
  }

  /** Asks the window manager for something. */
  request(window: number, type: AtomName, values: readonly number[]): void {
    // The values start at byte 12 of 32, so five of them fit; copy drops any further ones.
    const event = Buffer.alloc(32)
    event[0] = CLIENT_MESSAGE
    event[1] = 32
    event.writeUInt32LE(window, 4)
    event.writeUInt32LE(this.atom(type), 8)
    toBytes(values).copy(event, 12)
    this.client.SendEvent(this.root, false, SUBSTRUCTURE_NOTIFY | SUBSTRUCTURE_REDIRECT, event)
  }

  close(): void {
    this.client.terminate()
  }

  private intern(name: AtomName): Promise<void> {
    return new Promise((resolve, reject) => {
      this.client.InternAtom(false, name, (error, atom) => {
        if (error) return reject(new Error(`No atom ${name}`, { cause: error }))
        this.atoms.set(name, atom)
        resolve()
      })
    })
  }

  private property(window: number, name: AtomName): Promise<Buffer> {
    return new Promise((resolve, reject) => {
      // The length of 1000 units lets through at most 4000 bytes; the rest of a longer property is
      // cut off. Type 0 accepts a property of any type.
      this.client.GetProperty(0, window, this.atom(name), 0, 0, 1000, (error, value) => {
        if (error) reject(new Error(`The window has no ${name}`, { cause: error }))
        else resolve(value.data)
      })
    })
  }
}

/**
 * writeUInt32LE throws on a negative number, so the shift first turns -1 into 4294967295, which
 * has the same bits.
 */
function toBytes(values: readonly number[]): Buffer {
  const bytes = Buffer.alloc(values.length * 4)
  for (const [index, value] of values.entries()) bytes.writeUInt32LE(value >>> 0, index * 4)
  return bytes
}
