import { isRecord } from '../../../base/is_record.ts'
import { type NodeData } from '../data/mind_map_node.ts'
import type { MindMap } from '../engine/mind_map.ts'
import { PNG_PREFIX, trimHandwritingPicture } from '../engine/pictures.ts'
import { NO_IMAGE } from '../engine/text_commit.ts'

const withoutLineBreaks = (text: string) => text.replace(/[\r\n]/g, '')
const asText = (value: unknown) => (typeof value === 'string' ? withoutLineBreaks(value) : '')

/** Puts what was written on the notebook's panel into its node: the ink, or the text recognised from it. */
export async function applyHandwritingResult(json: string, mindMap: MindMap): Promise<void> {
  const result: unknown = JSON.parse(withoutLineBreaks(json))
  if (!isRecord(result)) throw new Error('a handwriting result is no object')
  const { renderer, view } = mindMap
  const node = renderer.findNodeByUid(asText(result.uid))
  if (!node) return
  const bitmap = asText(result.bmpBase64).replace(PNG_PREFIX, '')
  const picture = await trimHandwritingPicture(PNG_PREFIX + bitmap)
  if (renderer.findNodeByUid(node.uid) !== node) return

  const recognised = picture.isWhite ? '' : asText(result.text)
  const [width, height] = [Math.round(picture.width / devicePixelRatio), Math.round(picture.height / devicePixelRatio)]
  const shown: NodeData =
    result.showType === 0 && !picture.isWhite
      ? { image: picture.url, imageTitle: '', imageSize: { width, height, custom: false }, text: '' }
      : { ...(node.data.image ? NO_IMAGE() : {}), text: recognised }
  renderer.textEdit.hideEditTextBox()
  node._lastImageData = undefined
  mindMap.execCommand('SET_NODE_DATA', node, {
    ...shown,
    _showType: Number(result.showType),
    _bmpBase64: bitmap,
    _isAmplifyPw: result.isAmplifyPw,
    _oldText: recognised,
    expand: result.expand !== false,
  })
  view.reveal(node)
}
