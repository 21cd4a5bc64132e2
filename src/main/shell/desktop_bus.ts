import { existsSync } from 'node:fs'
import { join } from 'node:path'
import dbus, { type MessageBus } from 'dbus-next'

const CONNECT_MS = 3_000

/** The user's desktop bus (D-Bus); undefined where there is none. */
export function openDesktopBus(): Promise<MessageBus | undefined> {
  return new Promise((resolve) => {
    const late = setTimeout(resolve, CONNECT_MS, undefined)
    const settle = (bus: MessageBus | undefined) => {
      clearTimeout(late)
      resolve(bus)
    }
    const busAddress = process.env.DBUS_SESSION_BUS_ADDRESS ?? usualAddress()
    if (!busAddress) return settle(undefined)
    try {
      const bus = dbus.sessionBus({ busAddress })
      bus.on('connect', () => settle(bus))
      bus.on('error', () => settle(undefined)) // later ones end the calls that are under way
    } catch {
      settle(undefined) // an address that leads nowhere
    }
  })
}

function usualAddress(): string | undefined {
  const socket = join(process.env.XDG_RUNTIME_DIR ?? `/run/user/${process.getuid?.()}`, 'bus')
  return existsSync(socket) ? `unix:path=${socket}` : undefined
}
