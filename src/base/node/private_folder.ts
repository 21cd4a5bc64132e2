import { chmodSync, mkdirSync } from 'node:fs'

const OWNER_ONLY = 0o700

/** Makes the folder, and closes it to the machine's other users, also when an earlier version has left it open. */
export function makePrivateFolder(path: string): void {
  mkdirSync(path, { recursive: true })
  try {
    chmodSync(path, OWNER_ONLY)
  } catch (error) {
    // some file systems know no modes; the notes must open there too. The log is not open yet.
    console.error(`[folders] ${path} stays open to other users`, error)
  }
}
