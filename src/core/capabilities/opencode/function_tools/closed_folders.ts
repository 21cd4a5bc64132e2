/**
 * The server's own rules compare only the path that a tool is given. These checks also hold for what a search finds
 * below that path, and for a way through a link.
 */
import { realpathSync } from 'node:fs'
import { basename, dirname, isAbsolute, join, resolve, sep } from 'node:path'

const INSTRUCTION_FILE = /^(?:agents|claude|context)\.md$/i
const PATH_ARGUMENTS: Readonly<Record<string, string>> = {
  read: 'filePath',
  grep: 'path',
  glob: 'path',
  strivo_book_upload: 'source',
}
const NOTHING_FOUND = 'No files found'

export class ClosedFolders {
  private readonly folders: readonly string[]
  private readonly cwd: string

  constructor(folders: readonly string[], cwd: string) {
    this.cwd = cwd
    this.folders = folders.map((folder) => this.comparable(folder))
  }

  /** Throws the refusal that the model reads. */
  checkArguments(tool: string, args: Record<string, unknown>): void {
    const target = args[PATH_ARGUMENTS[tool] ?? '']
    if (typeof target === 'string' && this.contains(target.trim())) throw new Error(`禁止访问受保护的路径：${target}`)
  }

  /** The output of a search without its hits in closed folders; any other output as it is. */
  filterOutput(tool: string, output: string): string {
    if (tool !== 'grep' && tool !== 'glob') return output
    // A hit is a line with a path; `grep` follows it with the matching lines.
    let isHidden = false
    const lines = output.split('\n')
    const kept = lines.filter((line) => {
      if (isAbsolute(line)) {
        const file = tool === 'grep' ? line.replace(/:$/, '') : line
        isHidden = this.contains(file) || (tool === 'grep' && INSTRUCTION_FILE.test(basename(file)))
      }
      return !isHidden || line.startsWith('(Results')
    })
    if (kept.length === lines.length) return output
    if (!kept.some((line) => isAbsolute(line))) return NOTHING_FOUND
    const matches = kept.filter((line) => line.startsWith('  Line ')).length
    return kept.join('\n').replace(/^Found \d+/, `Found ${matches}`)
  }

  private contains(path: string): boolean {
    const real = this.comparable(path)
    return this.folders.some((folder) => real.startsWith(folder))
  }

  private comparable(path: string): string {
    const real = followLinks(resolve(this.cwd, path)) + sep
    return process.platform === 'linux' ? real : real.toLowerCase()
  }
}

function followLinks(path: string): string {
  try {
    return realpathSync(path)
  } catch {
    // It does not exist, but its folder may.
    return dirname(path) === path ? path : join(followLinks(dirname(path)), basename(path))
  }
}
