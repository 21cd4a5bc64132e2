/** What can be saved of a list of records whose file is damaged. Unsent changes exist nowhere else. */
import { readFile, readdir } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { LOG_WRN } from '../logging/core_log.ts'

interface SalvageOptions {
  /** The text of the file's bytes, as far as they go. */
  readonly textOf?: (bytes: Buffer) => string
  /** A file that was set aside before this time is outdated. */
  readonly since?: number
}

/**
 * The whole records of the file that was last set aside as damaged. That may have been at an earlier start, which found
 * no room on the disk for a new file.
 */
export async function salvageRecords<T>(
  path: string,
  { textOf = String, since = 0 }: SalvageOptions = {},
): Promise<T[]> {
  const prefix = `${basename(path)}.damaged-`
  const names = (await readdir(dirname(path)).catch(() => [])).filter((name) => name.startsWith(prefix))
  const latest = names.toSorted().at(-1)
  if (!latest || Number(latest.slice(prefix.length)) < Math.floor(since)) return []
  const records = [...wholeRecords<T>(textOf(await readFile(join(dirname(path), latest))))]
  LOG_WRN(`[store] records saved from ${latest}: ${records.length}`)
  return records
}

/** The records of `{"list": [...]}` up to the first damaged one. */
function* wholeRecords<T>(text: string): Generator<T> {
  const list = /"list":\s*\[/.exec(text)
  if (!list) return
  let [start, depth, isInString] = [0, 0, false]
  for (let at = list.index + list[0].length; at < text.length; at++) {
    const character = text[at]
    if (isInString && character === '\\') at++
    else if (character === '"') isInString = !isInString
    else if (isInString) continue
    else if (character === ']' && depth === 0) return
    else if (character === '{' && depth++ === 0) start = at
    else if (character === '}' && --depth === 0) {
      try {
        yield JSON.parse(text.slice(start, at + 1)) as T
      } catch {
        return // what follows a damaged record cannot be told from its remains
      }
    }
  }
}
