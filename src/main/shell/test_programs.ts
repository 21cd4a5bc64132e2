import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import dbus from 'dbus-next'
import type { PagePolicies } from './content_policy.ts'

/** For pages that a test writes with their script inside. */
export const INLINE_SCRIPTS: PagePolicies = { '*': { 'script-src': ["'unsafe-inline'"] } }

/**
 * Whether the system programs that a test drives are installed. In CI they must be; elsewhere the test is skipped,
 * and says so.
 */
export function hasPrograms(...names: readonly string[]): boolean {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const missing = names.filter((name) => !folders.some((folder) => existsSync(join(folder, name))))
  if (!missing.length) return true
  const what = `install ${missing.join(', ')}, or run: node scripts/setup.mjs --tests`
  if (process.env.CI) throw new Error(`Tests of the desktop need more programs: ${what}`)
  console.warn(`\n*** SKIPPED: tests of the desktop do not run here. To run them ${what} ***\n`)
  return false
}

/** A D-Bus of the test's own. */
export async function startBus(): Promise<{ address: string; daemon: ChildProcess }> {
  const daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  const [address] = (await once(daemon.stdout, 'data')) as [Buffer]
  return { address: address.toString().trim(), daemon }
}

/** The part of a panel that takes the icons of programs. */
export class Watcher extends dbus.interface.Interface {
  readonly registered: string[] = []

  constructor() {
    super('org.kde.StatusNotifierWatcher')
  }

  RegisterStatusNotifierItem(name: string): void {
    this.registered.push(name)
  }
}
Watcher.configureMembers({ methods: { RegisterStatusNotifierItem: { inSignature: 's' } } })
