import { type ComplexBlockView, formatComplexNote } from '../../../../../base/format-complex-note.ts'
import { trimHtml } from '../../../../../base/utils/string_utils.ts'
import { imageOverlayPngBuffer } from '../../../../platform/images/image_utils.ts'
import { type Pictures, wordPicture } from './pictures.ts'
import { richHtml2WordJson } from './rich_html.ts'
import type { WordTask } from './word_document.ts'
import type { ImageNode, WordJsonNode } from './word_json.ts'

/** The blocks of a handwritten note from top to bottom: pictures, and the texts that stand between them. */
export async function complexNote({ note, texts, pictures, tempDirectory }: WordTask): Promise<WordJsonNode[]> {
  const nodes: WordJsonNode[] = []
  for (const block of formatComplexNote(note.content).pages.flatMap((page) => page.blocks)) {
    if (block._text) nodes.push(...(await recognisedText(await texts.read(block._text.text))))
    const picture = await pictureOf(block, pictures, tempDirectory)
    if (picture) nodes.push({ ...picture, align: 'center' })
  }
  return nodes
}

async function pictureOf(
  block: ComplexBlockView,
  pictures: Pictures,
  tempDirectory: string,
): Promise<ImageNode | undefined> {
  if (block._title) {
    const title = await pictures.read(block._title.image)
    return title && { ...title, hasOutline: true }
  }
  if (!block._image) return pictures.read(block._write?.image)
  const { image, writeImage } = block._image
  const [background, ink] = [pictures.pathOf(image), pictures.pathOf(writeImage)]
  if (background && ink) return wordPicture(await imageOverlayPngBuffer(background, ink, tempDirectory))
  const found = [await pictures.read(image), await pictures.read(writeImage)]
  return found.find(Boolean)
}

function recognisedText(html: string): Promise<WordJsonNode[]> {
  return richHtml2WordJson(trimHtml(html), {
    picture: async () => undefined,
    base: { font_face: 'Microsoft YaHei', font_size: 12 },
    pointsPerPixel: 72 / 96,
  })
}
