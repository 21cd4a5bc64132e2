import { execFile } from 'node:child_process'
import { mkdtemp, readdir, readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, expect, test, vi } from 'vitest'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'
import type { ConversionProgress } from './ffmpeg_progress.ts'
import { mergeFilesByHarmonyFfmpeg } from './harmony_ffmpeg_tasks.ts'
import { locateHelperProgram } from './helper_program.ts'
import { opus2MP3 } from './opus_to_mp3.ts'

vi.hoisted(() => (process.env.STRIVO_FLAGS = 'isHar=1'))
vi.stubEnv('STRIVO_HARMONY_FFMPEG', locateHelperProgram('ffmpeg'))

const folder = await mkdtemp(join(tmpdir(), 'sound-'))
afterAll(() => removeFolder(folder))
const at = (name: string) => join(folder, name)
const run = promisify(execFile)

const [silence, tone, joined] = [at('silence%d.opus'), at('tone.opus'), at('all.opus')]
await run('ffmpeg', ['-f', 'lavfi', '-i', 'anullsrc=r=48000:cl=stereo:d=2', silence])
await run('ffmpeg', ['-f', 'lavfi', '-i', 'sine=frequency=440:duration=3', tone])

/** Whether there is a sound, for each second. */
async function secondsOf(path: string): Promise<boolean[]> {
  const pcm = ['-ac', '1', '-ar', '8000', '-f', 's16le', '-']
  const { stdout } = await run('ffmpeg', ['-i', path, ...pcm], { encoding: 'buffer' })
  return Array.from({ length: Math.round(stdout.length / 16_000) }, (_none, second) =>
    stdout.subarray(second * 16_000 + 1600, second * 16_000 + 14_400).some((byte) => byte > 16 && byte < 240),
  )
}

test('a recording goes on with the one that is appended, and stays whole when that cannot be read', async () => {
  await mergeFilesByHarmonyFfmpeg(joined, silence)
  expect(await readFile(joined)).toEqual(await readFile(silence))
  await mergeFilesByHarmonyFfmpeg(joined, tone)
  expect(await secondsOf(joined)).toEqual([false, false, true, true, true])
  const failure = /^ffmpeg concat process exited with code \d+, stderr=.*No such file/s
  await expect(mergeFilesByHarmonyFfmpeg(joined, at('none.opus'))).rejects.toThrow(failure)
  expect(await secondsOf(joined)).toHaveLength(5)
  expect((await readdir(folder)).toSorted()).toEqual(['all.opus', 'silence%d.opus', 'tone.opus'])
})

test('a recording becomes an MP3 for speech, and its progress is told', async () => {
  const told: ConversionProgress[] = []
  const { signal } = new AbortController()
  await opus2MP3(tone, at('100%d.mp3'), { signal, onProgress: (progress) => told.push(progress) })
  const shown = ['-v', 'error', '-show_entries', 'stream=codec_name,sample_rate,channels', '-of', 'csv=p=0']
  expect((await run('ffprobe', [...shown, at('100%d.mp3')])).stdout.trim()).toBe('mp3,16000,1')
  expect(await secondsOf(at('100%d.mp3'))).toEqual([true, true, true])
  const [first, last] = [told[0], told.at(-1)]
  expect(first).toMatchObject({ time: 0 })
  expect((last?.time ?? 0) / (last?.dur ?? 1)).toBeCloseTo(1, 1)
})
