/** The few things that the main process does with pictures. What does them is large, and loads when it is first needed. */
import { isHar } from '../../base/env.ts'

interface Pictures {
  /** The file's picture as PNG; with `pixels`, squeezed into a square of that size. */
  readonly toPng: (path: string, pixels?: number) => Promise<Uint8Array>
  /** One picture of strips from top to bottom, of which only the last one may be lower than the others. */
  readonly joinPngs: (strips: readonly string[], path: string) => Promise<void>
}

/** The picture library has no build for OpenHarmony. */
export const pictures = (): Promise<Pictures> => (isHar ? import('./by_ffmpeg.ts') : import('./by_library.ts'))
