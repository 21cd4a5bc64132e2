/**
 * Fixed scripts for the interpreters that Windows and macOS bring along. What comes from outside is data that a script
 * reads, never part of its text.
 */
import { execFile } from 'node:child_process'
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { removeLeftover } from '../../base/node/whole_file.ts'

/** Loads what the scripts use; without the preference a failed call would only be printed. */
const POWERSHELL_START = `
$ErrorActionPreference = 'Stop'
Add-Type -AssemblyName 'System.Windows.Forms', 'System.Drawing'
$utf8 = New-Object Text.UTF8Encoding $false
`
/** Raw bytes, because text would go through the console's own encoding. */
const POWERSHELL_END = `
$out = [Console]::OpenStandardOutput()
$out.Write($bytes, 0, $bytes.Length)
$out.Flush()
`

/**
 * For scripts that show something. Windows applies the order to start hidden to the first window of a process, so this
 * one takes it; it lies above all others, and what belongs to it does too.
 */
export const POWERSHELL_UNSEEN_WINDOW = `
$owner = New-Object Windows.Forms.Form -Property @{
  TopMost = $true; ShowInTaskbar = $false; Opacity = 0; FormBorderStyle = 'None'; Size = '1,1'
}
$owner.Show()
`

/** The clipboard and dialogs need a single-threaded apartment. */
export const powerShellArguments = (script: string): string[] => [
  '-NoProfile',
  '-NonInteractive',
  '-Sta',
  '-Command',
  POWERSHELL_START + script,
]

/**
 * Runs a script that leaves its answer in `$bytes` and finds its input in the file `$env:STRIVO_INPUT`. The script has
 * no double quotes, which would have to survive the command line.
 */
export async function runPowerShell(script: string, input: string | Uint8Array = ''): Promise<Buffer> {
  const folder = await mkdtemp(join(tmpdir(), 'strivo-input-'))
  try {
    const file = join(folder, 'input')
    await writeFile(file, input, { mode: 0o600 })
    const args = powerShellArguments(script + POWERSHELL_END)
    return await run('powershell', args, { env: { ...process.env, STRIVO_INPUT: file } })
  } finally {
    await removeLeftover(folder)
  }
}

const OSASCRIPT_START = `
ObjC.import('AppKit')
const data = $.NSFileHandle.fileHandleWithStandardInput.readDataToEndOfFile
const input = $.NSString.alloc.initWithDataEncoding(data, $.NSUTF8StringEncoding).js
`

/** Runs the body of a JavaScript function, which finds its input as the text `input` and returns a text. */
export async function runOsascript(body: string, input = ''): Promise<string> {
  const script = `function run() {${OSASCRIPT_START}${body}}`
  const output = await run('osascript', ['-l', 'JavaScript', '-e', script], { input })
  return output.toString().replace(/\n$/, '')
}

function run(
  program: string,
  args: readonly string[],
  { input = '', env }: { input?: string; env?: NodeJS.ProcessEnv },
): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const options = { encoding: 'buffer', maxBuffer: Infinity, windowsHide: true, env } as const
    const child = execFile(program, args, options, (error, output, problems) => {
      // the error's own message repeats the whole script
      if (error) reject(new Error(`${program} failed (${error.code}): ${problems.toString().trim()}`))
      else resolve(output)
    })
    child.stdin?.on('error', () => {}) // it ended without reading everything; its exit code says whether that matters
    child.stdin?.end(input)
  })
}
