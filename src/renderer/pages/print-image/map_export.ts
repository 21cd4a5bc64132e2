import type { ImagePrint } from '../../../base/note_export/print_jobs.ts'
import { createEngine } from '../../mind/create_engine.ts'
import { isMindMapNode, type MindMapNode } from '../../mind/data/mind_map_node.ts'

export class UnreadableMapError extends Error {}

/** Writes the stored map as a picture or as Markdown. */
export async function exportMap(job: Extract<ImagePrint, { jsonPath: string }>, el: HTMLElement): Promise<void> {
  const { filepath, type } = job
  const tree = await readMap(job.jsonPath)
  const { mindMap, operations } = createEngine({ el, data: [], theme: 'color', deviceType: 'electron' })
  await mindMap.loadFonts()
  operations.setData(tree)
  if (type === 'mind2md')
    return shell.writeImgBufferSync(filepath, new TextEncoder().encode(operations.getMarkDownSync()))
  const { code, msg } = await shell.writeImgSync(filepath, await operations.getImgSync())
  if (code !== 1) throw new Error(msg)
}

async function readMap(path: string): Promise<MindMapNode> {
  try {
    const tree: unknown = JSON.parse(String(await shell.readFile(path)))
    if (isMindMapNode(tree)) return tree
  } catch (error) {
    throw new UnreadableMapError('the map cannot be read', { cause: error })
  }
  throw new UnreadableMapError('the file holds no map')
}
