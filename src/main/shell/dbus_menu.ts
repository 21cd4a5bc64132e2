import dbus from 'dbus-next'
import { labelOf, type MenuItem } from './menu.ts'

const { Variant } = dbus
type Properties = Record<string, InstanceType<typeof Variant>>
/** A menu entry as it goes over the bus: number, properties, entries below it. */
type Entry = [number: number, properties: Properties, entries: InstanceType<typeof Variant>[]]

const ROOT = 0

/** A menu that a Linux panel shows for the program (com.canonical.dbusmenu). */
export class DbusMenu extends dbus.interface.Interface {
  Version = 3
  Status = 'normal'
  TextDirection = 'ltr'
  IconThemePath: string[] = []
  private revision = 1
  private items = new Map<number, MenuItem>()
  private entries = new Map<number, Entry>([[ROOT, [ROOT, {}, []]]])

  constructor() {
    super('com.canonical.dbusmenu')
  }

  set(items: readonly MenuItem[]): void {
    this.items = new Map()
    this.entries = new Map()
    this.entries.set(ROOT, [ROOT, { 'children-display': new Variant('s', 'submenu') }, this.below(items)])
    this.revision++
    this.LayoutUpdated()
  }

  GetLayout(parent: number): [number, Entry] {
    return [this.revision, this.entries.get(parent) ?? [parent, {}, []]]
  }

  GetGroupProperties(numbers: number[]): [number, Properties][] {
    const wanted = numbers.length ? numbers : [...this.entries.keys()]
    return wanted.map((number) => [number, this.entries.get(number)?.[1] ?? {}])
  }

  GetProperty(number: number, name: string): InstanceType<typeof Variant> {
    return this.entries.get(number)?.[1][name] ?? new Variant('s', '')
  }

  Event(number: number, type: string): void {
    if (type === 'clicked') this.items.get(number)?.click?.({}, undefined)
  }

  EventGroup(events: [number, string, unknown, number][]): number[] {
    for (const [number, type] of events) this.Event(number, type)
    return []
  }

  AboutToShow(): boolean {
    return false
  }

  AboutToShowGroup(): [number[], number[]] {
    return [[], []]
  }

  LayoutUpdated(): [number, number] {
    return [this.revision, ROOT]
  }

  private below(items: readonly MenuItem[]): InstanceType<typeof Variant>[] {
    return items
      .filter((item) => item.visible !== false)
      .map((item) => {
        const number = this.items.size + 1
        this.items.set(number, item)
        const entry: Entry = [number, propertiesOf(item), this.below(item.submenu ?? [])]
        this.entries.set(number, entry)
        return new Variant('(ia{sv}av)', entry)
      })
  }
}

function propertiesOf(item: MenuItem): Properties {
  if (item.type === 'separator') return { type: new Variant('s', 'separator') }
  return {
    // an underscore would mark the next letter
    label: new Variant('s', labelOf(item).replaceAll('_', '__')),
    enabled: new Variant('b', item.enabled !== false),
    ...(item.type === 'checkbox' && {
      'toggle-type': new Variant('s', 'checkmark'),
      'toggle-state': new Variant('i', item.checked ? 1 : 0),
    }),
    ...(item.submenu && { 'children-display': new Variant('s', 'submenu') }),
  }
}

DbusMenu.configureMembers({
  properties: {
    Version: { signature: 'u', access: 'read' },
    Status: { signature: 's', access: 'read' },
    TextDirection: { signature: 's', access: 'read' },
    IconThemePath: { signature: 'as', access: 'read' },
  },
  methods: {
    GetLayout: { inSignature: 'iias', outSignature: 'u(ia{sv}av)' },
    GetGroupProperties: { inSignature: 'aias', outSignature: 'a(ia{sv})' },
    GetProperty: { inSignature: 'is', outSignature: 'v' },
    Event: { inSignature: 'isvu', outSignature: '' },
    EventGroup: { inSignature: 'a(isvu)', outSignature: 'ai' },
    AboutToShow: { inSignature: 'i', outSignature: 'b' },
    AboutToShowGroup: { inSignature: 'ai', outSignature: 'aiai' },
  },
  signals: { LayoutUpdated: { signature: 'ui' } },
})
