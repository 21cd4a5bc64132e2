import { execFileSync } from 'node:child_process'

/** Only root may mount. */
export const canHold = process.platform === 'linux' && process.getuid?.() === 0

/** Until the returned function is called, the file or folder can be neither renamed nor removed, as on Windows one in use. */
export function hold(path: string): () => void {
  execFileSync('mount', ['--bind', path, path])
  return () => void execFileSync('umount', [path])
}
