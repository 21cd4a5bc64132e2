import { once } from 'node:events'
import { type Server, createServer } from 'node:net'
import { join } from 'node:path'
import { browserArguments, findBrowser, prepareProfile } from './browser.ts'
import { Cdp } from './cdp.ts'
import type { Desktop } from './desktop.ts'
import { StatefulDesktop } from './stateful_desktop.ts'

export interface LaunchOptions {
  /** The browser's program file; found on this machine when absent. */
  readonly browser?: string
  /** Folder of the browser's storage. A running copy has one of its own. */
  readonly profile: string
  readonly headless?: boolean
  readonly flags?: readonly string[]
  /** Folder for the dumps of the browser's crashed processes; they are sent nowhere. */
  readonly crashDumps?: string
  /** The window system's adapter; the one for this machine when absent. */
  readonly desktop?: Desktop
}

/** Farther than any display, and at three times the scale still a place that Windows can name. */
const OUT_OF_SIGHT = { x: -10_000, y: -10_000 }

/** A browser that has just begun to start. */
export interface Launched {
  readonly program: string
  readonly browser: Cdp
  readonly desktop: Desktop
  /** Holds the port at which the browser will look for its proxy. */
  readonly proxyPort: Server
}

/**
 * Starts the browser's process. This module loads little, since the browser takes longest of all to start: the rest of
 * the shell loads meanwhile.
 */
export async function launchBrowser(options: LaunchOptions): Promise<Launched> {
  const { profile, headless = false, flags = [], crashDumps = join(profile, 'crash') } = options
  const program = options.browser ?? findBrowser()
  const x11 = !options.desktop && !headless && process.platform === 'linux' ? await openX11() : undefined
  // macOS would bring a window back into sight
  const outOfSight = !headless && process.platform === 'win32' ? OUT_OF_SIGHT : undefined
  const desktop: Desktop = options.desktop ?? x11 ?? new StatefulDesktop(!headless, outOfSight)
  const proxyPort = createServer().listen(0, '127.0.0.1')
  await once(proxyPort, 'listening')
  const address = proxyPort.address()
  const browser = new Cdp(
    program,
    browserArguments({
      profile,
      root: await prepareProfile(profile),
      isHeadless: headless,
      isRootHidden: !headless && !desktop.hidesByMinimizing,
      firstPlace: desktop.outOfSight ?? { x: 0, y: 0 },
      proxyPort: typeof address === 'object' && address ? address.port : 0,
      flags,
    }),
    { ...process.env, BREAKPAD_DUMP_LOCATION: crashDumps },
  )
  x11?.expectRoot(browser.process.pid ?? 0)
  return { program, browser, desktop, proxyPort }
}

const openX11 = async () => (await import('./x11_desktop.ts')).X11Desktop.open()
