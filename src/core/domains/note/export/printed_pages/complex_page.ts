import { type ComplexBlockView, formatComplexNote } from '../../../../../base/format-complex-note.ts'
import { Pictures } from '../docx_gen/pictures.ts'
import type { TextFiles } from '../note_resources.ts'

/** A handwritten note from top to bottom: pictures of the writing, and the texts that stand between them. */
export async function complex2Html(content: unknown, resPath: string, texts: TextFiles): Promise<string> {
  const pictures = new Pictures(resPath)
  const pages: string[] = []
  for (const { blocks } of formatComplexNote(content).pages) {
    const parts: string[] = []
    for (const block of blocks) parts.push(await blockHtml(block, pictures, texts))
    pages.push(`<div class="transfer-wrap">${parts.join('')}</div>`)
  }
  return pages.join('')
}

async function blockHtml(block: ComplexBlockView, pictures: Pictures, texts: TextFiles): Promise<string> {
  const { _write, _text, _image, _title } = block
  if (_text) {
    const text = await texts.read(_text.text)
    return text ? `<p class="notes"> ${text} </p>` : ''
  }
  if (_title) return pictureBox(pictures, [_title.image], 'complex-image-title')
  if (!_image) return pictureBox(pictures, [_write?.image])
  const merged = `${_image.writeImage}merge.png`
  return pictureBox(pictures, pictures.pathOf(merged) ? [merged] : [_image.image, _image.writeImage])
}

function pictureBox(pictures: Pictures, names: readonly unknown[], kind = ''): string {
  const images = names
    .filter(Boolean)
    .map((name) => `<img class="img-warp ${kind}" src="${pictures.addressOf(name)}" alt="">`)
  return images.length ? `<div class="transfer-box">${images.join('')}</div>` : ''
}
