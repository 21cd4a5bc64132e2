import { existsSync } from 'node:fs'
import { findHelperProgram, runHelperProgram } from './helper_program.ts'

export interface ConversionProgress {
  /** The whole length and what of it is done, in the converter's own unit. */
  readonly dur: number
  readonly time: number
}

/** Fulfilled when the MP3 is complete. The folder must exist. */
export async function opus2MP3(
  source: string,
  target: string,
  options: { readonly onProgress: (progress: ConversionProgress) => void; readonly signal: AbortSignal },
  tool = findHelperProgram('opus_mp3_tool'),
): Promise<void> {
  let dur = 0
  await runHelperProgram('opus_mp3_tool', tool, [source, target], {
    signal: options.signal,
    onErrorOutput(text) {
      const length = /\((\d+) samples/i.exec(text)?.[1]
      if (length) options.onProgress({ dur: (dur = Number(length)), time: 0 })
      const done = [...text.matchAll(/\(pro:(\d+),/g)].at(-1)?.[1]
      if (done) options.onProgress({ dur, time: Number(done) })
    },
  })
  if (!existsSync(target)) throw new Error(`Output file not created: ${target}`)
}
