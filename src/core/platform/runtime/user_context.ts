import { readFileSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { type SessionScope, saveSession } from '../../../base/node/session_store.ts'
import { LOG_INF } from '../logging/core_log.ts'

/** The port when the core starts without one. */
const DEFAULT_PORT = 46508

/** How the cloud's handwriting recognition is reached. */
export interface OcrInfo {
  url: string
  apiKey: string
  apiSecret: string
}

/**
 * Who is signed in, where that user's files lie, and the tokens for the cloud. Complete before any store is made;
 * afterwards only the cloud client replaces `token` and `userToken`. Another user means another process.
 */
export class UserContext {
  private static instance?: UserContext

  static getInstance(): UserContext {
    return (this.instance ??= new UserContext())
  }

  /** The cloud's access token. */
  token = ''
  userToken = ''
  refreshToken = ''
  /** The client serial given at sign-in. */
  sn = ''
  userId = ''
  account = ''
  secret = ''
  appdata = ''
  /** The folder of this user's stores and notes. */
  cachePath = ''
  /** The install root. */
  ctxPath = ''
  port = DEFAULT_PORT
  /** The client serial used in cloud records and requests. */
  jmqSN = ''
  booksPath = ''
  /** The client's version as the cloud sees it. */
  version = ''
  sessionScope: SessionScope = 'desktop'
  ocrInfo: OcrInfo | null = null

  /** Keeps the session for the next start. */
  saveUserInfo(): Promise<void> {
    const { userId, token, secret, sn, userToken, refreshToken, account } = this
    return saveSession({ userId, token, secret, sn, userToken, refreshToken, account }, this.sessionScope)
  }

  /** Finds install root and version from the folder of the program's scripts; a missing version file is no failure. */
  setCtxPath(scriptFolder: string): void {
    const candidates: string[] = []
    for (let folder = dirname(scriptFolder); candidates.length < 5; folder = dirname(folder))
      candidates.push(join(folder, 'platform'))
    const platform = candidates.find(isFolder) ?? candidates.at(-1) ?? ''
    this.ctxPath = dirname(platform)
    const versionFile = versionFilePath(platform)
    LOG_INF('versionFile', versionFile)
    try {
      const { ver } = JSON.parse(readFileSync(versionFile, 'utf8')) as { ver?: unknown }
      if (typeof ver !== 'string') throw new TypeError('no field "ver"')
      this.version = ver
    } catch (error) {
      LOG_INF('get version error:', error)
    }
    LOG_INF('server ctxPath', this.ctxPath, this.version)
  }
}

function versionFilePath(platformFolder: string): string {
  const platform: string = process.platform
  if (platform === 'darwin') return join(platformFolder, 'mac', 'version_mac.json')
  if (platform === 'linux') return join(platformFolder, 'linux', 'version_linux.json')
  if (platform === 'openharmony') return join(platformFolder, 'harmony', 'version_harmony.json')
  return join(dirname(platformFolder), 'version.json')
}

const isFolder = (path: string): boolean => statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false
