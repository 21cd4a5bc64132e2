import { createRequire } from 'node:module'
import type library from 'sharp'

export type { Sharp } from 'sharp'

const require = createRequire(import.meta.url)
let loaded: typeof library | undefined

/** The picture library. Its native part is large, so it loads with the first picture and not with the core. */
export function sharp(): typeof library {
  if (loaded) return loaded
  loaded = require('sharp') as typeof library
  // every picture is worked on once: kept copies would only hold memory
  loaded.cache(false)
  return loaded
}
