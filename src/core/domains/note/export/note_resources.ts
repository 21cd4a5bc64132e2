import { join } from 'node:path'
import { readWholeFile } from '../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../base/outside_names.ts'

/** The text of a file among a note's resources; undefined when there is no such file, or it is empty. */
export async function readResource(resPath: string, name: unknown): Promise<string | undefined> {
  const bytes = resPath && isBareName(name) ? await readWholeFile(join(resPath, name)) : undefined
  return bytes && bytes.length > 0 ? bytes.toString('utf8') : undefined
}

/** What a JSON file among them holds. One that cannot be read is a failure, with a message for the user. */
export async function readJsonResource(resPath: string, name: unknown): Promise<unknown> {
  const text = await readResource(resPath, name)
  try {
    return text === undefined ? undefined : JSON.parse(text)
  } catch (cause) {
    throw new Error('内容解析异常，请重新编辑', { cause })
  }
}
