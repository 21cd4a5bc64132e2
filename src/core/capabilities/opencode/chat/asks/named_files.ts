import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { resolve } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { followLinks } from '../../common/path/places.ts'
import { isSameOrInsidePath } from '../../../../../base/node/path_inside.ts'

/** Nobody reads more, and a page would stand still over it. */
const MAX_SHOWN_BYTES = 200_000

/** Only a part of it may be in quotes. */
const WORD = /(?:"[^"]*"|'[^']*'|\\.|[^\s"'`;|&<>()=])+/gs

/**
 * Each text file of the workspace that the command names, below its path. The agent writes there unasked, so whoever
 * allows the command must see what it may run. `folder` is where it begins.
 */
export async function showNamedFiles(command: string, folder: string, workspace: string): Promise<string[]> {
  const paths = new Set<string>()
  const start = followLinks(folder)
  let place = start
  let before = ''
  for (const [word] of command.matchAll(WORD)) {
    if (before === 'cd' && word.startsWith('-')) continue
    const name = word.replace(/(["'])(.*?)\1/gs, '$2').replace(/^~(?=\/)/, homedir())
    // On Windows a backslash stands between two folders, elsewhere before a blank.
    // What is quoted may be a command, too: sh -c "sh a.sh".
    for (const spelling of [name, name.replace(/\\(.)/gs, '$1'), ...name.split(/[\s"'`;|&<>()=]+/)])
      for (const from of [start, place]) paths.add(resolve(from, spelling))
    if (before === 'cd') place = resolve(place, name)
    before = name
  }
  const roots = [workspace, followLinks(workspace)]
  const own = [...paths].filter((path) => roots.some((root) => isSameOrInsidePath(path, root)))
  return (await Promise.all(own.map(showTextFile))).flat()
}

async function showTextFile(path: string): Promise<string[]> {
  // Most words name no file, and some are too long for a name.
  const status = await stat(path, { throwIfNoEntry: false }).catch(() => undefined)
  if (!status?.isFile()) return []
  try {
    const bytes = await buffer(createReadStream(path, { end: MAX_SHOWN_BYTES - 1 }))
    const text = new TextDecoder('utf-8', { fatal: true }).decode(bytes, { stream: true })
    const rest = status.size - bytes.length
    return [`${path}\n${text.replace(/\n$/, '')}${rest > 0 ? `\n〔后面还有 ${rest} 字节没有显示〕` : ''}`]
  } catch {
    return [] // no text
  }
}
