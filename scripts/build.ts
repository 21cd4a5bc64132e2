/** Builds what users get. `npm run build` builds everything; `--stale NAME…` only what is older than its sources. */
import { closeSync, mkdirSync, openSync, rmSync, utimesSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { parseArgs } from 'node:util'
import type { Plugin } from 'vite'
import { BUILD_NAMES, type BuildName, isStale, stampOf, timeOf } from './build_stale.ts'

const root = resolve(import.meta.dirname, '..')
const LOCK_LIFE_MS = 300_000
const MAIN_PAGE = 'src/renderer/pages/main/index.html'

const BUILDS: Record<BuildName, () => Promise<unknown>> = {
  async processes() {
    const [{ build }, { processes, functionTools }] = await Promise.all([
      import('rolldown'),
      import('../rolldown.config.ts'),
    ])
    rmSync(join(root, 'dist', 'shared'), { recursive: true, force: true })
    await build([processes, functionTools])
  },
  async page_bridge() {
    const [{ build }, { pageBridge }] = await Promise.all([import('rolldown'), import('../rolldown.config.ts')])
    await build([pageBridge])
  },
  async renderer() {
    const { build } = await import('vite')
    const isMain = (page: string) => page === MAIN_PAGE
    await build({ root, logLevel: 'warn', plugins: [onlyPages((page) => !isMain(page))] })
    await build({ root, logLevel: 'warn', plugins: [onlyPages(isMain), fewScripts], build: { emptyOutDir: false } })
  },
}

function onlyPages(isWanted: (page: string) => boolean): Plugin {
  return {
    name: 'only-pages',
    options(options) {
      const pages = [options.input].flat().filter((page) => typeof page === 'string')
      return { ...options, input: pages.filter(isWanted) }
    },
  }
}

/**
 * The program starts with this page, and the main process looks at every script that a page loads. What the window
 * needs at once is therefore a few files, which a build for all pages would spread over a hundred that they share. The
 * browser reads them side by side, in half the time that a single one takes.
 */
const fewScripts: Plugin = {
  name: 'few-scripts',
  outputOptions(options) {
    const { groups = [] } = typeof options.codeSplitting === 'object' ? options.codeSplitting : {}
    const initial = { tags: ['$initial' as const], test: /\.(?:ts|vue|m?js)(?:$|\?)/ }
    const controls = { ...initial, name: 'controls', test: /node_modules\/(?:@?element-plus|@popperjs)\/.*\.m?js$/ }
    const packages = { ...initial, name: 'packages', test: /node_modules\/.*\.m?js$/ }
    // the first group that a module fits into has it
    return { ...options, codeSplitting: { groups: [...groups, controls, packages, { ...initial, name: 'main' }] } }
  },
}

const { values, positionals } = parseArgs({ options: { stale: { type: 'boolean' } }, allowPositionals: true })
// whoever starts this: under a test runner's NODE_ENV the pages would get Vue's development build
process.env.NODE_ENV = 'production'
process.chdir(root)
mkdirSync('dist', { recursive: true })

// one process at a time, since tests and starts may want the same
const lock = join(root, 'dist', '.building')
while (!takeLock()) await delay(100)
process.on('exit', () => rmSync(lock, { force: true }))
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => process.exit(1))

for (const name of BUILD_NAMES.filter((one) => !positionals.length || positionals.includes(one))) {
  const started = new Date()
  if (values.stale && !isStale(name)) continue
  console.log(`[build] ${name} …`)
  rmSync(stampOf(name), { force: true }) // a build that is cut off does not count
  await BUILDS[name]()
  closeSync(openSync(stampOf(name), 'w'))
  utimesSync(stampOf(name), started, started)
}

/** True when the lock is ours now; one that a killed build left behind does not count. */
function takeLock(): boolean {
  try {
    closeSync(openSync(lock, 'wx'))
    return true
  } catch {
    if (Date.now() - timeOf(lock) > LOCK_LIFE_MS) rmSync(lock, { force: true })
    return false
  }
}
