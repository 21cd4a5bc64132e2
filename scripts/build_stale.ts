/** Tells what in dist is older than its sources, and has it built by the script of `npm run build`. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { globSync, statSync } from 'node:fs'
import { join, resolve } from 'node:path'

const root = resolve(import.meta.dirname, '..')

/** The main process as users start it. */
export const BUILT_PROGRAM = join(root, 'dist', 'main', 'index.js')

export const BUILD_NAMES = ['processes', 'page_bridge', 'renderer'] as const
export type BuildName = (typeof BUILD_NAMES)[number]

const SOURCES: Record<BuildName, readonly string[]> = {
  processes: ['src/{base,core,main,mirror,note_format}/**/*', 'rolldown.config.ts'],
  page_bridge: ['src/{base,page_bridge}/**/*', 'rolldown.config.ts'],
  renderer: ['src/{base,renderer,note_format}/**/*', 'scripts/*', 'vite.config.ts'],
}

export async function buildStale(names: readonly BuildName[] = BUILD_NAMES): Promise<void> {
  const stale = names.filter(isStale)
  if (!stale.length) return
  const build = spawn(process.execPath, [join(root, 'scripts/build.ts'), '--stale', ...stale], { stdio: 'inherit' })
  const [code] = (await once(build, 'exit')) as [number | null]
  if (code !== 0) throw new Error(`building ${stale.join(', ')} failed`)
}

export function isStale(name: BuildName): boolean {
  const built = timeOf(stampOf(name))
  const sources = globSync([...SOURCES[name], 'package-lock.json'], { cwd: root })
  return sources.some((path) => !path.endsWith('.test.ts') && timeOf(path) > built)
}

/** Its time is that at which the last complete build began. */
export const stampOf = (name: BuildName): string => join(root, 'dist', `.${name}-built`)

export const timeOf = (path: string): number => statSync(resolve(root, path), { throwIfNoEntry: false })?.mtimeMs ?? 0
