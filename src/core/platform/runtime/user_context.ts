import { findInstallRoot, readClientVersion, versionFilePath } from '../../../base/node/install_root.ts'
import { type SessionScope, saveSession } from '../../../base/node/session_store.ts'
import { LOG_INF } from '../logging/core_log.ts'

/** The port when the core starts without one. */
const DEFAULT_PORT = 46508

/** How the cloud's handwriting recognition is reached. */
interface OcrInfo {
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
    this.ctxPath = findInstallRoot(scriptFolder)
    LOG_INF('versionFile', versionFilePath(this.ctxPath))
    try {
      this.version = readClientVersion(this.ctxPath)
    } catch (error) {
      LOG_INF('get version error:', error)
    }
    LOG_INF('server ctxPath', this.ctxPath, this.version)
  }
}
