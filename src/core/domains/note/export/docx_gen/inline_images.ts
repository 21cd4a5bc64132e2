import type { ImageNode, WordJsonNode } from './word_json.ts'

/** Pictures that stand side by side become one row of this width; a single one stays as it is. */
export function normalizeInlineImages(images: readonly ImageNode[], maxWidth: number, align?: string): WordJsonNode[] {
  const layout = align ? { align } : {}
  if (images.length < 2) return images.map((image) => ({ ...image, ...layout }))
  return [
    {
      type: 'inline-image-table',
      images: resizeInlineImageGroup(images, maxWidth),
      tableWidth: maxWidth,
      ...layout,
    },
  ]
}

/** Gives the pictures one common height at which they fit beside each other. */
export function resizeInlineImageGroup(images: readonly ImageNode[], maxWidth: number): ImageNode[] {
  const lowest = Math.max(1, Math.min(...images.map(({ cy }) => cy)))
  const total = images.reduce((sum, { cx, cy }) => sum + (lowest * cx) / cy, 0)
  const height = Math.max(1, Math.round(total > maxWidth ? (lowest * maxWidth) / total : lowest))
  return images.map((image) => ({
    ...image,
    cx: Math.max(1, Math.min(image.cx, Math.round((height * image.cx) / image.cy))),
    cy: height,
  }))
}
