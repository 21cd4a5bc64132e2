import { readFileSync } from 'node:fs'
import { join } from 'node:path'

const folder = join(import.meta.dirname, 'assets')

/** A prepared file: handwriting, pictures, recordings. */
export const asset = (file: string): Buffer<ArrayBuffer> => readFileSync(join(folder, file))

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
