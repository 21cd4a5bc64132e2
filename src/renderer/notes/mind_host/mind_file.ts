import { isMindMapNode, type MindMapNode } from '../../mind/data/mind_map_node.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { downloadObject } from '../cloud_pictures.ts'
import { notePicturePath } from '../note_resources.ts'

/** A map among a note's files, fetched from the cloud when it is not here; none for an empty file. Throws otherwise. */
export async function readMindFile(noteId: string, name: string): Promise<MindMapNode | undefined> {
  const path = await findFile(noteId, name)
  const json = await shell.readFile(path)
  // The bridge gives an empty text for a file that it could not read.
  if (!json && shell.statSync(path).size) throw new Error('the file could not be read')
  return parseMindData(json)
}

export function parseMindData(json: string): MindMapNode | undefined {
  if (['', '{}'].includes(json.trim())) return undefined
  let tree: unknown
  try {
    tree = JSON.parse(json)
  } catch {
    // The parser's own message quotes the note's text; the error below says enough.
  }
  if (!isMindMapNode(tree)) throw new Error('the file holds no mind map')
  return tree
}

async function findFile(noteId: string, name: string): Promise<string> {
  const known = notePicturePath(noteId, name)
  if (!known) throw new Error('the name of the map is no file name')
  if (shell.existsSync(known)) return known
  // A note that has just got its cloud id has moved to that id's folder.
  const path = notePicturePath((await coreApi.getRealId(noteId)).data?.noteId ?? noteId, name)
  if (shell.existsSync(path)) return path
  await downloadObject('attachment', name, path)
  shell.logger.info('没有获取到思维导图数据，前端重新下载', path)
  return path
}
