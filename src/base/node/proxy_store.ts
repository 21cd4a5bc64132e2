/** The saved proxy setting. The main process writes it; the core's start and the transfer server read it too. */
import { mkdir, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { ProxyInfo } from '../page_records.ts'
import { appFolders } from './app_folders.ts'
import { protectSecret, revealSecret } from './secrets.ts'
import { readWholeFile, writeWholeFile } from './whole_file.ts'

export const getProxySavePath = (folder = appFolders().cacheRoot): string => join(folder, 'proxy_info')

/** Undefined when none is set. Fails when the file cannot be understood. */
export async function readProxyFile(path = getProxySavePath()): Promise<ProxyInfo | undefined> {
  const bytes = await readWholeFile(path)
  if (!bytes) return undefined
  const record = JSON.parse(bytes.toString('utf8')) as Partial<ProxyInfo> | null
  if (typeof record !== 'object' || record === null) throw new TypeError('no proxy record')
  const { userId = '', type = 'none', host = '', port = '', username = '', password = '' } = record
  return { userId, type, host, port, username, password: revealSecret(dirname(path), password) }
}

/** Its password is protected at rest; without a record the file goes. */
export async function writeProxyFile(info: ProxyInfo | undefined, path = getProxySavePath()): Promise<void> {
  if (!info) return rm(path, { force: true })
  const folder = dirname(path)
  await mkdir(folder, { recursive: true })
  const text = JSON.stringify({ ...info, password: protectSecret(folder, info.password ?? '') })
  await writeWholeFile(path, text, { mode: 0o600 })
}
