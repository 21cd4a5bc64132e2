import { spawn } from 'node:child_process'
import { setTimeout as pause } from 'node:timers/promises'
import { MacStore } from './clipboard_mac.ts'
import { WindowsStore } from './clipboard_windows.ts'
import type { CopyPicture } from './copy_picture.ts'
import { runProgram } from './programs.ts'
import { filesOf, uriList } from './uri_list.ts'

const KINDS = { text: 'UTF8_STRING', image: 'image/png', files: 'text/uri-list' } as const
export type ClipboardKind = keyof typeof KINDS
const SEEN_MS = 1_000
const SEEN_STEP_MS = 20

/** Where the copied things lie: texts in UTF-8, pictures as PNG, files as a list of their addresses. */
export interface ClipboardStore {
  read(kind: ClipboardKind): Promise<Buffer>
  write(kind: ClipboardKind, data: string | Uint8Array): Promise<void>
}

/** The clipboard: one thing of one kind at a time. Reading another kind than what is there gives nothing. */
export class Clipboard {
  private readonly store: ClipboardStore

  /** Without a screen it is the program's own and leaves the system's alone. */
  constructor(isHeadless: boolean, platform = process.platform, copyPicture: CopyPicture = refuse) {
    this.store = isHeadless ? new MemoryStore() : systemStore(platform, copyPicture)
  }

  async readText(): Promise<string> {
    return (await this.store.read('text')).toString()
  }

  writeText(text: string): Promise<void> {
    return this.store.write('text', text)
  }

  /** PNG bytes; empty when there is no picture. */
  readImage(): Promise<Buffer> {
    return this.store.read('image')
  }

  writeImage(png: Uint8Array): Promise<void> {
    return this.store.write('image', png)
  }

  async readFiles(): Promise<string[]> {
    return filesOf((await this.store.read('files')).toString())
  }

  writeFiles(paths: readonly string[]): Promise<void> {
    return this.store.write('files', uriList(paths))
  }
}

const refuse: CopyPicture = () => Promise.reject(new Error('There is no page to copy the picture with'))

function systemStore(platform: NodeJS.Platform, copyPicture: CopyPicture): ClipboardStore {
  if (platform === 'win32') return new WindowsStore()
  return platform === 'darwin' ? new MacStore() : new X11Store(copyPicture)
}

class MemoryStore implements ClipboardStore {
  private held: { readonly kind: ClipboardKind; readonly data: Buffer } | undefined

  async read(kind: ClipboardKind): Promise<Buffer> {
    return this.held?.kind === kind ? this.held.data : Buffer.alloc(0)
  }

  async write(kind: ClipboardKind, data: string | Uint8Array): Promise<void> {
    this.held = { kind, data: Buffer.from(data as Uint8Array) }
  }
}

class X11Store implements ClipboardStore {
  private readonly copyPicture: CopyPicture

  constructor(copyPicture: CopyPicture) {
    this.copyPicture = copyPicture
  }

  async read(kind: ClipboardKind): Promise<Buffer> {
    // xclip hands out whatever there is for any kind, so ask first what there is
    const offered = (await this.output('TARGETS')).toString().split('\n')
    return offered.includes(KINDS[kind]) ? this.output(KINDS[kind]) : Buffer.alloc(0)
  }

  async write(kind: ClipboardKind, data: string | Uint8Array): Promise<void> {
    // xclip gives a large picture to whoever asks for text, too, as input methods do. They don't take it, and xclip
    // answers nobody any more: each browser that then pastes waits for ever.
    if (kind === 'image') return this.copyPicture(Buffer.from(data as Uint8Array))
    await this.offer(kind, data)
    // it says that it is done before the other programs see it
    const wanted = Buffer.from(data as Uint8Array)
    for (const end = Date.now() + SEEN_MS; Date.now() < end;) {
      if ((await this.output(KINDS[kind])).equals(wanted)) return
      await pause(SEEN_STEP_MS)
    }
  }

  /** xclip stays in the background and hands the data out, also after this program has ended. */
  private offer(kind: ClipboardKind, data: string | Uint8Array): Promise<void> {
    return new Promise((resolve, reject) => {
      const child = spawn('xclip', ['-selection', 'clipboard', '-i', '-t', KINDS[kind]], {
        stdio: ['pipe', 'ignore', 'ignore'],
      })
      child.once('error', (error) => reject(new Error('需要安装 xclip 才能使用剪贴板', { cause: error })))
      child.once('exit', (code) => (code === 0 ? resolve() : reject(new Error(`xclip ended with ${code}`))))
      child.stdin.on('error', () => {}) // reported by the exit code
      child.stdin.end(data)
    })
  }

  private async output(target: string): Promise<Buffer> {
    const { code, output } = await runProgram('xclip', ['-selection', 'clipboard', '-o', '-t', target])
    return code === 0 ? output : Buffer.alloc(0)
  }
}
