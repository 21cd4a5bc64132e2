import { existsSync } from 'node:fs'
import { isHar } from '../../../base/env.ts'
import { type ConversionProgress, ffmpegProgress } from './ffmpeg_progress.ts'
import { endOf, findHelperProgram, locateHelperProgram, runHelperProgram } from './helper_program.ts'

interface ConversionOptions {
  readonly onProgress: (progress: ConversionProgress) => void
  readonly signal: AbortSignal
}

/** Fulfilled when the MP3 is complete. The folder must exist. */
export async function opus2MP3(source: string, target: string, options: ConversionOptions): Promise<void> {
  const tool = isHar ? undefined : locateHelperProgram('opus_mp3_tool')
  if (isHar) await convertOnHarmony(source, target, options)
  else if (tool) await convertWithTool(tool, source, target, options)
  else await convertWithFfmpeg(source, target, options)
  if (!existsSync(target)) throw new Error(`Output file not created: ${target}`)
}

async function convertOnHarmony(
  source: string,
  target: string,
  { signal, onProgress }: ConversionOptions,
): Promise<void> {
  const { bindHarmonyOpusToMp3Progress, spawnHarmonyOpusToMp3 } = await import('./harmony_ffmpeg_tasks.ts')
  const child = spawnHarmonyOpusToMp3(source, target, signal)
  bindHarmonyOpusToMp3Progress(child, onProgress)
  await endOf('ffmpeg', child)
}

/** A converter that came with the installation. */
async function convertWithTool(
  tool: string,
  source: string,
  target: string,
  { signal, onProgress }: ConversionOptions,
): Promise<void> {
  let dur = 0
  await runHelperProgram('opus_mp3_tool', tool, [source, target], {
    signal,
    onErrorOutput(text) {
      const length = /\((\d+) samples/i.exec(text)?.[1]
      if (length) onProgress({ dur: (dur = Number(length)), time: 0 })
      const done = [...text.matchAll(/\(pro:(\d+),/g)].at(-1)?.[1]
      if (done) onProgress({ dur, time: Number(done) })
    },
  })
}

const SPEECH = ['-vn', '-ac', '1', '-ar', '24000', '-b:a', '48k', '-c:a', 'libmp3lame', '-f', 'mp3']

async function convertWithFfmpeg(
  source: string,
  target: string,
  { signal, onProgress }: ConversionOptions,
): Promise<void> {
  const args = ['-nostdin', '-hide_banner', '-i', `file:${source}`, ...SPEECH, '-y', `file:${target}`]
  await runHelperProgram('ffmpeg', findHelperProgram('ffmpeg'), args, {
    signal,
    onErrorOutput: ffmpegProgress(onProgress),
  })
}
