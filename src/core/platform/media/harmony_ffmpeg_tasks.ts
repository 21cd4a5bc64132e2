import type { ChildProcess } from 'node:child_process'
import { existsSync } from 'node:fs'
import { copyFile, rename, stat } from 'node:fs/promises'
import { type ConversionProgress, ffmpegProgress } from './ffmpeg_progress.ts'
import { endOfHarmonyFfmpeg, fileArgument, spawnHarmonyFfmpeg } from '../../../base/node/harmony_ffmpeg.ts'
import { removeLeftover } from '../../../base/node/whole_file.ts'

const SPEECH = ['-ar', '16000', '-ac', '1', '-ab', '16k', '-acodec', 'libmp3lame', '-f', 'mp3']

export const spawnHarmonyOpusToMp3 = (source: string, target: string, signal: AbortSignal): ChildProcess =>
  spawnHarmonyFfmpeg(['-i', fileArgument(source), ...SPEECH, fileArgument(target), '-y'], {
    stdio: ['ignore', 'pipe', 'pipe'],
    signal,
  })

export function bindHarmonyOpusToMp3Progress(
  child: ChildProcess,
  onProgress: (progress: ConversionProgress) => void,
): void {
  child.stderr?.setEncoding('utf8').on('data', ffmpegProgress(onProgress))
}

/** Appends `addition` to `target`, both OPUS. A missing or empty `target` becomes a copy of `addition`. */
export async function mergeFilesByHarmonyFfmpeg(target: string, addition: string): Promise<void> {
  const unfinished = `${target}.ffconcat.tmp.opus`
  try {
    if (existsSync(target) && (await stat(target)).size) await join([target, addition], unfinished)
    else await copyFile(addition, unfinished)
    await rename(unfinished, target)
  } finally {
    await removeLeftover(unfinished)
  }
}

async function join(sources: readonly string[], target: string): Promise<void> {
  const inputs = sources.flatMap((source) => ['-i', fileArgument(source)])
  const chain = ['-vn', '-filter_complex', '[0:a][1:a]concat=n=2:v=0:a=1[a]', '-map', '[a]', '-c:a', 'libopus']
  const { code, stderr } = await endOfHarmonyFfmpeg(['-y', ...inputs, ...chain, fileArgument(target)])
  if (code !== 0) throw new Error(`ffmpeg concat process exited with code ${code}, stderr=${stderr}`)
}
