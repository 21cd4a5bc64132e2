/**
 * The agent server keeps everything in its serve root. When it cannot start in one (a damaged database, a failed
 * migration), the next is tried, and the one that worked is remembered.
 */
import { randomBytes, randomInt } from 'node:crypto'
import { dirname, join } from 'node:path'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { readJsonFile, writeJsonFile } from '../json_file.ts'
import { trimText } from '../text_utils.ts'
import { resolveOpenVidiPath, resolveOpencodeRuntimeRoot } from './strivo_paths.ts'

const FIXED_OPENCODE_SERVE_RUNTIME_NAMES = [
  'vidi',
  'meadow',
  'harbor',
  'lantern',
  'pebble',
  'maple',
  'orbit',
  'silver',
  'valley',
  'summit',
]
const GENERATED_NAMES_KEPT = 5

export interface ServeRootCandidate {
  readonly name: string
  readonly root: string
  readonly source: 'active' | 'fixed' | 'generated' | 'provided'
}

interface ServeRootFailure {
  readonly reason: string
  readonly exitCode: number | null
  readonly stdoutTail: string
  readonly stderrTail: string
}

export const resolveOpencodeServeRuntimeStatePath = (): string => resolveOpenVidiPath('runtime-root-state.json')

export const readOpencodeServeRuntimeState = async (): Promise<Record<string, unknown>> =>
  fieldsOf(await readJsonFile(resolveOpencodeServeRuntimeStatePath(), {}))

/** In the order in which they are tried; the last one is always new. */
export async function buildOpencodeServeRuntimeCandidates(runtimeRoot = resolveOpencodeRuntimeRoot()) {
  const base = trimText(process.env.OPENCODE_SERVE_RUNTIME_BASE_ROOT, 1200) || dirname(runtimeRoot)
  const state = await readOpencodeServeRuntimeState()
  const candidates = new Map<string, ServeRootCandidate>()
  const add = (name: string, source: ServeRootCandidate['source']) => {
    if (!candidates.has(name)) candidates.set(name, { name, root: join(base, name), source })
  }
  const active = trimText(state.activeRuntimeName, 80)
  if (isBareName(active)) add(active, 'active')
  for (const name of FIXED_OPENCODE_SERVE_RUNTIME_NAMES) add(name, 'fixed')
  for (const name of cleanGeneratedNames(state.generatedRuntimeNames)) add(name, 'generated')
  const known = candidates.size
  while (candidates.size === known) add(generateName(), 'generated')
  return [...candidates.values()]
}

export async function persistOpencodeServeRuntimeSuccess({ name, root, source }: ServeRootCandidate): Promise<void> {
  if (source === 'provided') return
  const state = await readOpencodeServeRuntimeState()
  const generated = [...cleanGeneratedNames(state.generatedRuntimeNames), ...(source === 'generated' ? [name] : [])]
  await writeState({ ...state, activeRuntimeName: name, activeRuntimeRoot: root, generatedRuntimeNames: generated })
}

/** Only the latest failure is kept; the log has the others. */
export async function persistOpencodeServeRuntimeFailure(candidate: ServeRootCandidate, failure: ServeRootFailure) {
  const lastFailure = { ...candidate, ...failure, failedAt: Date.now() }
  await writeState({ ...(await readOpencodeServeRuntimeState()), lastFailure })
}

function writeState(state: Record<string, unknown>): Promise<void> {
  return writeJsonFile(resolveOpencodeServeRuntimeStatePath(), {
    ...state,
    generatedRuntimeNames: cleanGeneratedNames(state.generatedRuntimeNames),
    fixedRuntimeNames: FIXED_OPENCODE_SERVE_RUNTIME_NAMES,
    updatedAt: Date.now(),
  })
}

function cleanGeneratedNames(list: unknown): string[] {
  const names = Array.isArray(list) ? list.map((name) => trimText(name, 80)) : []
  return [...new Set(names.filter((name) => /^[a-z][a-z\d]{7}$/.test(name)))].slice(-GENERATED_NAMES_KEPT)
}

const generateName = (): string => String.fromCharCode(97 + randomInt(26)) + randomBytes(4).toString('hex').slice(0, 7)
