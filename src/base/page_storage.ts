/**
 * The one door to page storage (`localStorage`, shared by all windows) for what is stored under a key that holds a
 * secret. The secrets lie there protected; everything else in the same entry stays readable JSON. An entry that was
 * stored in clear is still read.
 */
import { isRecord } from './is_record.ts'
import { parseJson } from './read_values.ts'

export interface StorageArea {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
}

export interface Protection {
  protect(text: string): string
  restore(text: string): string
}

type Change = (text: string) => string

/** The entries that hold secrets, and where in them. */
const SECRET_PARTS: Readonly<Record<string, (entry: string, change: Change) => string>> = {
  refresh_token: (entry, change) => change(entry),
  userInfo: inJson((record, change) => ({
    ...record,
    ...(isRecord(record['detail']) && {
      detail: changeFields(record['detail'], ['secret', 'userToken', 'refreshToken'], change),
    }),
  })),
  notePwd: inJson((digests, change) => changeFields(digests, Object.keys(digests), change)),
  loginAccount: inJson((account, change) => changeFields(account, ['password'], change)),
  proxy_info: inJson((proxy, change) => changeFields(proxy, ['password'], change)),
}

/** What an account leaves behind in its own words. */
const LEFT_TEXTS =
  /^(?:unsaved_drafts_|unsent_|lowdb|mentra:automation:remote-cache:|mentra:web-article-organize-draft)/
/** Begins every protected text. */
export const PROTECTED_PREFIX = 'sealed:1:'

class PageStorage {
  private readonly area: () => StorageArea | undefined
  private readonly protection: () => Protection

  constructor(area: () => StorageArea | undefined, protection: () => Protection) {
    this.area = area
    this.protection = protection
  }

  getText(key: string): string | null {
    const entry = this.area()?.getItem(key) ?? null
    if (!entry) return entry
    if (entry.startsWith(PROTECTED_PREFIX) && LEFT_TEXTS.test(key)) return this.protection().restore(entry)
    return SECRET_PARTS[key]?.(entry, (text) => this.protection().restore(text)) ?? entry
  }

  setText(key: string, text: string): void {
    const entry = SECRET_PARTS[key]?.(text, (secret) => this.protection().protect(secret))
    this.area()?.setItem(key, entry ?? text)
  }

  /** After a logout: what the user has not sent waits for his next login, and nobody else can read it meanwhile. */
  protectTexts(): void {
    const area = this.area()
    for (const key of Object.keys(area ?? {}).filter((key) => LEFT_TEXTS.test(key))) {
      const entry = area?.getItem(key)
      if (entry && !entry.startsWith(PROTECTED_PREFIX)) area?.setItem(key, this.protection().protect(entry))
    }
  }

  /** The entry's value; undefined when there is none or when it is damaged. */
  getJson(key: string): unknown {
    try {
      const text = this.getText(key)
      return text ? (JSON.parse(text) ?? undefined) : undefined
    } catch {
      return undefined // callers start from their defaults and write a good value over it
    }
  }

  setJson(key: string, value: unknown): void {
    this.setText(key, JSON.stringify(value))
  }

  remove(key: string): void {
    this.area()?.removeItem(key)
  }
}

/** Every protected text of the storage, as it is stored. */
export function storedSecrets(area: StorageArea): string[] {
  const found: string[] = []
  const collect = (text: string) => {
    found.push(text)
    return text
  }
  for (const [key, apply] of Object.entries(SECRET_PARTS)) {
    const entry = area.getItem(key)
    if (entry) apply(entry, collect)
  }
  return found
}

interface PageGlobals {
  localStorage?: StorageArea
  shell?: Protection
}

const page = globalThis as unknown as PageGlobals

/** This page's storage. Without a page there is none: nothing is found and nothing kept. */
export const pageStorage = new PageStorage(
  () => (page.shell ? page.localStorage : undefined),
  () => page.shell as Protection,
)

function inJson(apply: (record: Record<string, unknown>, change: Change) => object) {
  return (entry: string, change: Change): string => {
    const value = parseJson(entry)
    return isRecord(value) ? JSON.stringify(apply(value, change)) : entry
  }
}

function changeFields(record: Record<string, unknown>, names: readonly string[], change: Change) {
  const changed = names.flatMap((name) => {
    const value = record[name]
    return typeof value === 'string' && value ? [[name, change(value)]] : []
  })
  return { ...record, ...Object.fromEntries(changed) }
}
