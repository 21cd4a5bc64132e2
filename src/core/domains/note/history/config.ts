import { readFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { writeWholeFile } from '../../../../base/node/whole_file.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

/** How many versions are kept, and for how long. */
export interface NoteHistoryPolicy {
  readonly retentionDays: number
  readonly maxVersionsPerNote: number
  readonly accountQuotaBytes: number
  /** A version asked for by hand so soon after the last one is that last one. */
  readonly manualCaptureCooldownMs: number
}

export const DEFAULT_NOTE_HISTORY_POLICY: NoteHistoryPolicy = Object.freeze({
  retentionDays: 30,
  maxVersionsPerNote: 50,
  accountQuotaBytes: 5 * 1024 ** 3,
  manualCaptureCooldownMs: 120_000,
})

/** The user's settings file; it lies beside the data of all accounts. */
export function getNoteHistoryPolicyConfigPath(): string {
  return join(policyRoot(), 'config', 'note_history_policy.json')
}

export function loadNoteHistoryPolicyConfig(): NoteHistoryPolicy {
  return mergeNoteHistoryPolicy(DEFAULT_NOTE_HISTORY_POLICY, readStoredNoteHistoryPolicy())
}

/** Gives the whole policy as written. */
export async function saveNoteHistoryPolicyConfig(changes: Partial<NoteHistoryPolicy>): Promise<NoteHistoryPolicy> {
  const policy = mergeNoteHistoryPolicy(loadNoteHistoryPolicyConfig(), changes)
  const path = getNoteHistoryPolicyConfigPath()
  await mkdir(dirname(path), { recursive: true })
  await writeWholeFile(path, JSON.stringify(policy, null, 2))
  return policy
}

/** Whatever is no whole number above 0 takes its default. */
export function normalizeNoteHistoryPolicy(record: Readonly<Record<string, unknown>>): NoteHistoryPolicy {
  return eachField((name) => {
    const value = record[name]
    return Number.isSafeInteger(value) && Number(value) > 0 ? Number(value) : DEFAULT_NOTE_HISTORY_POLICY[name]
  })
}

function mergeNoteHistoryPolicy(base: NoteHistoryPolicy, override: Readonly<Record<string, unknown>>) {
  return normalizeNoteHistoryPolicy(
    eachField((name) => {
      const value = override[name]
      return typeof value === 'number' ? value : base[name]
    }),
  )
}

function readStoredNoteHistoryPolicy(): Readonly<Record<string, unknown>> {
  try {
    const stored: unknown = JSON.parse(readFileSync(getNoteHistoryPolicyConfigPath(), 'utf8'))
    return typeof stored === 'object' && stored !== null ? (stored as Record<string, unknown>) : {}
  } catch {
    // Without settings that can be read the defaults hold.
    return {}
  }
}

const eachField = (valueOf: (name: keyof NoteHistoryPolicy) => number): NoteHistoryPolicy & Record<string, number> => ({
  retentionDays: valueOf('retentionDays'),
  maxVersionsPerNote: valueOf('maxVersionsPerNote'),
  accountQuotaBytes: valueOf('accountQuotaBytes'),
  manualCaptureCooldownMs: valueOf('manualCaptureCooldownMs'),
})

function policyRoot(): string {
  const { cachePath, appdata } = UserContext.getInstance()
  const data = cachePath.trim()
  if (data) {
    if (basename(dirname(data)) === 'data') return dirname(dirname(data))
    if (basename(data) === 'data') return dirname(data)
    if (basename(data) === 'strivo') return data
  }
  return join(appdata.trim() || process.env['APPDATA']?.trim() || homeData() || tmpdir(), 'strivo')
}

function homeData(): string {
  const home = process.env['HOME']?.trim() ?? homedir()
  return home && process.platform === 'darwin' ? join(home, 'Library', 'Application Support') : home
}
