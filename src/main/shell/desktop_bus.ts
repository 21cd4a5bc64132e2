import { existsSync } from 'node:fs'
import { join } from 'node:path'
import dbus, { type MessageBus } from 'dbus-next'

const CONNECT_MS = 3_000
const SYSTEM_SOCKET = '/var/run/dbus/system_bus_socket'

/** The user's desktop bus (D-Bus); undefined where there is none. */
export function openDesktopBus(): Promise<MessageBus | undefined> {
  const address = process.env.DBUS_SESSION_BUS_ADDRESS ?? usualAddress()
  return connected(address ? () => dbus.sessionBus({ busAddress: address }) : undefined)
}

/** The machine's bus; undefined where there is none. */
export function openSystemBus(): Promise<MessageBus | undefined> {
  const isThere = process.env.DBUS_SYSTEM_BUS_ADDRESS ?? existsSync(SYSTEM_SOCKET)
  return connected(isThere ? () => dbus.systemBus() : undefined)
}

function connected(open: (() => MessageBus) | undefined): Promise<MessageBus | undefined> {
  return new Promise((resolve) => {
    if (!open) return resolve(undefined)
    const late = setTimeout(resolve, CONNECT_MS, undefined)
    const settle = (bus: MessageBus | undefined) => {
      clearTimeout(late)
      resolve(bus)
    }
    try {
      const bus = open()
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
