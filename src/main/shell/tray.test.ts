import type { ChildProcess } from 'node:child_process'
import dbus from 'dbus-next'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { hasPrograms, startBus, Watcher } from './test_programs.ts'
import { notify, Tray } from './tray.ts'

/** A bus of our own, and on it the parts of a panel that the tray needs. */
let daemon: ChildProcess | undefined
const isPossible = hasPrograms('dbus-daemon')

class Notifications extends dbus.interface.Interface {
  readonly shown: string[] = []
  Notify(_program: string, _replaced: number, _icon: string, title: string, body: string): number {
    return this.shown.push(`${title}: ${body}`)
  }
}
Notifications.configureMembers({ methods: { Notify: { inSignature: 'susssasa{sv}i', outSignature: 'u' } } })

beforeAll(async () => {
  if (!isPossible) return
  const bus = await startBus()
  daemon = bus.daemon
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', bus.address)
})

afterAll(() => {
  vi.unstubAllEnvs()
  daemon?.kill()
})

test.skipIf(!isPossible)(
  'a panel that starts later shows the icon and its changing menu; notices reach the desktop',
  async () => {
    const clicks: string[] = []
    const tray = await Tray.create({ title: '墨笺笔记', icon: '/icon.png', onClick: () => clicks.push('icon') })
    expect(tray.isShown).toBe(false)
    expect(await notify({ title: 'a', body: 'b' })).toBe(false)

    const panel = dbus.sessionBus()
    const watcher = new Watcher()
    const notifications = new Notifications('org.freedesktop.Notifications')
    panel.export('/StatusNotifierWatcher', watcher)
    panel.export('/org/freedesktop/Notifications', notifications)
    await panel.requestName('org.kde.StatusNotifierWatcher', 0)
    await panel.requestName('org.freedesktop.Notifications', 0)
    await vi.waitFor(() => expect(tray.isShown).toBe(true))

    const [name = ''] = watcher.registered
    const item = (await panel.getProxyObject(name, '/StatusNotifierItem')).getInterface('org.kde.StatusNotifierItem')
    await item.Activate?.(0, 0)
    const menu = (await panel.getProxyObject(name, '/MenuBar')).getInterface('com.canonical.dbusmenu')
    let changes = 0
    menu.on('LayoutUpdated', () => changes++)
    // a call that is answered comes after the subscription
    await menu.AboutToShow?.(0)
    for (const [round, label] of ['打开', '退出'].entries()) {
      tray.setMenu([{ type: 'separator' }, { label, click: () => clicks.push(label) }])
      await vi.waitFor(() => expect(changes).toBe(round + 1))
      const [, layout] = (await menu.GetLayout?.(0, -1, [])) ?? []
      const [number, properties] = layout[2][1].value
      expect(properties.label.value).toBe(label)
      await menu.Event?.(number, 'clicked', new dbus.Variant('s', ''), 0)
    }
    expect(clicks).toEqual(['icon', '打开', '退出'])

    expect(await notify({ title: '事件提醒', body: '正文' })).toBe(true)
    expect(notifications.shown).toEqual(['事件提醒: 正文'])
    tray.destroy()
    panel.disconnect()
  },
)
