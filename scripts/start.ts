/**
 * Builds the program and starts it, with a development cloud of its own and an account full of sample notes.
 *
 *     npm start                          opens on the notes
 *     npm start -- --login               begins at the login window
 *     npm start -- --cloud production    uses a real profile of env-urls.json; nobody is signed in at first
 *     npm start -- --cloud http://…      joins the development cloud of another copy, as a second computer
 *     npm start -- --copy NAME           a further copy, with its own data in .run/NAME
 *     npm start -- --watch               a changed page is built anew and shows in the open windows
 *     npm start -- --debug_zevavuz       F12 opens a window's developer tools
 *     npm run desktop -- --copy NAME     the same in a real window on a virtual desktop of its own
 */
import { fork, spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { createWriteStream, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { type RunningCloud, startCloud } from '../dev/cloud/cloud.ts'
import { DEMO_ACCOUNT, ensureDemoAccount } from '../dev/cloud/demo_account.ts'
import { connect, until } from '../dev/drive/driver.ts'
import { START_MS } from '../dev/time_limits.ts'
import { startVirtualDesktop } from '../dev/drive/virtual_desktop.ts'
import { freePort } from '../src/base/node/free_port.ts'
import { deleteSession, loadSession } from '../src/base/node/session_store.ts'
import { isFirstInstance } from '../src/main/shell/instance.ts'
import { BUILT_PROGRAM, buildStale } from './build_stale.ts'

const root = resolve(import.meta.dirname, '..')
const { values } = parseArgs({
  options: {
    login: { type: 'boolean', default: false },
    cloud: { type: 'string', default: 'development' },
    copy: { type: 'string' },
    watch: { type: 'boolean', default: false },
    desktop: { type: 'boolean', default: false },
    debug_zevavuz: { type: 'boolean', default: false },
  },
})
const say = (text: string) => console.log(`[start] ${text}`)

// each cloud has accounts of its own, and so has the program for it
const isJoining = values.cloud.startsWith('http://')
const folder = join(root, '.run', values.copy ?? (isJoining ? 'second' : values.cloud))
const cacheRoot = join(folder, 'app', 'strivo')
const temp = join(folder, 'temp')
for (const path of [cacheRoot, temp]) mkdirSync(path, { recursive: true })
process.env.APPDATA = join(folder, 'app')
process.env.STRIVO_TEMP = temp
process.env.STRIVO_SELFTEST ??= '1' // dev/drive reaches it
process.env.STRIVO_FLAGS ??= 'isAssistantOff=0,isOpenModelOff=0,isPdfExportOff=0,isUpdaterOff=0' // Linux has them off by default

// two clouds on one folder would write over each other
if (!(await isFirstInstance(folder, () => {}))) {
  say('it runs already and comes to the front')
  spawnSync(process.execPath, [BUILT_PROGRAM])
  process.exit(0)
}
await buildStale()
const cloud = values.cloud === 'development' ? await startDevelopmentCloud() : chooseProfile(values.cloud)
if (values.watch) watchPages()
if (values.desktop) await startDesktop()
// only who sits in front of it has a notebook that it may look for
if (values.desktop || !process.env.DISPLAY) process.env.STRIVO_MIRROR_HOST ??= '127.0.0.1'
if (process.platform === 'linux' && !process.env.DISPLAY) {
  process.env.STRIVO_HEADLESS = '1'
  say('there is no display, so the program runs without one; nothing is to be seen')
}

const isSignedIn = (await loadSession()) !== null
const programArgs = values.debug_zevavuz ? ['--debug_zevavuz'] : []
const program = spawn(process.execPath, [BUILT_PROGRAM, ...programArgs], { stdio: ['ignore', 'pipe', 'inherit'] })
program.stdout.pipe(createWriteStream(join(folder, 'console.log')))
say(`the program is running; its logs are in ${join(cacheRoot, 'log')}; Ctrl+C ends everything`)
// the program gets the signal too, or is told here, and ends in order; on Windows telling it would cut it off
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.on(signal, () => process.platform === 'win32' || program.kill('SIGTERM'))
}
if ((cloud || isJoining) && !isSignedIn && !values.login) {
  signIn().catch((error: unknown) => say(`nobody could be signed in: ${String(error)}`))
}
const [code] = (await once(program, 'exit')) as [number | null]
await cloud?.close()
process.exit(code ?? 1)

async function startDevelopmentCloud(): Promise<RunningCloud> {
  const marker = join(cacheRoot, 'dev.config')
  // the program has stored addresses of files there, so the cloud comes back on its port
  const last = existsSync(marker) ? Number(URL.parse(readFileSync(marker, 'utf8'))?.port ?? 0) : 0
  const running = await startCloud({ folder: join(folder, 'cloud'), port: last && (await freePort(last)) })
  running.accounts.onSms = (mobile, text) => say(`text message to ${mobile}: ${text}`)
  const { mobile, password, readingPassword } = await ensureDemoAccount(running)
  writeFileSync(marker, running.url)
  say(`development cloud on ${running.url}; encrypted notes open with ${readingPassword}`)
  if (values.login) {
    await deleteSession()
    say(`sign in with ${mobile} and ${password}`)
  }
  return running
}

/** In a process of its own, since a build would block the cloud; it ends with this one. */
function watchPages(): void {
  process.env.STRIVO_RELOAD_STAMP = join(temp, 'pages-built')
  fork(join(import.meta.dirname, 'watch_pages.ts'))
}

/** The file tells a shell where xdotool, import and dev/drive find this copy, and which process ends it. */
async function startDesktop(): Promise<void> {
  const desktop = await startVirtualDesktop()
  process.on('exit', () => desktop.close())
  process.env.DISPLAY = desktop.display
  const file = join(folder, 'desktop.env')
  const variables = {
    DISPLAY: desktop.display,
    DRIVEN_APP: process.env.APPDATA,
    DRIVEN_CLOUD: cloud?.url ?? values.cloud,
    DRIVEN_PID: process.pid,
  }
  writeFileSync(
    file,
    Object.entries(variables)
      .map(([name, value]) => `export ${name}='${value}'\n`)
      .join(''),
  )
  say(`virtual desktop on ${desktop.display}; in another shell: . ${file}`)
}

/** Fills in the login form as a user does. */
async function signIn(): Promise<void> {
  const driver = await connect(process.env.APPDATA)
  const login = await driver.window('login')
  await login.click('text==密码登录')
  await login.type('placeholder=请输入手机号', DEMO_ACCOUNT.mobile)
  await login.click('text==阅读并同意')
  await login.type('placeholder=请输入密码', DEMO_ACCOUNT.password)
  await login.press('Enter')
  // With the assistant switched on, a first start opens on her page; a tip about the text size may cover the sidebar.
  const main = await driver.window('main')
  await main.wait('text==全部', START_MS)
  await until(START_MS, 'the notes do not open', async () => {
    const closeTip = '.el-dialog__headerbtn'
    if ((await main.find(closeTip))[0]) {
      await main.click(closeTip)
      await main.waitGone(closeTip) // it fades, and could not be clicked again
    }
    await main.click('text==全部')
    return (await main.find('.m-note-list-header'))[0]
  })
  driver.close()
}

/** The program itself knows only a marker file for the cloud at its usual test address. */
function chooseProfile(name: string): undefined {
  const marker = join(cacheRoot, 'dev.config')
  if (isJoining) writeFileSync(marker, name)
  else if (name === 'test') writeFileSync(marker, '')
  else if (name === 'production') rmSync(marker, { force: true })
  else throw new Error(`env-urls.json has no profile ${name}`)
  return undefined
}
