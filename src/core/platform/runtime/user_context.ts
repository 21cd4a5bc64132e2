import { findInstallRoot, readClientVersion, versionFilePath } from '../../../base/node/install_root.ts'
import { type SessionScope, saveSession } from '../../../base/node/session_store.ts'
import { isWechatRemoteDesktopLoggedOut } from '../../../base/node/wechat_remote_desktop_login_state.ts'
import { LOG_INF } from '../logging/core_log.ts'

/** For a core that was started without a port. */
const DEFAULT_PORT = 46508

/** How the cloud's handwriting recognition is reached. */
interface OcrInfo {
  url: string
  apiKey: string
  apiSecret: string
}

/**
 * The user whom this process serves; another one gets another process. Complete before any store is made. Later only
 * the tokens change, when they are renewed.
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
  /** This client's serial, from the login. */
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
  /** `sn` in the form that stands in the cloud's records. */
  jmqSN = ''
  booksPath = ''
  /** The client's version as the cloud sees it. */
  version = ''
  sessionScope: SessionScope = 'desktop'
  ocrInfo: OcrInfo | null = null
  private hasSignedOut = false

  /**
   * Until the next login brings its successor, such a core only ends the uploads that are running, and stores what the
   * user's windows save while they close. The command-line daemon has a login of its own.
   */
  isSignedOut(): boolean {
    return (this.hasSignedOut ||= this.sessionScope === 'desktop' && isWechatRemoteDesktopLoggedOut())
  }

  /** Before something is sent or fetched for the user. */
  needSignIn(): void {
    if (this.isSignedOut()) throw new Error('the user has signed out')
  }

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
