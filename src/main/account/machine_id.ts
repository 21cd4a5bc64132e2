import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'

/** The SHA-256 of the system's own name for this machine, which itself never leaves the program. */
export function machineId(platform = process.platform): string {
  const name = platform === 'linux' ? linuxName() : askSystem(platform)
  if (!name) throw new Error('the system has no name for this machine')
  return createHash('sha256').update(name.toLowerCase()).digest('hex')
}

function linuxName(): string {
  for (const file of ['/var/lib/dbus/machine-id', '/etc/machine-id']) {
    try {
      return readFileSync(file, 'utf8').trim()
    } catch {
      // the other file has it, or none
    }
  }
  return ''
}

function askSystem(platform: NodeJS.Platform): string {
  const [program, args, answer] =
    platform === 'win32'
      ? ([
          'reg',
          ['query', String.raw`HKLM\SOFTWARE\Microsoft\Cryptography`, '/v', 'MachineGuid'],
          /REG_SZ\s+(\S+)/,
        ] as const)
      : (['ioreg', ['-rd1', '-c', 'IOPlatformExpertDevice'], /"IOPlatformUUID" = "([^"]+)"/] as const)
  return answer.exec(execFileSync(program, args, { encoding: 'utf8' }))?.[1] ?? ''
}
