import dbus, { type MessageBus } from 'dbus-next'
import { DbusMenu } from './dbus_menu.ts'
import { openDesktopBus } from './desktop_bus.ts'
import type { MenuItem } from './menu.ts'
import { HelperTray } from './helper_tray.ts'

const WATCHER = 'org.kde.StatusNotifierWatcher'
let lastTray = 0

export interface TrayOptions {
  readonly title: string
  /** Picture file. */
  readonly icon: string
  readonly onClick: () => void
}

export interface TrayIcon {
  /** False where the desktop has no place for it. */
  readonly isShown: boolean
  setMenu(items: readonly MenuItem[]): void
  destroy(): void
}

/** The program's icon with its menu, where the desktop has a place for it. */
export const createTray = async (options: TrayOptions, platform = process.platform): Promise<TrayIcon> =>
  platform === 'win32' || platform === 'darwin' ? new HelperTray(options, platform) : Tray.create(options)

/** The program's icon in the panel with its menu (StatusNotifierItem). Where there is no panel, nothing shows. */
export class Tray implements TrayIcon {
  /** A panel has taken the icon. */
  isShown = false
  private readonly bus: MessageBus | undefined
  private readonly menu = new DbusMenu()
  private readonly name = `org.kde.StatusNotifierItem-${process.pid}-${++lastTray}`

  static async create(options: TrayOptions): Promise<Tray> {
    const bus = await openDesktopBus()
    const tray = new Tray(bus)
    if (bus) await tray.publish(bus, options)
    return tray
  }

  private constructor(bus: MessageBus | undefined) {
    this.bus = bus
  }

  setMenu(items: readonly MenuItem[]): void {
    this.menu.set(items)
  }

  destroy(): void {
    this.isShown = false
    this.bus?.disconnect()
  }

  private async publish(bus: MessageBus, options: TrayOptions): Promise<void> {
    const { name } = this
    await bus.requestName(name, 0)
    bus.export('/StatusNotifierItem', new TrayItem(options))
    bus.export('/MenuBar', this.menu)
    const names = await bus.getProxyObject('org.freedesktop.DBus', '/org/freedesktop/DBus')
    // a panel that starts later, or again
    names.getInterface('org.freedesktop.DBus').on('NameOwnerChanged', (owned: string, _old: string, owner: string) => {
      if (owned !== WATCHER) return
      if (owner) void this.register(bus)
      else this.isShown = false
    })
    await this.register(bus)
  }

  private async register(bus: MessageBus): Promise<void> {
    try {
      const watcher = await bus.getProxyObject(WATCHER, '/StatusNotifierWatcher')
      await watcher.getInterface(WATCHER).RegisterStatusNotifierItem?.(this.name)
      this.isShown = true
    } catch {
      this.isShown = false // no panel, or one without a tray
    }
  }
}

class TrayItem extends dbus.interface.Interface {
  Category = 'ApplicationStatus'
  Status = 'Active'
  WindowId = 0
  ItemIsMenu = false
  Menu = '/MenuBar'
  Id = 'strivo'
  Title: string
  IconName: string
  ToolTip: [string, unknown[], string, string]
  private readonly onClick: () => void

  constructor({ title, icon, onClick }: TrayOptions) {
    super('org.kde.StatusNotifierItem')
    this.Title = title
    this.IconName = icon
    this.ToolTip = [icon, [], title, '']
    this.onClick = onClick
  }

  Activate(): void {
    this.onClick()
  }

  SecondaryActivate(): void {}
  ContextMenu(): void {}
  Scroll(): void {}
}

const READ = 'read'
TrayItem.configureMembers({
  properties: {
    Category: { signature: 's', access: READ },
    Id: { signature: 's', access: READ },
    Title: { signature: 's', access: READ },
    Status: { signature: 's', access: READ },
    WindowId: { signature: 'i', access: READ },
    IconName: { signature: 's', access: READ },
    ItemIsMenu: { signature: 'b', access: READ },
    Menu: { signature: 'o', access: READ },
    ToolTip: { signature: '(sa(iiay)ss)', access: READ },
  },
  methods: {
    Activate: { inSignature: 'ii' },
    SecondaryActivate: { inSignature: 'ii' },
    ContextMenu: { inSignature: 'ii' },
    Scroll: { inSignature: 'is' },
  },
})

/** Shows a short notice of the desktop; false when the desktop shows none. */
export async function notify(notice: { title: string; body: string; icon?: string }): Promise<boolean> {
  const bus = await openDesktopBus()
  if (!bus) return false
  try {
    const object = await bus.getProxyObject('org.freedesktop.Notifications', '/org/freedesktop/Notifications')
    const { title, body, icon = '' } = notice
    const ownTime = -1
    await object.getInterface('org.freedesktop.Notifications').Notify?.('strivo', 0, icon, title, body, [], {}, ownTime)
    return true
  } catch {
    return false // no notification service
  } finally {
    bus.disconnect()
  }
}
