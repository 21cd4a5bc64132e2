/** What the pages and the core tell each other about a package that the user installs by hand. */

/** What the core needs of the cloud's record of the newest version. */
export interface PublishedPackage {
  packageUrl?: string
  /** In any letter case. */
  packageMd5?: string
}

export interface InstallRequest {
  pkgPath: string
  /** The package is run on Windows, and opened with `open` on macOS. */
  isWin: boolean
  /** The record that a package was checked against which an earlier run has downloaded. */
  onLine?: PublishedPackage
}

export interface DownloadedBytes {
  /** null when the server does not tell it */
  file_size: number | null
  file_downloaded: number
}

export type InstallerNotice =
  | { what: 'start' }
  | { what: 'progress'; data: DownloadedBytes }
  /** downloaded and checked */
  | { what: 'success' }
  /** -1: the download failed, or brought another package; -2: the temporary file has vanished */
  | { what: 'error'; data: number }
  | { what: 'install_error'; data: string }
