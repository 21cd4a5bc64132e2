/** Pictures in the HTML of rich notes: each `img` names its file in the note's `res` in `data-mce-jmq-id`. */

import { fileAddress } from '../../../../base/utils/path_text.ts'

const IMAGE_ON_ONE_LINE = /<img[^>\n]*>/gi
const IMAGE = /<img[\s\S]*?(?:\/>|>)/gi
const STORED_NAME = /data-mce-jmq-id\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+))/i
const SOURCE = /(\s)src\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/i

/** The stored names in the order of the text, duplicates kept. */
export function getImageFromHtml(html = ''): string[] {
  return (html.replaceAll('\\"', '"').match(IMAGE) ?? []).flatMap((image) => storedName(image) || [])
}

/** Points every picture at its file; pictures without a stored name stay as they are. */
export function pointImagesAt(html: string, pathOf: (name: string) => string | undefined): string {
  return html.replace(IMAGE_ON_ONE_LINE, (image) => {
    const name = storedName(image)
    const path = name && pathOf(name)
    return path ? image.replace(SOURCE, (_source, space: string) => `${space}src="${fileAddress(path)}"`) : image
  })
}

function storedName(image: string): string | undefined {
  const match = STORED_NAME.exec(image)
  return match?.[1] ?? match?.[2] ?? match?.[3]
}
