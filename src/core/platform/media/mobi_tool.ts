import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { basename, join } from 'node:path'
import { FileUtils } from '../../../base/node/file_utils.ts'
import { LOG_ERR, LOG_INF } from '../logging/core_log.ts'
import { UserContext } from '../runtime/user_context.ts'

/**
 * Makes an EPUB of a MOBI or AZW3 book, beside it and under its name, with a program that comes with the installation.
 * Answers the path of the cover that was found in the book; empty when there is none.
 */
export async function convertMobi2Epub(
  path: string,
  withCover = true,
  tool = join(UserContext.getInstance().ctxPath, 'platform', TOOLS[toolOf()]),
): Promise<string> {
  for (const [what, file] of [
    ['Source', path],
    ['Binary', tool],
  ] as const) {
    if (existsSync(file)) continue
    const message = `${what} file not found: ${file}`
    LOG_ERR('[mobi_tool]', message)
    throw new Error(message)
  }
  await FileUtils.ensureExecutable(tool)
  LOG_INF('[mobi_tool] converts', basename(path), process.platform, process.arch)
  return run(tool, [...(withCover ? ['-c'] : []), '-e', path])
}

const TOOLS = {
  mac: 'mac/mobitool',
  linuxArm: 'linux_arm/mobitool',
  linux: 'linux/mobitool',
  other: 'win/mobitool.exe',
} as const

function toolOf(): keyof typeof TOOLS {
  if (process.platform === 'darwin') return 'mac'
  if (process.platform !== 'linux') return 'other'
  return process.arch.startsWith('arm') ? 'linuxArm' : 'linux'
}

function run(tool: string, args: readonly string[]): Promise<string> {
  const { promise, resolve, reject } = Promise.withResolvers<string>()
  const child = spawn(tool, args, { stdio: ['ignore', 'pipe', 'pipe'] })
  let cover = ''
  child.stdout.on('data', (chunk: Buffer) => {
    const text = chunk.toString('utf8')
    LOG_INF('[mobi_tool]', text)
    const found = /Saving cover to (.+)/i.exec(text)?.[1]?.trim()
    if (found) cover = found
  })
  child.stderr.on('data', (chunk: Buffer) => LOG_ERR('[mobi_tool]', chunk.toString('utf8')))
  child.once('error', reject)
  child.once('close', (code) => {
    if (code === 0) resolve(cover)
    else reject(new Error(`mobitool process exited with code ${code}`))
  })
  return promise
}
