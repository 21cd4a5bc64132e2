import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { readWholeFile } from '../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../base/outside_names.ts'

/** The texts among a note's resources, for one export. */
export class TextFiles {
  private readonly resPath: string
  /** The names under which nothing was found. */
  readonly missing = new Set<unknown>()

  constructor(resPath: string) {
    this.resPath = resPath
  }

  has(name: string): boolean {
    return !!this.resPath && isBareName(name) && existsSync(join(this.resPath, name))
  }

  /** Empty without a name, and for a file that is missing. */
  async read(name: unknown): Promise<string> {
    if (!name) return ''
    const bytes = this.resPath && isBareName(name) ? await readWholeFile(join(this.resPath, name)) : undefined
    if (!bytes) this.missing.add(name)
    return bytes?.toString('utf8') ?? ''
  }

  /** Undefined where `read` is empty. A file that cannot be read is a failure, with a message for the user. */
  async readJson(name: unknown): Promise<unknown> {
    const text = await this.read(name)
    try {
      return text ? JSON.parse(text) : undefined
    } catch (cause) {
      throw new Error('内容解析异常，请重新编辑', { cause })
    }
  }
}
