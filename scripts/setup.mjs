/**
 * Brings a fresh clone into a state in which everything runs: npm's packages by the lock file, and Debian's.
 * Plain JavaScript without packages, because the system's own Node (20 or newer) runs it first.
 * A second run finds everything in place and says nothing.
 */
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')
/** The first that runs TypeScript as this program is written. */
const NODE_MAJOR = 24
const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge']

/**
 * What is needed from Debian: a program on PATH (or a file, by its whole path), and the package that brings it. Lines
 * marked 'tests' are installed only in CI and with --tests.
 */
const DEBIAN_PACKAGES = [
  ['chromium', 'chromium'], // draws the windows; any of BROWSERS will do
  ['/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc', 'fonts-noto-cjk'],
  ['/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf', 'fonts-noto-color-emoji'], // before the assistant's links
  ['zenity', 'zenity'], // file dialogs
  ['xclip', 'xclip'],
  ['xdg-open', 'xdg-utils'],
  ['espeak-ng', 'espeak-ng'], // voices of the sample recordings
  ['opusenc', 'opus-tools'],
  ['ffmpeg', 'ffmpeg'], // recordings as MP3
  ['mobitool', 'libmobi-tools'], // Kindle books as EPUB
  ['/usr/lib/python3/dist-packages/pypdf', 'python3-pypdf'], // the assistant's document skills
  ['/usr/lib/python3/dist-packages/docx', 'python3-docx'],
  ['/usr/lib/python3/dist-packages/openpyxl', 'python3-openpyxl'],
  ['Xvfb', 'xvfb', 'tests'],
  ['openbox', 'openbox', 'tests'],
  ['xdotool', 'xdotool', 'tests'],
  ['import', 'imagemagick', 'tests'], // pictures of the whole screen
  ['pdftotext', 'poppler-utils', 'tests'], // reads exported documents
  ['dbus-daemon', 'dbus', 'tests'],
  ['ps', 'procps', 'tests'],
  ['fcitx5', 'fcitx5', 'tests'], // a Chinese input method
  ['/usr/share/fcitx5/inputmethod/pinyin.conf', 'fcitx5-pinyin', 'tests'],
  ['/usr/share/doc/fcitx5-frontend-gtk3', 'fcitx5-frontend-gtk3', 'tests'], // for the browser's windows
]

installPackages()
checkNode()
if (process.platform === 'linux') installFromDebian()

function installPackages() {
  const stamp = join(root, 'node_modules', '.installed-lock')
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return
  say('installing packages (about half a minute) …')
  if (!run('npm', ['ci', '--no-audit', '--no-fund'])) process.exit(1)
  writeFileSync(stamp, wanted)
}

/** On the usual Linux computers the packages bring a Node that is new enough. */
function checkNode() {
  if (Number.parseInt(process.versions.node) >= NODE_MAJOR) return
  if (existsSync(join(root, 'node_modules', '.bin', 'node'))) return
  say(`this system needs Node ${NODE_MAJOR} or newer, and has ${process.versions.node}: https://nodejs.org`)
  process.exit(1)
}

/** Outside CI only a missing browser ends the set-up: without any of the others most things still work. */
function installFromDebian() {
  const isForTests = process.env.CI || process.argv.includes('--tests')
  const missing = DEBIAN_PACKAGES.filter(([need, , only]) => (isForTests || !only) && !isInstalled(need))
  const names = [...new Set(missing.map(([, name]) => name))]
  if (!names.length) return
  if (process.getuid?.() === 0 && onPath(['apt-get'])) {
    say(`installing ${names.join(' ')} (about a minute) …`)
    const install = ['install', '-y', '-qq', '--no-install-recommends', '-o', 'DPkg::Lock::Timeout=300']
    run('apt-get', ['update', '-qq']) // if it fails, the lists that are there may still do
    if (run('apt-get', [...install, ...names])) return
  }
  say(`some programs are missing; on Debian: sudo apt-get install ${names.join(' ')}`)
  const hasBrowser = !names.includes('chromium')
  if (!hasBrowser) say('only a browser has to be there: Chromium, Chrome or Edge, on PATH or as CHROMIUM=/its/program')
  if (process.env.CI || !hasBrowser) process.exit(1)
}

function isInstalled(need) {
  if (need === 'chromium') return Boolean(process.env.CHROMIUM) || onPath(BROWSERS)
  return need.startsWith('/') ? existsSync(need) : onPath([need])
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
  if (result.status !== 0) say(`${program} ${args.join(' ')} failed`)
  return result.status === 0
}

function say(text) {
  console.log(`[setup] ${text}`)
}
