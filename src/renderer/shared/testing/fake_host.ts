import type { BridgeConstants, FileStatus } from '../../../base/bridge_calls.ts'
import type { MainMessages, PageMessages, PageRequests, PageSyncRequests } from '../../../base/page_channels.ts'
import type { PageHost } from '../../../base/page_host.ts'
import { PROTECTED_PREFIX } from '../../../base/page_storage.ts'

export type Answers = PageRequests & PageSyncRequests
type Handler = (...args: never[]) => unknown

/** The main process in memory: files, a clipboard, settings, and a record of what the page sent. */
export class FakeHost implements PageHost {
  /** The one-way messages that the page has sent, oldest first. */
  readonly sent: { channel: string; args: unknown[] }[] = []
  readonly files = new Map<string, string | Uint8Array>()
  readonly paths = new WeakMap<File, string>()
  /** The drafts that the main process keeps, by page. */
  readonly keptDrafts = new Map<string, readonly unknown[]>()
  private readonly listeners = new Map<string, Set<(...args: unknown[]) => void>>()
  private readonly own = new Map<string, Handler>()
  private readonly usual: Partial<Answers> = usualAnswers(this.files, this.keptDrafts)

  /** Answers a request of the page; without it the usual one holds. */
  answer<K extends keyof Answers>(
    channel: K,
    handler: (...args: Parameters<Answers[K]>) => ReturnType<Answers[K]> | Promise<ReturnType<Answers[K]>>,
  ): void {
    this.own.set(channel, handler as Handler)
  }

  /** A message from the main process to the page. */
  raise<K extends keyof MainMessages>(channel: K, payload: MainMessages[K]): void {
    for (const listener of this.listeners.get(channel) ?? []) listener(payload)
  }

  /** What the page has sent on one channel: the first argument of each message. */
  sentOn<K extends keyof PageMessages>(channel: K): PageMessages[K][0][] {
    return this.sent.filter((message) => message.channel === channel).map(({ args }) => args[0])
  }

  reset(): void {
    this.sent.length = 0
    this.files.clear()
    this.keptDrafts.clear()
    this.own.clear()
  }

  async invoke<T>(channel: string, ...args: unknown[]): Promise<T> {
    return (await this.call(channel, args)) as T
  }

  sendSync<T>(channel: string, ...args: unknown[]): T {
    return this.call(channel, args) as T
  }

  send(channel: string, ...args: unknown[]): void {
    this.sent.push({ channel, args })
  }

  on(channel: string, listener: (...args: unknown[]) => void): () => void {
    const own = this.listeners.get(channel) ?? new Set()
    this.listeners.set(channel, own)
    own.add(listener)
    return () => void own.delete(listener)
  }

  pathForFile(file: File): string {
    return this.paths.get(file) ?? ''
  }

  publish(name: string, value: object): void {
    // one page stands for all windows here, so the bridges join their members; and a test may replace an object
    const earlier = (globalThis as Record<string, unknown>)[name]
    Object.assign(globalThis, { [name]: Object.freeze({ ...(earlier as object | undefined), ...value }) })
  }

  private call(channel: string, args: unknown[]): unknown {
    const handler = this.own.get(channel) ?? (this.usual[channel as keyof Answers] as Handler | undefined)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    return handler(...(args as never[]))
  }
}

const CONSTANTS: BridgeConstants = {
  platform: {
    platform: 'linux',
    release: '6.1',
    mode: 'test',
    isMas: false,
    overrides: 'isAssistantOff=0,isUpdaterOff=0',
  },
  flags: {
    isMac: false,
    isWin: true,
    isWin7: false,
    isDev: false,
    isMas: false,
    isLinux: true,
    isHar: false,
    isMentraDistributionBlocked: false,
  },
  paths: {
    appData: '/app',
    cachePath: '/app/strivo',
    opencodeDataPath: '/app/strivo/vidi/data/opencode',
    logMkdirPath: '/app/strivo/log',
    tempPath: '/app/strivo/temp',
    updaterInstallLogPath: '/tmp/strivo-updater-install.log',
    pkgPath: '/app/strivo/墨笺笔记PC端更新包.deb',
    allLogPath: ['/app/strivo/log/app.log', '/app/strivo/log/note.log'],
    zipLogPath: '/app/strivo/log/log.zip',
    imagePath: '/app/strivo/data',
  },
  versions: {},
  updatePKGName: '墨笺笔记PC端更新包.deb',
  port: 46588,
  firstCorePort: 46588,
  cacheDir: '/app/strivo',
  bookPath: '/app/strivo/books',
  docuPath: '/documents/StrivoFiles',
  dirname: '/program/dist/page_bridge',
  deviceName: '测试电脑',
  language: {
    strivo: '墨笺笔记',
    open: '打开',
    desktop_show: '显示桌面便签',
    desktop_hide: '隐藏桌面便签',
    close: '退出',
  },
  locale: 'zh',
  fontSize: 'medium',
  analytics: undefined,
}

function usualAnswers(
  files: Map<string, string | Uint8Array>,
  keptDrafts: Map<string, readonly unknown[]>,
): Partial<Answers> {
  const isFolder = (path: string) => [...files.keys()].some((file) => file.startsWith(`${path}/`))
  const bytes = (path: string) => new Blob([(files.get(path) ?? '') as BlobPart])
  const text = (path: string) => {
    const content = files.get(path)
    return content instanceof Uint8Array ? new TextDecoder().decode(content) : content
  }
  const statSync = (path: string): FileStatus => {
    if (!files.has(path) && !isFolder(path)) throw new Error(`ENOENT: no such file, ${path}`)
    return { size: bytes(path).size, mtimeMs: 0, kind: files.has(path) ? 'file' : 'folder', isExecutable: false }
  }
  const rename = (from: string, to: string) => {
    files.set(to, files.get(from) ?? '')
    files.delete(from)
  }
  return {
    'bridge:start': () => ({ ...CONSTANTS }),
    'core-auth-sign-request': () => ({
      Authorization: 'Bearer test',
      'X-Core-Timestamp': '1',
      'X-Core-Nonce': 'n',
      'X-Core-Body-Sha256': 'h',
      'X-Core-Signature': 's',
    }),
    'font-size-get-sync': () => 'medium',
    'font-size-get': () => 'medium',
    'font-size-config': () => ({ level: 'medium', isAutoSet: false, recommendedLevel: 'medium' }),
    'may-log-out': () => true,
    'theme-get': () => 'light',
    'autoload-get': () => '0',
    autorun: () => false,
    'power-sleep-prevention-get': () => ({ enabled: true }),
    'power-sleep-prevention-save': (setting) => setting,
    'mentra-vidi-feature-config-get-sync': () => ({ enabled: true }),
    'mentra-vidi-feature-config-get': () => ({ enabled: true }),
    'mentra-vidi-feature-config-save': (patch) => ({ enabled: true, ...patch }),
    'silent-updater-get-state': () => ({ enabled: false, status: 'disabled', currentVersion: '5.0.1.0' }),
    read_clipboard_files: () => [],
    'unsaved-drafts-keep': ({ page, drafts }) => {
      if (drafts.length) keptDrafts.set(page, drafts)
      else keptDrafts.delete(page)
    },
    'unsaved-drafts-claim': ({ page, type }) => {
      const isWanted = (draft: unknown) => !type || (draft as { type: string }).type === type
      const left = [...keptDrafts].filter(([one]) => one !== page)
      for (const [one, drafts] of left) {
        const others = drafts.filter((draft) => !isWanted(draft))
        if (others.length) keptDrafts.set(one, others)
        else keptDrafts.delete(one)
      }
      const claimed = left.flatMap(([, drafts]) => drafts.filter(isWanted))
      if (claimed.length) keptDrafts.set(page, [...(keptDrafts.get(page) ?? []), ...claimed])
      return claimed
    },
    'unsaved-text-keep': () => {},
    set_proxy: () => true,
    'bridge:encrypt': (secret) => `encrypted(${secret})`,
    'bridge:protect': (secret) => `${PROTECTED_PREFIX}${btoa(encodeURIComponent(secret))}`,
    'bridge:restore': (stored) =>
      stored.map((one) =>
        one.startsWith(PROTECTED_PREFIX) ? decodeURIComponent(atob(one.slice(PROTECTED_PREFIX.length))) : one,
      ),
    'bridge:sessionUser': () => undefined,
    'bridge:networkInterfaces': () => ({}),
    'bridge:isMaximized': () => false,
    'bridge:getSize': () => [innerWidth, innerHeight],
    'bridge:existsSync': (path) => files.has(path),
    'bridge:existsFolderSync': isFolder,
    'bridge:statSync': statSync,
    'bridge:readFileSync': text,
    'bridge:writeFileSync': (path, data) => void files.set(path, data),
    'bridge:mkdirs': () => {},
    'bridge:renameSync': rename,
    'bridge:copyFileSync': (from, to) => void files.set(to, files.get(from) ?? ''),
    'bridge:unlinkSync': (path) => void files.delete(path),
    'bridge:readonlySync': () => {},
    'bridge:getImageSize': () => ({ width: 0, height: 0 }),
    'bridge:readImageToPNG': () => new Uint8Array(),
    'bridge:readImageToPNGPath': () => '',
    'bridge:getClipboardFile': () => '',
    'bridge:readFile': (path) => text(path) ?? '',
    'bridge:fileStatuses': (paths) =>
      paths.map((path) =>
        files.has(path) || isFolder(path)
          ? { ...statSync(path), mtimeMs: 1 }
          : { size: 0, mtimeMs: 0, kind: 'missing', isExecutable: false },
      ),
    'bridge:copyFile': (from, to) => void files.set(to, files.get(from) ?? ''),
    'bridge:deleteFile': (path) => void files.delete(path),
    'bridge:getMatchingFiles': (folder, { source, flags }) =>
      [...files.keys()]
        .filter((path) => path.startsWith(`${folder}/`))
        .map((path) => path.slice(folder.length + 1))
        .filter((name) => !name.includes('/') && new RegExp(source, flags).test(name)),
    'bridge:writeImgBufferSync': (path, data) => void files.set(path, data),
    'bridge:showOpenDialog': () => ({ canceled: true, filePaths: [] }),
    'bridge:showSaveDialog': () => ({ canceled: true, filePath: '' }),
    'bridge:showMessageBox': () => ({ response: 0, checkboxChecked: false }),
    'bridge:keepUserPhoto': () => {},
    'bridge:cleanCacheDocument': () => {},
  }
}
