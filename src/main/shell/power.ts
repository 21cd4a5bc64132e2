import { EventEmitter } from 'node:events'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { MessageBus } from 'dbus-next'
import { openSystemBus } from './desktop_bus.ts'

const LOGIN = 'org.freedesktop.login1'
const UPOWER = 'org.freedesktop.UPower'

interface PowerEvents {
  suspend: []
  shutdown: []
  'lock-screen': []
  'on-battery': []
  'on-ac': []
}

/** What the system tells about sleep, lock and mains power (Linux). Where it tells nothing, there are no events. */
export class PowerMonitor extends EventEmitter<PowerEvents> {
  private readonly bus: MessageBus | undefined

  static async start(): Promise<PowerMonitor> {
    const bus = process.platform === 'linux' ? await openSystemBus() : undefined
    const monitor = new PowerMonitor(bus)
    if (bus) await Promise.allSettled([monitor.watchLogin(bus), monitor.watchSupply(bus)])
    return monitor
  }

  private constructor(bus: MessageBus | undefined) {
    super()
    this.bus = bus
  }

  stop(): void {
    this.bus?.disconnect()
    this.removeAllListeners()
  }

  private async watchLogin(bus: MessageBus): Promise<void> {
    const login = await bus.getProxyObject(LOGIN, '/org/freedesktop/login1')
    const manager = login.getInterface(`${LOGIN}.Manager`)
    manager.on('PrepareForSleep', (isBefore: boolean) => isBefore && this.emit('suspend'))
    manager.on('PrepareForShutdown', (isBefore: boolean) => isBefore && this.emit('shutdown'))
    const session = await bus.getProxyObject(LOGIN, '/org/freedesktop/login1/session/auto')
    session.getInterface(`${LOGIN}.Session`).on('Lock', () => this.emit('lock-screen'))
  }

  private async watchSupply(bus: MessageBus): Promise<void> {
    const supply = await bus.getProxyObject(UPOWER, '/org/freedesktop/UPower')
    const properties = supply.getInterface('org.freedesktop.DBus.Properties')
    properties.on('PropertiesChanged', (_name: string, changed: { OnBattery?: { value: boolean } }) => {
      if (changed.OnBattery) this.emit(changed.OnBattery.value ? 'on-battery' : 'on-ac')
    })
  }
}

/** Whether a battery drives this computer now; false where there is none. */
export function isOnBattery(folder = '/sys/class/power_supply'): boolean {
  if (process.platform !== 'linux') return false
  const read = (supply: string, name: string) => {
    try {
      return readFileSync(join(folder, supply, name), 'utf8').trim()
    } catch {
      return '' // this kind of supply does not say
    }
  }
  let supplies: string[]
  try {
    supplies = readdirSync(folder)
  } catch {
    return false // a machine without any
  }
  const isDischarging = supplies.some((supply) => read(supply, 'status') === 'Discharging')
  return isDischarging && !supplies.some((supply) => read(supply, 'online') === '1')
}
