import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import dbus from 'dbus-next'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ATTEMPT_MS } from '../../../dev/time_limits.ts'
import { isOnBattery, PowerMonitor } from './power.ts'
import { hasPrograms, startBus } from './test_programs.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

class Manager extends dbus.interface.Interface {
  PrepareForSleep(isBefore: boolean): boolean {
    return isBefore
  }
  PrepareForShutdown(isBefore: boolean): boolean {
    return isBefore
  }
}
Manager.configureMembers({ signals: { PrepareForSleep: { signature: 'b' }, PrepareForShutdown: { signature: 'b' } } })

class Session extends dbus.interface.Interface {
  Lock(): void {}
}
Session.configureMembers({ signals: { Lock: { signature: '' } } })

class Supply extends dbus.interface.Interface {
  OnBattery = false
}
Supply.configureMembers({ properties: { OnBattery: { signature: 'b', access: 'read' } } })

test.skipIf(!hasPrograms('dbus-daemon'))(
  'the system tells before it sleeps, locks, ends or changes its power',
  async () => {
    const { address, daemon } = await startBus()
    onTestFinished(() => void daemon.kill())
    vi.stubEnv('DBUS_SYSTEM_BUS_ADDRESS', address)
    const system = dbus.systemBus()
    const manager = new Manager('org.freedesktop.login1.Manager')
    const session = new Session('org.freedesktop.login1.Session')
    const supply = new Supply('org.freedesktop.UPower')
    system.export('/org/freedesktop/login1', manager)
    system.export('/org/freedesktop/login1/session/auto', session)
    system.export('/org/freedesktop/UPower', supply)
    await system.requestName('org.freedesktop.login1', 0)
    await system.requestName('org.freedesktop.UPower', 0)

    const monitor = await PowerMonitor.start()
    const told: string[] = []
    for (const event of ['suspend', 'shutdown', 'lock-screen', 'on-battery', 'on-ac'] as const) {
      monitor.on(event, () => told.push(event))
    }
    await vi.waitFor(() => {
      told.length = 0
      manager.PrepareForSleep(true)
      manager.PrepareForSleep(false) // awake again
      manager.PrepareForShutdown(true)
      session.Lock()
      dbus.interface.Interface.emitPropertiesChanged(supply, { OnBattery: true }, [])
      dbus.interface.Interface.emitPropertiesChanged(supply, { OnBattery: false }, [])
      return vi.waitFor(
        () => expect(told).toEqual(['suspend', 'shutdown', 'lock-screen', 'on-battery', 'on-ac']),
        ATTEMPT_MS,
      )
    })
    monitor.stop()
    system.disconnect()
    vi.unstubAllEnvs()
  },
)

test.each([
  ['a battery alone', { BAT0: { status: 'Discharging' } }, true],
  ['a battery beside mains power', { AC: { online: '1' }, BAT0: { status: 'Discharging' } }, false],
  ['a battery that is charged', { AC: { online: '1' }, BAT0: { status: 'Charging' } }, false],
  ['no battery', {}, false],
])('%s', async (_case, supplies, isExpected) => {
  const folder = mkdtempSync(join(tmpdir(), 'power-'))
  for (const [supply, values] of Object.entries(supplies)) {
    mkdirSync(join(folder, supply))
    for (const [name, value] of Object.entries(values)) writeFileSync(join(folder, supply, name), `${value}\n`)
  }
  expect(isOnBattery(folder)).toBe(isExpected)
  await removeFolder(folder)
})
