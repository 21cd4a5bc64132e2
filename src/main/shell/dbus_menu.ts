import dbus from 'dbus-next'
import { labelOf, type MenuItem } from './menu.ts'

const { Variant } = dbus
type Properties = Record<string, InstanceType<typeof Variant>>
/** A menu entry as it goes over the bus: number, properties, entries below it. */
type Entry = [number: number, properties: Properties, entries: InstanceType<typeof Variant>[]]

const ROOT = 0

/** A list of items that a Linux panel shows for the program (com.canonical.dbusmenu). They are numbered from 1. */
export class DbusMenu extends dbus.interface.Interface {
  Version = 3
  Status = 'normal'
  TextDirection = 'ltr'
  IconThemePath: string[] = []
  private revision = 1
  private items: readonly MenuItem[] = []

  constructor() {
    super('com.canonical.dbusmenu')
  }

  set(items: readonly MenuItem[]): void {
    this.items = items
    this.revision++
    this.LayoutUpdated()
  }

  GetLayout(parent: number): [number, Entry] {
    return [this.revision, this.entryOf(parent)]
  }

  GetGroupProperties(numbers: number[]): [number, Properties][] {
    const wanted = numbers.length ? numbers : Array.from({ length: this.items.length + 1 }, (_, number) => number)
    return wanted.map((number) => [number, this.propertiesOf(number)])
  }

  GetProperty(number: number, name: string): InstanceType<typeof Variant> {
    return this.propertiesOf(number)[name] ?? new Variant('s', '')
  }

  Event(number: number, type: string): void {
    if (type === 'clicked') this.items[number - 1]?.click?.({}, undefined)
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

  private entryOf(number: number): Entry {
    const below = number === ROOT ? this.items.map((_item, place) => this.entryOf(place + 1)) : []
    return [number, this.propertiesOf(number), below.map((entry) => new Variant('(ia{sv}av)', entry))]
  }

  private propertiesOf(number: number): Properties {
    if (number === ROOT) return { 'children-display': new Variant('s', 'submenu') }
    const item = this.items[number - 1]
    if (!item) return {}
    if (item.type === 'separator') return { type: new Variant('s', 'separator') }
    // an underscore would mark the next letter
    return { label: new Variant('s', labelOf(item).replaceAll('_', '__')) }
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
