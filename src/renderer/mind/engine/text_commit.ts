import { setGeneralization } from '../data/generalization.ts'
import type { NodeData } from '../data/mind_map_node.ts'
import type { DrawnNode } from './drawn_node.ts'

export const NO_IMAGE = (): NodeData => ({
  image: '',
  imageTitle: '',
  imageSize: { width: 0, height: 0, custom: false },
})

/**
 * The fields that an edit writes, or none when it changes nothing. Handwriting stays, or comes back, as long as the
 * text is empty or the one that was recognised from it.
 */
export function fieldsAfterEdit(node: DrawnNode, text: string): NodeData | undefined {
  const { data, _lastImageData: setAside } = node
  const keepsHandwriting = !text || text === data._oldText
  if (node.isShowImage()) return keepsHandwriting ? undefined : { ...NO_IMAGE(), text, _showType: 1 }
  if (keepsHandwriting && setAside) {
    const imageSize = { width: setAside.width, height: setAside.height, custom: false }
    return { image: setAside.baseUrl, imageTitle: '', imageSize, text: '', _showType: 0 }
  }
  if (data.image && data._showType === undefined) return { text }
  return keepsHandwriting && data.image ? { text: '', _showType: 0 } : { text, _showType: 1 }
}

/** A summary's text is kept by its branch. `dataOf` finds the fields of a node, which may be those of a copy. */
export function writeFields(
  node: DrawnNode,
  fields: NodeData,
  dataOf: (owner: DrawnNode) => NodeData | undefined = ({ data }) => data,
): void {
  const owner = node.isGeneralization ? node.parent : node
  const data = owner && dataOf(owner)
  if (!data) return
  if (!node.isGeneralization) Object.assign(data, fields)
  else if (fields.text !== undefined) setGeneralization(data, fields.text)
}
