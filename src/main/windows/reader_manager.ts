/** Each open book has a window of its own. */
import { join } from 'node:path'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import type { NotifyReaderMessage } from '../../base/page_notices.ts'
import { ZipCache } from '../books/zip_cache.ts'
import { closeAfterSave } from '../lifecycle/last_save.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import type { OpeningRecord } from './secondary_window.ts'
import { type CloseEvent, Window } from './window.ts'

/** The book that a window shows; its page gets the whole record. */
type BookRequest = OpeningRecord & { readonly localId: string }

class ReaderWindow extends Window<BookRequest> {
  protected readonly bridge = 'reader_api'
  /** The unpacked book, for as long as the window shows it. */
  folder = ''

  name(): string {
    return 'reader'
  }

  protected override pageName({ type }: BookRequest): string {
    return String(type).toLowerCase() === 'pdf' ? 'pdf-viewer' : 'reader'
  }

  protected initWindow(): WindowOptions {
    return { width: 1080, height: 680, minWidth: 600, minHeight: 680 }
  }

  protected override onCreated(window: ShellWindow, record: BookRequest): void {
    window.on('did-finish-load', () => this.notify('get_data', record))
    window.once('closed', () => readerManager.close(record.localId))
  }

  /** Its last place is told first, also when the window system closes it. */
  protected override onClose(event: CloseEvent): void {
    if (this.window) closeAfterSave(event, this.window)
  }

  raise(): void {
    this.window?.restore()
    this.window?.show()
    this.window?.focus()
  }

  has(window: ShellWindow): boolean {
    return this.window === window
  }
}

class ReaderManager {
  private readonly windows = new Map<string, ReaderWindow>()

  async show(record: OpeningRecord): Promise<void> {
    const { localId } = record
    if (typeof localId !== 'string' || !localId) return logger.warn('[reader] a book without an id cannot be opened')
    const open = this.windows.get(localId)
    if (open?.exist()) return open.raise()
    const window = open ?? new ReaderWindow()
    this.windows.set(localId, window)
    await window.show({ ...record, localId })
  }

  notify(message: NotifyReaderMessage): void {
    this.windows.get(message.localId)?.notify('notify_reader', message)
  }

  close(localId: string): void {
    this.windows.delete(localId)
  }

  /** Remembers which unpacked book a window shows. */
  keepFolder(sender: ShellWindow, folder: string): void {
    for (const window of this.windows.values()) if (window.has(sender)) window.folder = folder
  }

  isOpen(folder: string): boolean {
    return [...this.windows.values()].some((window) => window.folder === folder)
  }
}

export const readerManager = new ReaderManager()

let zipCache: ZipCache | undefined

export const readerWindows: MainService = {
  register({ shell: { channels } }) {
    const cache = new ZipCache(join(appFolders().cacheRoot, 'reader_cache'), undefined, undefined, (folder) =>
      readerManager.isOpen(folder),
    )
    zipCache = cache
    handlePageRequest(channels, 'get-zip-file', async ({ sender }, path) => {
      const folder = await cache.get(path)
      if (folder) readerManager.keepFolder(sender, folder)
      return folder
    })
    onPageMessage(channels, 'notify_reader', (_event, message) => readerManager.notify(message))
  },
  stop() {
    zipCache?.stop()
  },
}
