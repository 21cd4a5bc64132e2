/**
 * What the agent may not read, or only when the user has named it. The agent server's own rules compare only the path
 * that a tool is given; these also hold for a way through a link. Runs in the core and inside the agent server.
 */
import { realpathSync } from 'node:fs'
import { basename, dirname, join, resolve, sep } from 'node:path'

export interface PlaceLists {
  /** Open to nobody: the program's own code, and the memory of its processes. */
  readonly closed: readonly string[]
  /** Open when the user has named them: the program's data, and where people keep their keys. */
  readonly private: readonly string[]
  /** Exceptions within the private ones. */
  readonly open: readonly string[]
}

const below = (folder: string, names: readonly string[]): string[] => names.map((name) => `${folder}/${name}`)

/** Below the home folder. Browsers keep passwords and logins in their profiles. */
export const KEY_PLACES: readonly string[] = [
  '.ssh',
  '.gnupg',
  '.aws',
  '.azure',
  '.kube',
  '.docker',
  '.password-store',
  '.netrc',
  '.git-credentials',
  '.npmrc',
  '.mozilla',
  '.local/share/keyrings',
  ...below('.config', ['gcloud', 'gh', 'google-chrome', 'google-chrome-beta', 'chromium', 'microsoft-edge']),
  ...below('.config', ['BraveSoftware', 'vivaldi', 'opera']),
  ...below('.var/app', ['org.mozilla.firefox', 'com.google.Chrome', 'org.chromium.Chromium', 'com.microsoft.Edge']),
  ...below('snap', ['firefox', 'chromium']),
  ...below('Library', ['Keychains', 'Safari', 'Cookies']),
  ...below('Library/Application Support', ['Google/Chrome', 'Chromium', 'Microsoft Edge', 'BraveSoftware', 'Firefox']),
  ...below('AppData/Local', ['Google/Chrome', 'Chromium', 'Microsoft/Edge', 'BraveSoftware', 'Microsoft/Credentials']),
  ...below('AppData/Roaming', ['Mozilla', 'Microsoft/Credentials', 'Microsoft/Protect']),
]

const KEY_FILE =
  /^\.env(?!\.(?:example|sample|template)$)(?:\..+)?$|\.(?:key|pem|p12|pfx|ppk)$|^id_(?:rsa|dsa|ecdsa|ed25519)$/i

export class Places {
  private readonly lists: PlaceLists
  private readonly cwd: string

  constructor(lists: PlaceLists, cwd: string) {
    this.cwd = cwd
    const comparable = (folders: readonly string[]) => folders.map((folder) => this.comparable(folder))
    this.lists = {
      closed: comparable(lists.closed),
      private: comparable(lists.private),
      open: comparable(lists.open),
    }
  }

  isClosed(path: string): boolean {
    const real = this.comparable(path)
    return this.lists.closed.some((folder) => real.startsWith(folder))
  }

  isPrivate(path: string): boolean {
    const real = this.comparable(path)
    if (this.lists.open.some((folder) => real.startsWith(folder))) return false
    return KEY_FILE.test(basename(real)) || this.lists.private.some((folder) => real.startsWith(folder))
  }

  private comparable(path: string): string {
    const real = followLinks(resolve(this.cwd, path)) + sep
    return process.platform === 'linux' ? real : real.toLowerCase()
  }
}

function followLinks(path: string): string {
  try {
    return realpathSync(path)
  } catch {
    // It does not exist, but its folder may.
    return dirname(path) === path ? path : join(followLinks(dirname(path)), basename(path))
  }
}
