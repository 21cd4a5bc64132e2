import { basename, join } from 'node:path'
import type { SelftestScreenshot, SelftestWindowSummary } from '../../base/selftest.ts'
import { writeWholeFile } from '../../base/node/whole_file.ts'
import { normalizeInputText, type Params } from './values.ts'

/** Describes a PNG, and keeps it in the folder of screenshots when asked. */
export async function serializeScreenshot(
  target: SelftestWindowSummary,
  image: Buffer,
  folder: string,
  { persist, fileName, includeDataUrl }: Params,
): Promise<SelftestScreenshot> {
  // the picture's size stands at the same place in every PNG
  const [width, height] = [image.readUInt32BE(16), image.readUInt32BE(20)]
  const screenshot = { timestamp: Date.now(), target, width, height, byteLength: image.length }
  const filePath = persist === true ? join(folder, fileNameOf(target, normalizeInputText(fileName))) : undefined
  if (filePath) await writeWholeFile(filePath, image)
  return {
    ...screenshot,
    ...(filePath && { filePath }),
    ...(includeDataUrl === true && { dataUrl: `data:image/png;base64,${image.toString('base64')}` }),
  }
}

/** A name that was asked for stays inside the folder, whatever path it holds. */
function fileNameOf(target: SelftestWindowSummary, fileName: string): string {
  const name = basename(fileName.trim().replaceAll('\\', '/'))
  const isUsable = !['', '.', '..'].includes(name) && !name.includes('\0')
  return isUsable ? name : buildScreenshotFileName(target)
}

export function buildScreenshotFileName({ name, id }: Pick<SelftestWindowSummary, 'name' | 'id'>): string {
  const kind = name.replace(/[^\w-]+/g, '_') || 'window'
  return `${Date.now()}-${kind}-${id}.png`
}
