import { existsSync } from 'node:fs'
import { findHelperProgram, locateHelperProgram, runHelperProgram } from './helper_program.ts'

export interface ConversionProgress {
  /** The whole length and what of it is done, in the converter's own unit. */
  readonly dur: number
  readonly time: number
}

interface ConversionOptions {
  readonly onProgress: (progress: ConversionProgress) => void
  readonly signal: AbortSignal
}

/** Fulfilled when the MP3 is complete. The folder must exist. */
export async function opus2MP3(source: string, target: string, options: ConversionOptions): Promise<void> {
  const tool = locateHelperProgram('opus_mp3_tool')
  await (tool ? convertWithTool(tool, source, target, options) : convertWithFfmpeg(source, target, options))
  if (!existsSync(target)) throw new Error(`Output file not created: ${target}`)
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

/** It tells the length before it begins, and how far it is, in microseconds. */
async function convertWithFfmpeg(
  source: string,
  target: string,
  { signal, onProgress }: ConversionOptions,
): Promise<void> {
  let dur = 0
  const files = ['-i', `file:${source}`, ...SPEECH, '-y', `file:${target}`]
  const args = ['-nostdin', '-hide_banner', '-nostats', '-progress', 'pipe:2', ...files]
  await runHelperProgram('ffmpeg', findHelperProgram('ffmpeg'), args, {
    signal,
    onErrorOutput(text) {
      const [, h, m, s] = /Duration: (\d+):(\d+):([\d.]+)/.exec(text) ?? []
      if (s) onProgress({ dur: (dur = Math.round((Number(h) * 3600 + Number(m) * 60 + Number(s)) * 1e6)), time: 0 })
      const done = [...text.matchAll(/^out_time_us=(\d+)$/gm)].at(-1)?.[1]
      if (done) onProgress({ dur, time: Number(done) })
    },
  })
}
