/**
 * Runs `strivo-cli` against a development cloud with sample notes, which it starts when there is none:
 *
 *     npm run cli -- --username 13800138000 --password strivo123
 *     npm run cli -- --stop                 ends the daemon and that cloud
 *
 * Both keep their data in .run/cli. A line `export …` says how to run the built tool itself there.
 */
import { spawn, spawnSync } from 'node:child_process'
import { mkdirSync, openSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { delay } from '../src/base/async.ts'
import { appFolders } from '../src/base/node/app_folders.ts'
import { freePort } from '../src/base/node/free_port.ts'
import { buildStale } from './build_stale.ts'

const CLOUD_PORT = 46_080
const root = resolve(import.meta.dirname, '..')
const folder = join(root, '.run', 'cli')
const app = join(folder, 'app')
const marker = join(app, 'strivo', 'dev.config')
const log = join(folder, 'cloud.log')
const pidFile = join(folder, 'cloud.pid')
const args = process.argv.slice(2)

mkdirSync(join(app, 'strivo'), { recursive: true })
await buildStale(['processes'])
const place = {
  APPDATA: app,
  STRIVO_CLI_CONTROL_ENDPOINT: appFolders({ APPDATA: app, STRIVO_TEMP: folder }).socketPath('strivo-cli'),
  STRIVO_CLI_DEFAULT_CTX_PATH: join(root, 'dist'),
}
if (!args.includes('--stop')) await startCloud()
const tool = join(root, 'dist', 'core', 'cli', 'strivo-cli.js')
const { status } = spawnSync(process.execPath, [tool, ...args], { stdio: 'inherit', env: { ...process.env, ...place } })
if (args.includes('--stop') && (await answers())) endCloud()
process.exitCode = status ?? 1

/** It goes on behind the daemon, which needs it. */
async function startCloud(): Promise<void> {
  if (await answers()) return
  const port = await freePort(CLOUD_PORT)
  const output = openSync(log, 'w')
  const script = join(root, 'dev', 'cloud', 'main.ts')
  const cloud = spawn(process.execPath, [script, '--port', String(port), '--folder', join(folder, 'cloud')], {
    detached: true,
    stdio: ['ignore', output, output],
  })
  let hasEnded = false
  cloud.on('exit', () => (hasEnded = true))
  while (!hasEnded && !readFileSync(log, 'utf8').includes('sign in with')) await delay(100)
  if (hasEnded) throw new Error(`the development cloud did not start; see ${log}`)
  cloud.unref()
  writeFileSync(pidFile, String(cloud.pid))
  writeFileSync(marker, `http://127.0.0.1:${port}`)
  process.stderr.write(readFileSync(log, 'utf8'))
  for (const [name, value] of Object.entries(place)) console.error(`export ${name}='${value}'`)
}

async function answers(): Promise<boolean> {
  try {
    return (await fetch(readFileSync(marker, 'utf8'))).ok
  } catch {
    return false
  }
}

function endCloud(): void {
  process.kill(Number(readFileSync(pidFile, 'utf8')))
  rmSync(marker)
}
