/** Where the program is installed, as the core's command line says, and where its packages may therefore lie. */
import { basename, dirname, join, resolve } from 'node:path'
import { trimText } from '../text_utils.ts'

const APP_ARCHIVE = 'app.asar'
export const UNPACKED_APP_ARCHIVE = 'app.asar.unpacked'

export const resolveRuntimeAppPath = (args = process.argv): string => valueAfter('--app-path', args)
export const resolveRuntimeResourcesPath = (args = process.argv): string => valueAfter('--resources-path', args)

/** The folder of the core's own code: "src/core" when it runs from its sources, else a folder of "dist". */
export const CORE_CODE_DIR =
  basename(import.meta.dirname) === 'path' ? resolve(import.meta.dirname, '../../../..') : import.meta.dirname

/** What is run or loaded as a plain file lies in the packed archive's unpacked twin. */
export const toUnpackedTwin = (path: string): string =>
  path.includes(UNPACKED_APP_ARCHIVE) ? path : path.replace(/(?<=^|[\\/])app\.asar(?=[\\/]|$)/, UNPACKED_APP_ARCHIVE)

export function collectRuntimeRootCandidates(args = process.argv): string[] {
  const app = resolveRuntimeAppPath(args)
  const resources = resolveRuntimeResourcesPath(args)
  return distinctPaths([
    ...withAncestors(process.cwd(), 2),
    ...withAncestors(CORE_CODE_DIR, 3),
    ...(app ? [app, dirname(app), toUnpackedTwin(app)] : []),
    ...(resources ? [dirname(resources), resources, ...packagedApplicationDirs(resources)] : []),
  ])
}

export const packagedApplicationDirs = (resources: string): string[] =>
  ['app', APP_ARCHIVE, UNPACKED_APP_ARCHIVE].map((name) => join(resources, name))

/** Absolute, without empty ones and repeats. */
export const distinctPaths = (paths: readonly string[]): string[] => [
  ...new Set(paths.flatMap((path) => (path.trim() ? [resolve(trimText(path, 1200))] : []))),
]

const withAncestors = (folder: string, levels: number): string[] =>
  levels ? [folder, ...withAncestors(dirname(folder), levels - 1)] : [folder]

function valueAfter(name: string, args: readonly string[]): string {
  const place = args.indexOf(name)
  return place < 0 ? '' : trimText(args[place + 1], 1200)
}
