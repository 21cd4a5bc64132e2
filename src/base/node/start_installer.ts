import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmod } from 'node:fs/promises'
import { fieldsOf } from '../is_record.ts'

/** The path is data that the script reads, never part of its text. */
const AS_ADMINISTRATOR = `
$ErrorActionPreference = 'Stop'
$start = @{ FilePath = $env:STRIVO_INSTALLER; Verb = 'RunAs' }
if ($env:STRIVO_INSTALLER_ARGUMENTS) { $start.ArgumentList = $env:STRIVO_INSTALLER_ARGUMENTS }
Start-Process @start
`

/** Starts an installer that outlives the program; fulfilled when it runs. The caller has checked the file. */
export async function startInstaller(
  path: string,
  args: readonly string[] = [],
  platform = process.platform,
): Promise<void> {
  // what was downloaded may not run yet where files have such a right
  if (platform !== 'win32') await chmod(path, 0o700)
  try {
    const installer = spawn(path, args, { detached: true, stdio: 'ignore' })
    await once(installer, 'spawn')
    installer.unref()
  } catch (error) {
    // so Windows says that the installer needs an administrator
    if (platform !== 'win32' || fieldsOf(error)['code'] !== 'EACCES') throw error
    await startAsAdministrator(path, args)
  }
}

/** Windows asks the user for consent; fails when he refuses. */
async function startAsAdministrator(path: string, args: readonly string[]): Promise<void> {
  const env = { ...process.env, STRIVO_INSTALLER: path, STRIVO_INSTALLER_ARGUMENTS: args.join(' ') }
  const options = { env, stdio: 'ignore', windowsHide: true } as const
  const helper = spawn('powershell', ['-NoProfile', '-NonInteractive', '-Command', AS_ADMINISTRATOR], options)
  const [code] = (await once(helper, 'exit')) as [number | null]
  if (code !== 0) throw new Error('the installer was not allowed to run as administrator')
}
