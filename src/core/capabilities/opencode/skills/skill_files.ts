/**
 * The files that describe skills. They are looked at before every turn, so the calls are synchronous, which is several
 * times faster for hundreds of small folders, and the walk gives the event loop a turn now and then.
 */
import { type Dirent, readdirSync, statSync } from 'node:fs'
import { sep } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'

export const SKILL_DOCUMENT_NAME = 'SKILL.md'
const SKILL_SIGNATURE_FILE_NAMES = [SKILL_DOCUMENT_NAME, 'openai.yaml']
/** How many folders deep a skill may lie. Its agent file stands in a folder of its own. */
const MAX_SKILL_DEPTH = 9
const AGENT_FOLDER = 'agents'
const WALK_SLICE_MS = 15

/** Every describing file below the folder. Skips links. */
export async function findSkillFiles(root: string): Promise<string[]> {
  const files: string[] = []
  const folders = [{ path: root, depth: 0 }]
  const pause = timeSlices()
  for (const { path, depth } of folders) {
    for (const entry of entriesOf(path)) {
      const child = path + sep + entry.name
      const isSearched = depth < MAX_SKILL_DEPTH || (depth === MAX_SKILL_DEPTH && entry.name === AGENT_FOLDER)
      if (entry.isDirectory() && isSearched) folders.push({ path: child, depth: depth + 1 })
      else if (entry.isFile() && SKILL_SIGNATURE_FILE_NAMES.includes(entry.name)) files.push(child)
    }
    await pause()
  }
  return files
}

/** Awaited between synchronous steps, the function gives the event loop a turn when a slice of time is used up. */
export function timeSlices(): () => Promise<void> {
  let sliceEnd = performance.now() + WALK_SLICE_MS
  return async () => {
    if (performance.now() < sliceEnd) return
    await nextTurn()
    sliceEnd = performance.now() + WALK_SLICE_MS
  }
}

/** A text that changes when the file does. */
export function fileStamp(path: string): string {
  try {
    const stats = statSync(path, { throwIfNoEntry: false })
    return stats ? `${path}:${stats.mtimeMs}:${stats.size}` : `${path}:missing`
  } catch {
    return `${path}:missing`
  }
}

export function entriesOf(folder: string): Dirent[] {
  try {
    return readdirSync(folder, { withFileTypes: true })
  } catch {
    return [] // most skill roots do not exist, and an unreadable folder holds no usable skill
  }
}
