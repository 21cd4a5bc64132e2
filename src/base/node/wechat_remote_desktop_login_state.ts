/** The mark that the last user has signed out: the main process sets it, and the core then serves nobody any more. */
import { readFileSync } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { appFolders } from './app_folders.ts'
import { writeWholeFile } from './whole_file.ts'

const markFile = () => join(appFolders().cacheRoot, 'vidi', 'wechat-remote-desktop-login-state.json')

export async function markWechatRemoteDesktopLoggedOut(): Promise<void> {
  await mkdir(dirname(markFile()), { recursive: true })
  await writeWholeFile(markFile(), JSON.stringify({ loggedOut: true, updatedAt: Date.now() }), { isShared: true })
}

/** One that another program holds can still be written to. */
export const clearWechatRemoteDesktopLoggedOut = (): Promise<void> =>
  rm(markFile(), { force: true }).catch(() => writeFile(markFile(), JSON.stringify({ loggedOut: false })))

export function isWechatRemoteDesktopLoggedOut(): boolean {
  try {
    const { loggedOut } = JSON.parse(readFileSync(markFile(), 'utf8')) as { loggedOut?: unknown }
    return loggedOut === true
  } catch {
    return false // no mark, or none that can be read
  }
}
