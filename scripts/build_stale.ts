/** Builds what is older than its sources: the Node processes, the pages and their bridge. */
import { closeSync, globSync, mkdirSync, openSync, rmSync, statSync, utimesSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'

const root = resolve(import.meta.dirname, '..')
const LOCK_LIFE_MS = 120_000

/** The main process as users start it. */
export const BUILT_PROGRAM = join(root, 'dist', 'main', 'index.js')

const BUILDS = [
  {
    name: 'processes',
    sources: ['src/{base,core,main,note_format}/**/*', 'rolldown.config.ts'],
    run: async () => {
      const [{ build }, { processes }] = await Promise.all([import('rolldown'), import('../rolldown.config.ts')])
      rmSync(join(root, 'dist', 'shared'), { recursive: true, force: true })
      await build([processes])
    },
  },
  {
    name: 'page_bridge',
    sources: ['src/{base,page_bridge}/**/*', 'rolldown.config.ts'],
    run: async () => {
      const [{ build }, { pageBridge }] = await Promise.all([import('rolldown'), import('../rolldown.config.ts')])
      await build([pageBridge])
    },
  },
  {
    name: 'renderer',
    sources: ['src/{base,renderer,note_format}/**/*', 'scripts/*', 'vite.config.ts'],
    run: async () => {
      const { build } = await import('vite')
      await build({ root, logLevel: 'warn' })
    },
  },
]

/** One process at a time, since tests and starts may want the same. */
export async function buildStale(say: (text: string) => void = () => {}): Promise<void> {
  mkdirSync(join(root, 'dist'), { recursive: true })
  const lock = join(root, 'dist', '.building')
  // oxlint-disable-next-line no-await-in-loop -- until the other one is done
  while (!isTaken(lock)) await delay(100)
  try {
    for (const { name, sources, run } of BUILDS) {
      const stamp = join(root, 'dist', `.${name}-built`)
      const started = new Date()
      if (timeOf(stamp) >= Math.max(...globSync([...sources, 'package-lock.json'], { cwd: root }).map(timeOf))) continue
      say(`building ${name} …`)
      // oxlint-disable-next-line no-await-in-loop -- each takes all processors
      await run()
      closeSync(openSync(stamp, 'w'))
      utimesSync(stamp, started, started)
    }
  } finally {
    rmSync(lock, { force: true })
  }
}

/** True when the lock is ours now; one that a killed build left behind does not count. */
function isTaken(lock: string): boolean {
  try {
    closeSync(openSync(lock, 'wx'))
    return true
  } catch {
    if (Date.now() - timeOf(lock) > LOCK_LIFE_MS) rmSync(lock, { force: true })
    return false
  }
}

const timeOf = (path: string): number => statSync(resolve(root, path), { throwIfNoEntry: false })?.mtimeMs ?? 0

if (import.meta.main) await buildStale((text) => console.log(`[build] ${text}`))
