/**
 * Brings a fresh clone into a state in which everything runs: packages by the lock file, and a browser.
 * Plain JavaScript without packages, because the system's own Node (20 or newer) runs it first.
 * A second run finds everything in place and says nothing.
 */
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge']
/** The browser that draws the windows, a font, what file dialogs, the clipboard and links need, and voices. */
const DEBIAN_PACKAGES = ['chromium', 'fonts-noto-cjk', 'zenity', 'xclip', 'xdg-utils', 'espeak-ng', 'opus-tools']
/** A display, a window manager, a user's hands and a desktop bus, for the tests of real windows. */
const DESKTOP_PROGRAMS = { Xvfb: 'xvfb', openbox: 'openbox', xdotool: 'xdotool', xclip: 'xclip', 'dbus-daemon': 'dbus' }

installPackages()
findBrowser()
if (process.env.CI || process.argv.includes('--desktop')) findDesktop()

function installPackages() {
  const stamp = join(root, 'node_modules', '.installed-lock')
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return
  say('installing packages (about half a minute) …')
  run('npm', ['ci', '--no-audit', '--no-fund'])
  writeFileSync(stamp, wanted)
}

function findBrowser() {
  if (process.env.CHROMIUM || onPath(BROWSERS)) return
  if (process.platform !== 'linux') return
  if (process.getuid?.() !== 0 || !onPath(['apt-get'])) {
    say('no Chromium-family browser found; install one, on Debian: sudo apt-get install chromium fonts-noto-cjk')
    process.exit(1)
  }
  say('installing the browser that shows the windows (about a minute) …')
  installFromDebian(DEBIAN_PACKAGES)
}

function findDesktop() {
  const missing = Object.entries(DESKTOP_PROGRAMS).filter(([program]) => !onPath([program]))
  if (!missing.length || process.platform !== 'linux') return
  const names = missing.map(([, name]) => name)
  if (process.getuid?.() !== 0 || !onPath(['apt-get'])) {
    say(`tests of real windows need: ${names.join(' ')}`)
    process.exit(1)
  }
  say('installing a virtual desktop for the tests …')
  installFromDebian(names)
}

function installFromDebian(names) {
  run('apt-get', ['update', '-qq'])
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...names])
}

function onPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.some((name) => folders.some((folder) => existsSync(join(folder, name))))
}

function run(program, args) {
  const shell = process.platform === 'win32'
  const result = spawnSync(program, args, {
    cwd: root,
    shell,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
  if (result.status !== 0) {
    say(`${program} ${args.join(' ')} failed`)
    process.exit(1)
  }
}

function say(text) {
  console.log(`[setup] ${text}`)
}
