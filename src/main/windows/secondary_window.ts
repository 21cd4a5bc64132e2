import type { NewWindowRequest } from '../../base/page_records.ts'
import { closeAfterSave, isWrittenIn } from '../lifecycle/last_save.ts'
import { mainContext } from '../main_context.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { type CloseEvent, Window } from './window.ts'
import { WINDOW_KINDS, type WindowKind, type WindowKindName } from './window_kinds.ts'

export type OpeningRecord = Partial<NewWindowRequest>

/** A dialog or tool window: one for each kind, made from the table of kinds. */
export class SecondaryWindow extends Window<OpeningRecord> {
  protected readonly kindName: WindowKindName
  protected readonly kind: WindowKind
  protected readonly bridge: WindowKind['bridge']

  constructor(kindName: WindowKindName) {
    super()
    this.kindName = kindName
    this.kind = WINDOW_KINDS[kindName]
    this.bridge = this.kind.bridge
  }

  name(): string {
    return this.kindName
  }

  override background(isDark: boolean): string {
    return (!isDark && this.kind.background) || super.background(isDark)
  }

  override async show(record: OpeningRecord): Promise<void> {
    const wasOpen = this.exist()
    await super.show(record)
    if (wasOpen && this.kind.getsData === 'again') this.notify('get_data', record)
  }

  protected initWindow(record: OpeningRecord): WindowOptions {
    const parent = this.kind.parent && windowById(record.parentId)
    return { ...this.kind.options, ...(parent && { parent }) }
  }

  protected override onCreated(window: ShellWindow, record: OpeningRecord): void {
    const { title, getsData } = this.kind
    window.on('did-finish-load', () => {
      if (title) window.setTitle(title).catch(() => undefined) // the window has just closed
      if (getsData) this.notify('get_data', record)
    })
  }

  protected override onShow(): boolean {
    return this.kind.showsItself ?? false
  }

  protected override onClose(event: CloseEvent): void {
    const { window, kind, kindName } = this
    if (!window) return
    if (kind.isPersistent) {
      event.preventDefault()
      window.hide()
    } else if (isWrittenIn(kindName)) closeAfterSave(event, window)
  }
}

export class PreviewWindow extends SecondaryWindow {
  protected override hideByKey(window: ShellWindow): void {
    window.destroy()
  }
}

/** Each request has a window of its own, which its page shows when it is ready. */
export class ExportWindow extends SecondaryWindow {
  override async show(record: OpeningRecord): Promise<void> {
    this.destroy()
    this.window = undefined
    await super.show(record)
  }
}

/** Its parent is dimmed while it is open. */
export class AddArticleWindow extends SecondaryWindow {
  protected override onCreated(window: ShellWindow, record: OpeningRecord): void {
    super.onCreated(window, record)
    window.once('show', () => window.getParent()?.send('show-add-article-mask'))
    window.once('closed', () => windowById(record.parentId)?.send('hide-add-article-mask'))
  }
}

/** Belongs to whichever window asked last. */
export class AppUpdateWindow extends SecondaryWindow {
  override async show(record: OpeningRecord): Promise<void> {
    await super.show(record)
    const parent = windowById(record.parentId)
    if (parent && parent !== this.window?.getParent()) this.window?.setParent(parent)
  }
}

export class PersonWindow extends SecondaryWindow {
  override async show(record: OpeningRecord): Promise<void> {
    await super.show(record)
    this.notify('notify_person', { event: 'refresh-user-info' })
  }

  protected override onClose(event: CloseEvent): void {
    this.notify('close-person-window')
    super.onClose(event)
  }
}

/** Made in the background for its page's list of transfers; only a request of another type than 1 shows it. */
export class TransferListWindow extends SecondaryWindow {
  override async show(record: OpeningRecord): Promise<void> {
    if (!this.exist()) await this.createWindow(record)
    else if (record.type !== 1) await super.show(record)
  }
}

const windowById = (id: unknown): ShellWindow | undefined =>
  [...(mainContext?.shell.windows ?? [])].find((window) => window.id === id)
