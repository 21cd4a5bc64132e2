/*
 * Turns the sentences of the recordings into Opus files and a JSON file of word times. Each
 * sentence becomes raw 16-bit mono samples, spoken or silent, and the byte lengths of these
 * buffers decide all times. The same pause follows each sentence in the sound and in `timed`, so
 * the two must change together. Without the programs the file comes from `quietRecording`, with
 * the length that the silence gave.
 */
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { delimiter, join } from 'node:path'
import { quietRecording } from '../ogg.ts'
import { RECORDINGS, type Recording } from './recordings.ts'

/**
 * Must match what espeak-ng puts out: its header is cut off, so opusenc learns the rate from here.
 */
const RATE = 22_050
const BYTES_PER_MS = (RATE * 2) / 1000
const WAV_HEADER = 44
const PAUSE_MS = 350
/** How fast the voices speak, for recordings without them. */
const CHARACTER_MS = 236

/** Without these programs the recordings are as long, but nothing is heard. */
export const canSpeak = (): boolean => ['espeak-ng', 'opusenc'].every(isOnPath)

/** Gives the recordings their voices, and writes when each word is said. */
export async function makeRecordings(folder: string): Promise<void> {
  const isSpoken = canSpeak()
  const transcripts = await Promise.all(
    RECORDINGS.map(async (recording) => {
      const sounds = await Promise.all(
        recording.sentences.map(async ([speaker, text]) =>
          isSpoken ? speak(recording.voices[speaker] ?? 50, text) : silence(text.length * CHARACTER_MS),
        ),
      )
      const transcript = timed(recording, sounds.map(lengthMs))
      const sound = Buffer.concat(sounds.flatMap((one) => [one, silence(PAUSE_MS)]))
      const file = isSpoken ? await encode(sound) : quietRecording(transcript.duration)
      await writeFile(join(folder, `${recording.name}.opus`), file)
      return [recording.name, transcript] as const
    }),
  )
  await writeFile(join(folder, 'transcripts.json'), JSON.stringify(Object.fromEntries(transcripts)))
}

/** Each word with its begin and end; within a sentence every character takes the same time. */
function timed({ sentences }: Recording, lengths: readonly number[]) {
  let at = 0
  const spoken = sentences.map(([speaker, text], i) => {
    const [begin, length] = [at, lengths[i] ?? 0]
    at += length + PAUSE_MS
    // Times follow the share of characters: index 3 of 10 in a sentence of 2360 ms that begins at
    // 1000 gives 1708.
    const time = (index: number) => Math.round(begin + (index * length) / text.length)
    const words = [...new Intl.Segmenter('zh', { granularity: 'word' }).segment(text)].map(
      ({ segment, index }) => [segment, time(index), time(index + segment.length)] as const,
    )
    return { speaker, begin: Math.round(begin), words }
  })
  return { duration: Math.round(at), sentences: spoken }
}

const lengthMs = (sound: Buffer) => sound.length / BYTES_PER_MS
/**
 * Samples are rounded before they are doubled into bytes, so the count stays even and later
 * samples don't shift by half: 350 ms make 7718 samples, 15436 bytes.
 */
const silence = (ms: number) => Buffer.alloc(Math.round((ms * RATE) / 1000) * 2)

async function speak(pitch: number, text: string): Promise<Buffer> {
  const wave = await run('espeak-ng', ['-v', 'cmn', '-s', '260', '-p', String(pitch), '--stdout', text])
  return wave.subarray(WAV_HEADER)
}

/**
 * The two dashes read from stdin and write to stdout. The fixed serial replaces a random one.
 */
const encode = (sound: Buffer): Promise<Buffer> =>
  run(
    'opusenc',
    [
      '--quiet',
      '--raw',
      '--raw-rate',
      String(RATE),
      '--raw-chan',
      '1',
      '--bitrate',
      '14',
      '--comp',
      '3',
      '--serial',
      '7',
      '-',
      '-',
    ],
    sound,
  )

/**
 * The output limit is raised because the default of `execFile` is too small for long raw sound.
 * Without input, stdin is just closed.
 */
function run(program: string, args: readonly string[], input?: Buffer): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const child = execFile(program, args, { encoding: 'buffer', maxBuffer: 1e8 }, (error, output) =>
      error ? reject(error) : resolve(output),
    )
    child.stdin?.on('error', () => {}) // it ended early, which the callback reports
    child.stdin?.end(input)
  })
}

function isOnPath(program: string): boolean {
  return (process.env.PATH ?? '').split(delimiter).some((folder) => existsSync(join(folder, program)))
}
