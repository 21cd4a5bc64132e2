/**
 * What the agent may not read, or only when the user has named it. The agent server's own rules compare only the path
 * that a tool is given; these also hold for a way through a link. Runs in the core and inside the agent server.
 */
import { realpathSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, isAbsolute, join, resolve, sep } from 'node:path'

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
  /^\.env(?!\.(?:example|sample|template)$)(?:rc|\..+)?$|\.(?:env|key|pem|p12|pfx|ppk)$|^id_(?:rsa|dsa|ecdsa|ed25519)(?:_sk)?$/i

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
    const real = followLinks(isAbsolute(path) ? path : join(this.cwd, path)) + sep
    return process.platform === 'linux' ? real : real.toLowerCase()
  }
}

/**
 * As soon as anything looks at another computer, Windows greets that one with the user's login, so the text alone must
 * tell. What is the user's own may lie on a server.
 */
export function isOnOtherComputer(
  path: string,
  own: readonly string[] = [homedir(), process.env.STRIVO_DOCUMENTS_DIR || homedir()],
): boolean {
  const plain = (text: string) => `${text.trim().replaceAll('\\', '/').toLowerCase()}/`
  return plain(path).startsWith('//') && !own.some((folder) => plain(path).startsWith(plain(folder)))
}

/**
 * The place that a path leads to. The system follows a link before the ".." behind it, so "link/../a" lies beside what
 * the link names. Whatever goes through /proc ends there, since each process finds something else behind it.
 */
export function followLinks(path: string): string {
  // Windows takes the ".." out of the text first.
  if (process.platform === 'win32') return isOnOtherComputer(path) ? path : realPathOf(resolve(path))
  if (!isAbsolute(path)) return realPathOf(resolve(path))
  let place: string = sep
  for (const part of path.split(sep)) {
    place = part === '..' ? dirname(place) : realPathOf(join(place, part))
    if (place.startsWith('/proc/')) break
  }
  return place
}

/** As the system itself spells it: on Windows a file has several names. */
function realPathOf(path: string): string {
  try {
    return realpathSync.native(path)
  } catch {
    // It does not exist, but its folder may.
    return dirname(path) === path ? path : join(realPathOf(dirname(path)), basename(path))
  }
}
