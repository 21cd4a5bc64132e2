/** Finds the installed browser that draws the windows, and says how it is started. */
import { accessSync, constants, existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { errorMessage } from '../../base/error_message.ts'
import { writeLog } from '../../base/node/log.ts'
import { removeLeftover, renameWhenFreeSync } from '../../base/node/whole_file.ts'
import type { Place } from './desktop.ts'

const NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
]

const USUAL_PLACES: Partial<Record<NodeJS.Platform, readonly string[]>> = {
  linux: [
    '/usr/bin/chromium',
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
    '/usr/lib/chromium/chromium',
    '/snap/bin/chromium',
  ],
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ],
  win32: ['Google\\Chrome\\Application\\chrome.exe', 'Microsoft\\Edge\\Application\\msedge.exe'],
}

/** What stands here is a script that reads the settings for browsing first, which takes longer than all that we load. */
const LAUNCHERS: Readonly<Record<string, string>> = { '/usr/bin/chromium': '/usr/lib/chromium/chromium' }

/**
 * The browser's program file: the one set by hand, else the first on PATH, else in the usual places. A browser from
 * a snap comes last, since it cannot read every folder.
 */
export function findBrowser(
  setting = process.env.CHROMIUM,
  env: Readonly<Record<string, string | undefined>> = process.env,
  platform: NodeJS.Platform = process.platform,
  places = usualPlaces(env, platform),
): string {
  if (setting) {
    if (isProgram(setting)) return setting
    throw new Error(`找不到设置中的浏览器 ${setting}，请改正或删除该设置。`)
  }
  const suffix = platform === 'win32' ? '.exe' : ''
  const onPath = (env.PATH ?? '')
    .split(delimiter)
    .filter(Boolean)
    .flatMap((folder) => NAMES.map((name) => join(folder, name + suffix)))
  const found = [...onPath, ...places].filter(isProgram)
  const browser = found.find((file) => !file.startsWith('/snap/')) ?? found[0]
  const launched = browser && LAUNCHERS[browser]
  if (launched && isProgram(launched)) return launched
  if (browser) return browser
  const advice = platform === 'linux' ? '（例如：sudo apt-get install chromium）' : ''
  throw new Error(`没有找到浏览器，请安装 Chromium、Google Chrome 或 Microsoft Edge${advice}。`)
}

function usualPlaces(env: Readonly<Record<string, string | undefined>>, platform: NodeJS.Platform): readonly string[] {
  const places = USUAL_PLACES[platform] ?? []
  if (platform !== 'win32') return places
  const roots = [env.ProgramFiles, env['ProgramFiles(x86)'], env.LOCALAPPDATA]
  return roots.flatMap((root) => (root ? places.map((place) => join(root, place)) : []))
}

function isProgram(file: string): boolean {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false // not there, or not to be run
  }
}

/** Two copies may start at the same time, and each looks for its own. */
export const ROOT_TITLE = `shell-root-${process.pid}`

/**
 * New windows begin with this file in the profile folder. The browser keeps a process ready for the next window, and
 * a local file gets it; "about:blank" would start another one and wait for it.
 */
export const BLANK_PAGE = 'blank.html'

/** What lies in the profile folder before the browser starts; the address of the page that opens all windows. */
export async function prepareProfile(profile: string): Promise<string> {
  mkdirSync(join(profile, 'Default'), { recursive: true, mode: 0o700 })
  preparePreferences(join(profile, 'Default', 'Preferences'))
  await removeMessages(profile)
  const root = join(profile, 'root.html')
  // the browser starts a process for this storage, on which the first window's page would wait
  provide(root, '<!doctype html><script>document.title = location.search.slice(1); sessionStorage.length</script>')
  provide(join(profile, BLANK_PAGE), '<!doctype html>')
  return `${pathToFileURL(root).href}?${ROOT_TITLE}`
}

/** On a full disk, or while another program holds it, the file that is there has to do. */
function provide(file: string, text: string): void {
  const beside = `${file}.new`
  try {
    if (existsSync(file) && readFileSync(file, 'utf8') === text) return
    writeFileSync(beside, text)
    renameWhenFreeSync(beside, file)
  } catch (error) {
    if (!existsSync(file)) throw error
    writeLog('default', 'warn', `[browser] ${file} stays as it was: ${errorMessage(error)}`)
  }
}

const FIRST_PREFERENCES = {
  credentials_enable_service: false,
  translate: { enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  browser: { custom_chrome_frame: false },
  // its notice of a download would lie over the page
  download_bubble: { partial_view_enabled: false },
}

const ALLOWED = { 'file:///*,*': { setting: 1 } }
/** Of the program's own pages. What the debugging protocol grants them, pages from the web get in their frames, too. */
const PERMISSIONS = {
  clipboard: ALLOWED,
  local_fonts: ALLOWED,
  media_stream_camera: ALLOWED,
  media_stream_mic: ALLOWED,
  window_placement: ALLOWED,
}

function preparePreferences(file: string): void {
  const stored = readPreferences(file)
  // the browser remembers each page that was enlarged, mostly by accident
  const { per_host_zoom_levels: _enlarged, ...partition } = Object(stored.partition)
  const preferences = {
    ...stored,
    ...(stored.partition !== undefined && { partition }),
    profile: { ...Object(stored.profile), content_settings: { exceptions: PERMISSIONS } },
    // Linux has no spelling service, so the browser would fetch a dictionary from its maker; no switch stops that
    ...(process.platform === 'linux' && { spellcheck: { dictionaries: [], dictionary: '' } }),
  }
  provide(file, JSON.stringify(preferences))
}

function readPreferences(file: string): Readonly<Record<string, unknown>> {
  if (!existsSync(file)) return FIRST_PREFERENCES
  try {
    return Object(JSON.parse(readFileSync(file, 'utf8')))
  } catch {
    return {} // the browser would begin a damaged file anew, too
  }
}

/** Long messages that a run left behind when it was killed. */
export async function removeMessages(profile: string): Promise<void> {
  const names = readdirSync(profile).filter((name) => name.startsWith('message-'))
  await Promise.all(names.map((name) => removeLeftover(join(profile, name))))
}

/** The browser refuses this port, so no request is made at all. */
const NOWHERE = 'https://127.0.0.1:1/'

export function browserArguments(options: {
  profile: string
  root: string
  isHeadless: boolean
  /** The first window never shows. */
  isRootHidden: boolean
  /** Where every new window appears. */
  firstPlace: Place
  /** Of the program's own proxy; addresses of this machine don't go through it. */
  proxyPort: number
  flags: readonly string[]
}): string[] {
  const isRoot = process.getuid?.() === 0
  return [
    `--user-data-dir=${options.profile}`,
    `--app=${options.root}`,
    `--window-position=${options.firstPlace.x},${options.firstPlace.y}`,
    '--window-size=10,10',
    '--no-first-run',
    '--no-default-browser-check',
    '--hide-crash-restore-bubble',
    '--allow-file-access-from-files',
    `--proxy-server=127.0.0.1:${options.proxyPort}`,
    '--disable-sync',
    '--disable-background-networking',
    '--disable-component-update',
    // these two still call the browser's maker in spite of the switches above
    `--gaia-url=${NOWHERE}`,
    `--component-updater=url-source=${NOWHERE}`,
    '--disable-domain-reliability',
    '--disable-default-apps',
    '--disable-extensions',
    // sandboxed frames in a process of their own would lose their first pictures
    `--disable-features=${[
      'Translate',
      'MediaRouter',
      'OptimizationHints',
      'AutofillServerCommunication',
      'GlobalMediaControls',
      'HardwareMediaKeyHandling',
      'NetworkTimeServiceQuerying',
      'IsolateSandboxedIframes',
    ].join(',')}`,
    '--disable-backgrounding-occluded-windows',
    '--disable-renderer-backgrounding',
    // a minimised window would wake once a minute only, and show reminders that much late
    '--disable-background-timer-throttling',
    '--autoplay-policy=no-user-gesture-required',
    '--password-store=basic',
    '--class=strivo',
    ...(options.isHeadless
      ? ['--headless=new', '--screen-info={1920x1080}']
      : process.platform === 'linux'
        ? ['--ozone-platform=x11']
        : []),
    // keeps the addresses of links out of the windows' corners; the full screen that belongs to it is the first window's
    ...(options.isRootHidden ? ['--kiosk'] : []),
    // an administrator's browser, or one with a compatibility mode, would start anew, without the pipes that drive it
    '--do-not-de-elevate',
    '--edge-skip-compat-layer-relaunch',
    // the browser's own sandbox does not work for root; everybody else keeps it, and with it a process that starts others
    ...(isRoot ? ['--no-sandbox', '--no-unsandboxed-zygote', '--test-type'] : []),
    ...options.flags,
  ]
}
