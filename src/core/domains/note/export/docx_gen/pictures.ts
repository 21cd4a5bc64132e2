import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { imageSize } from 'image-size'
import type { ISize } from 'image-size/types/interface'
import type { RichAttachment } from '../../../../../base/model/note_model.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { fileAddress } from '../../../../../base/utils/path_text.ts'
import { imageCrop } from '../../../../platform/images/image_utils.ts'
import type { HtmlElement } from './html_tree.ts'
import type { ImageNode } from './word_json.ts'

/** A picture fills at most a page of these pixels. */
export const LARGEST_PICTURE = { width: 540, height: 920 }
const WORD_FORMATS: Readonly<Record<string, ImageNode['format']>> = { jpg: 'jpg', png: 'png', gif: 'gif' }
export const WHOLE = { translateX: 0, translateY: 0, widthPercent: 100, heightPercent: 100 }

/** What the web has answered, by address. */
export type WebPictures = ReadonlyMap<string, Uint8Array>

/** The pictures among a note's resources. */
export class Pictures {
  private readonly resPath: string
  private readonly attachments: readonly RichAttachment[]
  private readonly fromWeb: WebPictures
  readonly tempDirectory: string
  /** The names under which nothing was found. */
  readonly missing = new Set<unknown>()

  constructor(
    resPath: string,
    attachments: readonly RichAttachment[] = [],
    fromWeb: WebPictures = new Map(),
    tempDirectory = '',
  ) {
    this.resPath = resPath
    this.attachments = attachments
    this.fromWeb = fromWeb
    this.tempDirectory = tempDirectory
  }

  /** The picture that the editor shows; one from the cloud may still go by an earlier name. */
  ofImage = async ({ attributes }: HtmlElement): Promise<ImageNode | undefined> => {
    const id = attributes['data-mce-jmq-id'] || attributes['src']?.trim()
    const earlier = this.attachments.find(({ oldId }) => id && oldId === id)?.objectName
    return this.read(earlier && !this.pathOf(id) ? earlier : (id ?? 'a picture without an address'))
  }

  /** Empty when there is no such file. */
  pathOf(name: unknown): string {
    const path = this.resPath && isBareName(name) ? join(this.resPath, name) : ''
    return path && existsSync(path) ? path : ''
  }

  /** For a page that is printed. Whoever prints it counts the addresses that lead nowhere. */
  addressOf(name: unknown): string {
    const path = this.pathOf(name)
    return path ? fileAddress(path) : 'missing:'
  }

  /** Undefined for a name without a file. A file of the note that is no picture is a failure. */
  async read(name: unknown): Promise<ImageNode | undefined> {
    const path = this.pathOf(name)
    const data = path ? await readFile(path) : this.fromWeb.get(String(name))
    if (!data?.length) {
      if (name) this.missing.add(name)
      return undefined
    }
    try {
      const { type = '', orientation = 1 } = headOf(data)
      if (orientation === 1 && WORD_FORMATS[type]) return wordPicture(data)
      return await this.convert(path || (await this.stored(data)), type)
    } catch (cause) {
      if (!path) {
        this.missing.add(name)
        return undefined
      }
      throw new Error('无法获取图片尺寸', { cause: new Error(path, { cause }) }) // the path is for the log alone
    }
  }

  /** The picture upright, or a part of it. `type` is what it is now. */
  async convert(path: string, type: string, part = WHOLE): Promise<ImageNode> {
    const target = join(this.tempDirectory, `${randomUUID()}.${type === 'jpg' ? 'jpg' : 'png'}`)
    await imageCrop(path, target, part)
    return wordPicture(await readFile(target))
  }

  private async stored(data: Uint8Array): Promise<string> {
    const path = join(this.tempDirectory, randomUUID())
    await writeFile(path, data)
    return path
  }
}

/** Empty for a picture that only the picture library knows. */
function headOf(data: Uint8Array): Partial<ISize> {
  try {
    return imageSize(data)
  } catch {
    return {}
  }
}

/** Of one of the formats that Word knows. */
export function wordPicture(data: Uint8Array): ImageNode {
  const { type = '', ...size } = imageSize(data)
  const { w, h } = getScaledSize(size)
  return { type: 'image', data, format: WORD_FORMATS[type] ?? 'png', cx: w, cy: h }
}

/** Scaled down to fit, first by its width; fractions are kept. */
function getScaledSize({ width, height }: { readonly width: number; readonly height: number }): {
  w: number
  h: number
} {
  if (!width || !height) return { w: 0, h: 0 }
  const scale = Math.min(1, LARGEST_PICTURE.width / width, LARGEST_PICTURE.height / height)
  return { w: width * scale, h: height * scale }
}
