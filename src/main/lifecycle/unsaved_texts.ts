/** What was typed and is not stored yet lies on the disk: a page or the core may end at any moment. */
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { isRecord, fieldsOf } from '../../base/is_record.ts'
import { getCachePath } from '../../base/node/cache_path.ts'
import { logger } from '../../base/node/logger.ts'
import { protectSecret, revealSecret } from '../../base/node/secrets.ts'
import { readStored, writeWholeFile } from '../../base/node/whole_file.ts'
import { bareName } from '../../base/outside_names.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, sendToPage } from '../messaging/page_messages.ts'
import type { ShellWindow } from '../shell/window.ts'
import { getMainBrowserWindow } from '../windows/window.ts'

interface Unsaved {
  /** By the page that keeps them. */
  drafts: Record<string, readonly unknown[]>
  /** By their keys in page storage. */
  texts: Record<string, string>
}

/** Texts come with each key. */
const TEXT_PAUSE_MS = 500

/** One user's sealed file. */
export class UnsavedTexts {
  private readonly file: string
  private readonly keyFolder: string
  private content: Promise<Unsaved> | undefined
  private pause: NodeJS.Timeout | undefined

  /** `keyFolder` is the per-machine folder. */
  constructor(file: string, keyFolder: string) {
    this.file = file
    this.keyFolder = keyFolder
  }

  /** Replaces what the page has kept; fulfilled when it is on disk. */
  async keepDrafts(page: string, drafts: readonly unknown[]): Promise<void> {
    const content = await this.read()
    if (drafts.length) content.drafts[page] = drafts
    else delete content.drafts[page]
    await this.write()
  }

  /** Gives the page what those that are gone have left, or only the drafts of one type. It keeps that from now on. */
  async claimDrafts(page: string, isOpen: (page: string) => boolean, type?: string): Promise<readonly unknown[]> {
    const { drafts } = await this.read()
    const isWanted = (draft: unknown) => !type || fieldsOf(draft)['type'] === type
    const claimed: unknown[] = []
    for (const [one, kept] of Object.entries(drafts)) {
      if (one === page || isOpen(one)) continue
      claimed.push(...kept.filter(isWanted))
      const others = kept.filter((draft) => !isWanted(draft))
      if (others.length) drafts[one] = others
      else delete drafts[one]
    }
    if (claimed.length) drafts[page] = [...(drafts[page] ?? []), ...claimed]
    return claimed
  }

  async keepText(key: string, text: string): Promise<void> {
    const { texts } = await this.read()
    texts[key] = text
    this.pause ??= setTimeout(() => void this.flush(), TEXT_PAUSE_MS)
  }

  /** An empty one was removed: page storage may still have it. */
  async readTexts(): Promise<Readonly<Record<string, string>>> {
    const { texts } = await this.read()
    const given = { ...texts }
    for (const [key, text] of Object.entries(texts)) if (!text) delete texts[key]
    return given
  }

  /** Writes the texts that wait for a pause. */
  async flush(): Promise<void> {
    if (!this.pause) return
    clearTimeout(this.pause)
    this.pause = undefined
    await this.write().catch((error: unknown) => logger.error('[unsaved_texts] texts are not kept', error))
  }

  /** A file that cannot be read just now is asked for again, and never replaced. */
  private read(): Promise<Unsaved> {
    this.content ??= this.load().catch((error: unknown) => {
      this.content = undefined
      throw error
    })
    return this.content
  }

  private async load(): Promise<Unsaved> {
    const stored = await readStored(this.file, (bytes) => {
      const value: unknown = JSON.parse(revealSecret(this.keyFolder, bytes.toString('utf8')))
      if (!isRecord(value)) throw new TypeError('the file holds no object')
      return value
    })
    if (stored.kind === 'damaged') logger.error('[unsaved_texts] a damaged file was set aside', stored.setAsidePath)
    const { drafts, texts } = stored.kind === 'found' ? stored.value : {}
    return {
      drafts: Object.fromEntries(Object.entries(fieldsOf(drafts)).filter(isList)),
      texts: Object.fromEntries(Object.entries(fieldsOf(texts)).filter(isText)),
    }
  }

  private async write(): Promise<void> {
    const content = await this.read()
    await mkdir(dirname(this.file), { recursive: true })
    await writeWholeFile(this.file, () => protectSecret(this.keyFolder, JSON.stringify(content)), { mode: 0o600 })
  }
}

const isList = (entry: [string, unknown]): entry is [string, unknown[]] => Array.isArray(entry[1])
const isText = (entry: [string, unknown]): entry is [string, string] => typeof entry[1] === 'string'

const users = new Map<string, UnsavedTexts>()
/** The id of the page that each window shows; none after a crash. */
const pages = new Map<ShellWindow, string | undefined>()

function textsOf(userId: string): UnsavedTexts {
  const known = users.get(userId)
  if (known) return known
  const keyFolder = getCachePath()
  const texts = new UnsavedTexts(join(keyFolder, 'data', bareName(userId), 'unsaved_texts'), keyFolder)
  users.set(userId, texts)
  return texts
}

/** None when the file cannot be read just now: they stay in it. */
export async function readUnsavedTexts(userId: string): Promise<Readonly<Record<string, string>>> {
  try {
    return await textsOf(userId).readTexts()
  } catch (error) {
    logger.error('[unsaved_texts] texts wait for the next start', error)
    return {}
  }
}

function follow(window: ShellWindow, page: string): void {
  // another window may have left something
  const tellMain = () => sendToPage(getMainBrowserWindow(), 'unsaved-drafts-left', undefined)
  if (!pages.has(window)) {
    window.once('closed', () => {
      pages.delete(window)
      tellMain()
    })
    window.on('render-process-gone', () => {
      pages.set(window, undefined)
      tellMain()
    })
  }
  pages.set(window, page)
}

const isOpen = (page: string): boolean => [...pages.values()].includes(page)

export const unsavedTexts: MainService = {
  register({ shell: { channels } }) {
    handlePageRequest(channels, 'unsaved-drafts-keep', ({ sender }, { userId, page, drafts }) => {
      follow(sender, page)
      return textsOf(userId).keepDrafts(page, drafts)
    })
    handlePageRequest(channels, 'unsaved-drafts-claim', ({ sender }, { userId, page, type }) => {
      follow(sender, page)
      return textsOf(userId).claimDrafts(page, isOpen, type)
    })
    handlePageRequest(channels, 'unsaved-text-keep', (_event, { userId, key, text }) =>
      textsOf(userId).keepText(key, text),
    )
  },
  async stop() {
    await Promise.all([...users.values()].map((texts) => texts.flush()))
  },
}
