/** To-do lists that the user has pinned to the desktop, each in a small window of its own. */
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { appEvent } from '../../base/event/app_event.ts'
import { isRecord } from '../../base/is_record.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { readStored, writeWholeFile } from '../../base/node/whole_file.ts'
import type { NotifyMsgMessage } from '../../base/page_notices.ts'
import { closeAfterSave } from '../lifecycle/last_save.ts'
import { removeDesktopTray, showDesktopTray } from '../lifecycle/tray.ts'
import { type MainService, mainReady } from '../main_context.ts'
import { onPageMessage } from '../messaging/page_messages.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { type NotePlace, noteBounds } from './desktop_note_place.ts'
import { type CloseEvent, Window } from './window.ts'

interface PinnedList {
  /** The list's local id. */
  readonly dirId: string
  readonly pos?: NotePlace
  /** Stays above other windows. */
  readonly top: boolean
}

class DesktopNoteWindow extends Window<PinnedList> {
  protected readonly bridge = 'desktop_note_api'

  name(): string {
    return 'desktop-note'
  }

  protected async initWindow({ pos, top }: PinnedList): Promise<WindowOptions> {
    const { shell } = await mainReady
    return {
      ...noteBounds(pos, await shell.workAreas(), (await shell.display()).workArea),
      minWidth: 250,
      minHeight: 250,
      minimizable: false,
      maximizable: false,
      alwaysOnTop: top,
      skipTaskbar: true,
    }
  }

  override background(): string {
    return '#FEF3A4'
  }

  protected override onCreated(window: ShellWindow, { dirId }: PinnedList): void {
    window.on('did-finish-load', () =>
      this.notify('notify_msg', { event: 'update', dirId, top: window.isAlwaysOnTop() }),
    )
    window.on('always-on-top-changed', (top) => desktopNoteManager.change(dirId, { top }))
    const keepPlace = () => {
      const { x, y, width: w, height: h } = window.getBounds()
      desktopNoteManager.change(dirId, { pos: { x, y, w, h } })
    }
    window.on('moved', keepPlace)
    window.on('resized', keepPlace)
    window.once('closed', () => desktopNoteManager.forget(dirId, this))
  }

  /** The keys stay with the window in which the user writes. */
  protected override onShow(window: ShellWindow): boolean {
    window.show(false)
    return true
  }

  /** By the window system's own ways: the list stays pinned, and its note comes back with the next start. */
  protected override onClose(event: CloseEvent): void {
    if (this.window) closeAfterSave(event, this.window)
  }

  /** One that may lie under other windows comes up only with the focus. */
  raise(): void {
    this.window?.show(!this.window.isAlwaysOnTop())
  }

  hide(): void {
    this.window?.hide()
  }
}

/** Keeps what each user has pinned, and where it lay. */
class DesktopNoteManager {
  private readonly windows = new Map<string, DesktopNoteWindow>()
  private file = ''
  private content: Record<string, unknown> = {}
  private list: readonly PinnedList[] = []
  /** Moving a window stores many times in a row: the last one must be the one that stays. */
  private stored: Promise<unknown> = Promise.resolve()

  /** The core answers: the notes show what it holds. */
  async login(userId: string): Promise<void> {
    this.file = join(appFolders().cacheRoot, 'data', userId, 'desktop.json')
    await this.stored
    const stored = await readStored(this.file, (bytes) => readContent(JSON.parse(bytes.toString('utf8'))))
    if (stored.kind === 'damaged') logger.error('[desktop_notes] a damaged file was set aside', stored.setAsidePath)
    this.content = stored.kind === 'found' ? stored.value : { version: 1, active: 0 }
    this.list = pinnedLists(this.content['list'])
    await Promise.all(this.list.map((pinned) => this.show(pinned)))
  }

  /** The file keeps what is pinned for the next login. */
  logout(): void {
    this.file = ''
    this.list = []
    for (const window of this.windows.values()) window.destroy()
    this.windows.clear()
    removeDesktopTray()
  }

  async add(dirId: string): Promise<void> {
    if (!this.file) return
    let pinned = this.list.find((one) => one.dirId === dirId)
    if (!pinned) this.store([...this.list, (pinned = { dirId, top: true })])
    await this.show(pinned)
  }

  remove(dirId: string): void {
    if (this.list.some((one) => one.dirId === dirId)) this.store(this.list.filter((one) => one.dirId !== dirId))
    const window = this.windows.get(dirId)
    window?.destroy()
    this.forget(dirId, window)
  }

  /** The window has gone. Its list may still be pinned, and a new window may have taken its place. */
  forget(dirId: string, window: DesktopNoteWindow | undefined): void {
    if (this.windows.get(dirId) !== window) return
    this.windows.delete(dirId)
    if (!this.windows.size) removeDesktopTray()
  }

  change(dirId: string, fields: Partial<PinnedList>): void {
    if (this.list.some((one) => one.dirId === dirId))
      this.store(this.list.map((one) => (one.dirId === dirId ? { ...one, ...fields } : one)))
  }

  notify(message: NotifyMsgMessage): void {
    if ('dirId' in message) this.windows.get(String(message.dirId))?.notify('notify_msg', message)
  }

  showAll(): void {
    for (const window of this.windows.values()) window.raise()
  }

  hideAll(): void {
    for (const window of this.windows.values()) window.hide()
  }

  private async show(pinned: PinnedList): Promise<void> {
    let window = this.windows.get(pinned.dirId)
    if (!window) this.windows.set(pinned.dirId, (window = new DesktopNoteWindow()))
    showDesktopTray(this)
    await window.show(pinned)
  }

  private store(list: readonly PinnedList[]): void {
    this.list = list
    const { file, content } = this
    if (!file) return
    this.stored = this.stored
      .then(() => mkdir(dirname(file), { recursive: true }))
      .then(() => writeWholeFile(file, JSON.stringify({ ...content, list })))
      .catch((error: unknown) => logger.error('[desktop_notes] places could not be saved', error))
  }
}

export const desktopNoteManager = new DesktopNoteManager()

export const desktopNotes: MainService = {
  register({ shell: { channels } }) {
    const report = (error: unknown) => logger.error('[desktop_notes] a note could not be shown', error)
    onPageMessage(channels, 'notify_desktop_note', (_event, { event, localId }) => {
      if (event === 'add') desktopNoteManager.add(localId).catch(report)
      else desktopNoteManager.remove(localId)
    })
    onPageMessage(channels, 'notify_msg', (_event, message) => desktopNoteManager.notify(message))
    appEvent.on('signed-out', () => desktopNoteManager.logout())
  },
}

function readContent(stored: unknown): Record<string, unknown> {
  if (!isRecord(stored)) throw new TypeError('desktop.json holds no object')
  return stored
}

function pinnedLists(stored: unknown): PinnedList[] {
  const entries = Array.isArray(stored) ? stored.filter(isRecord) : []
  return entries.flatMap(({ dirId, pos, top }) =>
    typeof dirId === 'string' && dirId ? [{ dirId, ...(isRecord(pos) && { pos }), top: top !== false }] : [],
  )
}
