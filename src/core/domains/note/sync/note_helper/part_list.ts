/** Recordings grow in the cloud part by part. The parts stay beside the joined file, with a list of those in it. */
import { readFile, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../../base/outside_names.ts'

/** A recording that holds it does not go on in the cloud, so the cloud's replaces it. */
const UNKNOWN_PART = 'unknown'

export const partListPath = (recording: string): string => `${recording}.txt`

export const partPath = (recording: string, part: string): string => join(dirname(recording), `part_${part}`)

/** The parts that the file holds, in order; empty when that is unknown. */
export async function readPartList(recording: string): Promise<string[]> {
  try {
    const names: unknown = JSON.parse(await readFile(partListPath(recording), 'utf8'))
    return Array.isArray(names) && names.every(isBareName) ? names : []
  } catch {
    return [] // without a list the file is put together anew
  }
}

export const writePartList = (recording: string, parts: readonly string[]): Promise<void> =>
  writeWholeFile(partListPath(recording), JSON.stringify(parts))

/** The next download puts the recording together anew. The present one stands until then. */
export async function renewRecording(recording: string): Promise<void> {
  await removeParts(recording, await readPartList(recording))
  await writePartList(recording, [UNKNOWN_PART])
}

/** Deletes the recording, its parts and their list. */
export async function removeRecording(recording: string): Promise<void> {
  const parts = await readPartList(recording)
  await rm(recording, { recursive: true, force: true })
  await removeParts(recording, parts)
  await rm(partListPath(recording), { force: true })
}

export async function removeParts(recording: string, parts: readonly string[]): Promise<void> {
  await Promise.all(parts.map((part) => rm(partPath(recording, part), { force: true })))
}
