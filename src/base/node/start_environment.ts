import { closeSync, openSync, readFileSync, writeSync } from 'node:fs'

/** In /proc/<pid>/stat, counted from the field behind the command's name. */
const ENV_START_FIELD = 47

/**
 * Linux shows the environment that a process was started with to every program of the same user, whatever the process
 * has deleted since. This overwrites the values of the named variables there, in this process or in a child that has
 * no further use for them. False where the system does not allow it.
 */
export function eraseStartEnvironment(pid: number, isSecret: (name: string) => boolean): boolean {
  if (process.platform !== 'linux') return false
  let memory: number | undefined
  try {
    const stat = readFileSync(`/proc/${pid}/stat`, 'latin1')
    let address = Number(stat.slice(stat.lastIndexOf(')') + 2).split(' ')[ENV_START_FIELD])
    if (!address) return false
    memory = openSync(`/proc/${pid}/mem`, 'r+')
    for (const entry of readFileSync(`/proc/${pid}/environ`, 'latin1').split('\0')) {
      const valueStart = entry.indexOf('=') + 1
      if (valueStart && isSecret(entry.slice(0, valueStart - 1)))
        writeSync(memory, 'x'.repeat(entry.length - valueStart), address + valueStart)
      address += entry.length + 1
    }
    return true
  } catch {
    return false
  } finally {
    if (memory !== undefined) closeSync(memory)
  }
}
