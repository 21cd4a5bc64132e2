/** The user's part of the Windows registry, through the system's own tool for it. */
import { runProgram, UNSEEN_CONSOLE } from './programs.ts'

/** Undefined when there is no such value. */
export async function readValue(key: string, name: string): Promise<string | undefined> {
  const { code, output } = await runProgram('reg', ['query', key, '/v', name])
  return code === 0 ? (/\sREG_\w+\s+(.*)/.exec(output.toString())?.[1]?.trim() ?? '') : undefined
}

/** Without a name it is the key's own value. */
export async function writeValue(key: string, name: string, data: string): Promise<void> {
  const { code } = await runProgram('reg', ['add', key, ...(name ? ['/v', name] : ['/ve']), '/d', data, '/f'])
  if (code !== 0) throw new Error(`reg could not write ${key} (${code})`)
}

/** One that is not there counts as deleted. */
export async function deleteValue(key: string, name: string): Promise<void> {
  if ((await readValue(key, name)) === undefined) return
  const { code } = await runProgram('reg', ['delete', key, '/v', name, '/f'])
  if (code !== 0) throw new Error(`reg could not delete ${key} (${code})`)
}

/** A command line as Windows takes it apart again; no path holds a quotation mark. */
export const unseenCommand = (command: readonly string[]): string =>
  [...UNSEEN_CONSOLE, ...command.map((part) => `"${part}"`)].join(' ')
