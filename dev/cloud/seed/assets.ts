import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { canSpeak } from './material/voices.ts'

const MATERIAL = join(import.meta.dirname, 'material')
const CACHE = resolve(import.meta.dirname, '../../../.run/assets')

let folder: string | undefined

/** A file of the sample notes: handwriting, a picture, a recording, a book. */
export const asset = (file: string): Buffer<ArrayBuffer> => readFileSync(join((folder ??= assetFolder()), file))

/** Where the files lie. They are made from `material` when it has changed or they are not there yet. */
export function assetFolder(): string {
  const hash = createHash('sha256')
  for (const file of readdirSync(MATERIAL).toSorted()) hash.update(readFileSync(join(MATERIAL, file)))
  const made = join(CACHE, `${hash.digest('hex').slice(0, 16)}${canSpeak() ? '' : '-quiet'}`)
  // a process of its own, so that callers need not wait for a promise
  if (!existsSync(made)) execFileSync(process.execPath, [join(MATERIAL, 'make.ts'), made], { stdio: 'inherit' })
  return made
}

/** For each page of handwriting its characters with their boxes: left, top, right, bottom in pixels. */
export type Boxes = readonly (readonly [string, number, number, number, number])[]

export interface Transcript {
  readonly duration: number
  readonly sentences: readonly {
    readonly speaker: string
    readonly begin: number
    readonly words: readonly (readonly [string, number, number])[]
  }[]
}

export const handwriting = (): Record<string, Boxes> =>
  JSON.parse(asset('handwriting.json').toString('utf8')) as Record<string, Boxes>

export const transcripts = (): Record<string, Transcript> =>
  JSON.parse(asset('transcripts.json').toString('utf8')) as Record<string, Transcript>
