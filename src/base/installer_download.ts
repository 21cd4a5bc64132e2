/** What the pages and the core tell each other about a package that the user installs by hand. */

/** The latest published version as the cloud describes it; the core uses these fields. */
export interface PublishedPackage {
  packageUrl?: string
  /** In any letter case. */
  packageMd5?: string
}

export interface InstallRequest {
  pkgPath: string
  /** The package is a program of its own; elsewhere the system opens it. */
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
  /** the package is in place and verified */
  | { what: 'success' }
  /** -1: the download failed, or brought another package; -2: the temporary file has vanished */
  | { what: 'error'; data: number }
  | { what: 'install_error'; data: string }
