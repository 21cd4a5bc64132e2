/** What a disk does to a core in tests. A limit on the size of its files stands in for a full disk: it needs no root. */
import { execFileSync } from 'node:child_process'
import { stat, truncate } from 'node:fs/promises'
import { join } from 'node:path'
import type { CoreProcess } from './core_process.ts'

/** `prlimit` is Linux's. */
export const canFillDisk = process.platform === 'linux'

/** From now on every write of the core fails where its file would grow beyond `bytes`; what fits is written. */
export const fillDisk = (core: CoreProcess, bytes = 0): void => limitFileSize(core, String(bytes))

export const freeDisk = (core: CoreProcess): void => limitFileSize(core, 'unlimited')

/** The size of a file in the data folder; 0 when there is none. */
export async function sizeOf(core: CoreProcess, name: string): Promise<number> {
  return (await stat(join(core.folders.data, name)).catch(() => undefined))?.size ?? 0
}

/** Keeps that share of a file in the data folder, from 0 to 1. */
export async function cutShort(core: CoreProcess, name: string, share: number): Promise<void> {
  const size = await sizeOf(core, name)
  if (size) await truncate(join(core.folders.data, name), Math.floor(size * share))
}

function limitFileSize({ child }: CoreProcess, limit: string): void {
  execFileSync('prlimit', ['--pid', String(child.pid), `--fsize=${limit}:`])
}
