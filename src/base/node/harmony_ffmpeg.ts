/** OpenHarmony has ffmpeg as a system package. There it does the work of the picture library and of opus_mp3_tool. */
import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process'
import { chmodSync, existsSync, statSync } from 'node:fs'
import { errorMessage } from '../error_message.ts'
import { writeLog } from './log.ts'

/** `STRIVO_HARMONY_FFMPEG` names another program. */
export const getHarmonyFfmpegPath = (): string =>
  process.env.STRIVO_HARMONY_FFMPEG || '/data/app/ffmpeg.org/ffmpeg_1.2/bin/ffmpeg'

export function ensureHarmonyFfmpeg(): string {
  const path = getHarmonyFfmpegPath()
  if (!existsSync(path)) throw new Error(`Harmony ffmpeg not found: ${path}`)
  try {
    if (!(statSync(path).mode & 0o111)) chmodSync(path, 0o755)
  } catch (error) {
    writeLog('default', 'warn', `[harmony_ffmpeg] no permission to run ${path} ${errorMessage(error)}`)
  }
  return path
}

export const spawnHarmonyFfmpeg = (args: readonly string[], options: SpawnOptions): ChildProcess =>
  spawn(ensureHarmonyFfmpeg(), args, options)

/** Fulfilled when ffmpeg ends well. `label` begins the message of a failure. */
export async function runHarmonyFfmpeg(args: readonly string[], label: string): Promise<void> {
  const { code, stderr } = await endOfHarmonyFfmpeg(args)
  if (code !== 0) throw new Error(`${label} failed, code=${code}, stderr=${stderr}`)
}

export async function endOfHarmonyFfmpeg(args: readonly string[]): Promise<{ code: number | null; stderr: string }> {
  const { promise, resolve, reject } = Promise.withResolvers<number | null>()
  // a source that is damaged would count as an empty one
  const child = spawnHarmonyFfmpeg(['-v', 'error', '-xerror', ...args], { stdio: ['ignore', 'ignore', 'pipe'] })
  let stderr = ''
  child.stderr?.setEncoding('utf8').on('data', (text: string) => (stderr += text))
  child.once('error', reject).once('close', resolve)
  return { code: await promise, stderr: stderr.trim() }
}

/** Else a name that begins with "-" would be an option, and one with a ":" an address. */
export const fileArgument = (path: string): string => `file:${path}`
