import { existsSync, lstatSync, mkdirSync, readFileSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { decryptBytes, encryptBytes } from './aes_codec.ts'

/** Every file below the folder, depth first, with "/" in place of each backslash. */
export function listFiles(root: string): string[] {
  return readdirSync(root).flatMap((entry) => {
    const path = join(root, entry)
    return statSync(path).isDirectory() ? listFiles(path) : [path.replaceAll('\\', '/')]
  })
}

export function mkdirs(path: string): void {
  if (!existsSync(path)) mkdirSync(path, { recursive: true })
}

/** Deletes what the path names: a folder with all it holds, a file, or a link (never its target). */
export function rmraf(path: string): void {
  if (lstatSync(path, { throwIfNoEntry: false })) rmSync(path, { recursive: true })
}

/** In the form of the encrypted stores. */
export function encryptFile(source: string, target: string): void {
  writeFileSync(target, encryptBytes(readFileSync(source)))
}

/** Throws when the file is damaged or of another key. */
export function decryptFile(source: string): Buffer {
  return decryptBytes(readFileSync(source))
}
