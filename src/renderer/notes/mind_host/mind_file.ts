import { isMindMapNode, type MindMapNode } from '../../mind/data/mind_map_node.ts'
import { readNoteText } from '../note_files.ts'

/** A map among a note's files, fetched from the cloud when it is not here; none for an empty file. Throws otherwise. */
export async function readMindFile(noteId: string, name: string): Promise<MindMapNode | undefined> {
  const json = await readNoteText(noteId, name)
  if (json === undefined) throw new Error('the file could not be had')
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
