/** What a search finds, without the hits that the agent may not read. */
import { basename, isAbsolute } from 'node:path'
import { type Places, isOnOtherComputer } from '../common/path/places.ts'

const INSTRUCTION_FILE = /^(?:agents|claude|context)\.md$/i
const SEARCHED_PLACE: Readonly<Record<string, string>> = {
  read: 'filePath',
  grep: 'path',
  glob: 'path',
  strivo_book_upload: 'source',
}
const NOTHING_FOUND = 'No files found'

export const PATH_ARGUMENTS = ['filePath', 'path', 'source', 'workdir']
const PATCHED_FILE = /^\*\*\* (?:\w+ File|Move to): *(.*)/gm

type Arguments = Readonly<Record<string, unknown>>

/** Throws the refusal that the model reads, before anything looks there. */
export function assertOnThisComputer(args: Arguments): void {
  const patched = Array.from(String(args.patchText).matchAll(PATCHED_FILE), ([, file]) => file)
  for (const path of [...PATH_ARGUMENTS.map((name) => args[name]), ...patched])
    if (typeof path === 'string' && isOnOtherComputer(path)) throw new Error(`禁止访问另一台计算机上的路径：${path}`)
}

/** Throws the refusal that the model reads. */
export function assertNotClosed(places: Places, tool: string, args: Arguments): void {
  const target = args[SEARCHED_PLACE[tool] ?? '']
  if (typeof target === 'string' && places.isClosed(target.trim())) throw new Error(`禁止访问受保护的路径：${target}`)
}

/** Any other output stays as it is. A private place that was searched itself is one that the user has named. */
export function withoutClosedHits(places: Places, tool: string, { path }: Arguments, output: string): string {
  if (tool !== 'grep' && tool !== 'glob') return output
  const isNamed = typeof path === 'string' && places.isPrivate(path)
  const isHit = (file: string) => places.isClosed(file) || (!isNamed && places.isPrivate(file))
  // A hit is a line with a path; `grep` follows it with the matching lines.
  let isHidden = false
  const lines = output.split('\n')
  const kept = lines.filter((line) => {
    if (isAbsolute(line)) {
      const file = tool === 'grep' ? line.replace(/:$/, '') : line
      isHidden = isHit(file) || (tool === 'grep' && INSTRUCTION_FILE.test(basename(file)))
    }
    return !isHidden || line.startsWith('(Results')
  })
  if (kept.length === lines.length) return output
  if (!kept.some((line) => isAbsolute(line))) return NOTHING_FOUND
  const matches = kept.filter((line) => line.startsWith('  Line ')).length
  return kept.join('\n').replace(/^Found \d+/, `Found ${matches}`)
}
