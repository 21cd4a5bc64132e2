import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { systemAppData } from './app_data.ts'

const folder = mkdtempSync(join(tmpdir(), 'strivo-config-'))
afterAll(() => rmSync(folder, { recursive: true }))

const module = new URL('config.ts', import.meta.url).href
const print = `import { existsSync, readFileSync } from 'node:fs'
const cachePath = process.env.PAGE
const marker = cachePath + '/dev.config'
if (cachePath) globalThis.shell = { cachePath, devConfig: existsSync(marker) ? readFileSync(marker, 'utf8') : undefined }
const { default: config } = await import(${JSON.stringify(module)})
process.stdout.write([config.AUTH_TOKEN, config.URL_NOTE.uploadMixNote, config.READER_API.getBookDetail].join(' '))`

const local = (origin: string) => [
  `${origin}/tavik-api/auth/oauth/token`,
  `${origin}/tavik-webserver/mix/uploadMixNote`,
  `${origin}//book/v3`,
]

test.each([
  ['no marker', undefined, /^https:/],
  ['empty marker', '', local('http://127.0.0.1:46080').join(' ')],
  ['marker with an address', 'http://127.0.0.1:5000/\n', local('http://127.0.0.1:5000').join(' ')],
])('%s decides the profile of main process, core and pages at their start', (name, marker, addresses) => {
  const home = { HOME: join(folder, name), XDG_CONFIG_HOME: join(folder, name, 'config') }
  const appData = systemAppData(home, process.platform, home.HOME)
  const cacheRoot = join(appData, 'strivo')
  mkdirSync(cacheRoot, { recursive: true })
  if (marker !== undefined) writeFileSync(join(cacheRoot, 'dev.config'), marker)
  const start = (args: string[], env: NodeJS.ProcessEnv) =>
    execFileSync(process.execPath, ['--input-type=module', '-e', print, '--', ...args], { env, encoding: 'utf8' })

  expect(start([], { APPDATA: appData })).toMatch(addresses)
  expect(start([], home)).toMatch(addresses)
  expect(start(['--user', '7', cacheRoot, 'sn'], { APPDATA: folder })).toMatch(addresses)
  expect(start([], { APPDATA: folder, PAGE: cacheRoot })).toMatch(addresses)
})
