import { isBareName } from './outside_names.ts'
import { addressPath } from './utils/path_text.ts'

/**
 * True when an address or path names a file among the resources of a note whose folder lies beside that of the given
 * one (`…/<note>/res`). Pages copy such files when a picture is pasted, and what is pasted comes from anywhere.
 */
export function isNoteResource(address: string, resPath: string): boolean {
  const path = addressPath(address)?.split('/')
  const own = addressPath(resPath)?.split('/')
  if (!path || !own || own.length < 3 || path.length !== own.length + 1) return false
  const [note, folder, name] = path.slice(-3)
  const isBeside = own.slice(0, -2).every((part, index) => path[index] === part)
  return isBeside && folder === 'res' && own.at(-1) === 'res' && isBareName(note) && isBareName(name)
}
