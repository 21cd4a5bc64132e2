import { existsSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { errorMessage } from '../../../../base/error_message.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { getUrlParamsString } from '../../../../base/utils/string_utils.ts'
import { imageOverlayPngBuffer } from '../../../platform/images/image_utils.ts'

interface ComposerFolders {
  /** Holds the note's resources. */
  readonly resPath: string
  /** The install root. */
  readonly ctxPath: string
  readonly tempDirectory: string
}

/** Lays the handwriting of a recording over the paper that the notebook shows below it. For one export. */
export class RecordHandwriteExportComposer {
  private readonly resPath: string
  private readonly ctxPath: string
  private readonly tempDirectory: string
  private readonly pages = new Map<string, Promise<Buffer>>()

  constructor({ resPath, ctxPath, tempDirectory }: ComposerFolders) {
    this.resPath = resPath
    this.ctxPath = ctxPath
    this.tempDirectory = tempDirectory
  }

  resolveBackgroundPath(): string {
    const found = BACKGROUNDS.map((path) => join(this.ctxPath, path)).find(existsSync)
    if (!found) throw new Error('记录笔记手写底纹资源缺失')
    return found
  }

  /** The page's picture; `reference` is its stored name, or an address that carries it. */
  async resolveForegroundPath(reference: unknown): Promise<string> {
    const text = typeof reference === 'string' ? reference.trim() : ''
    const name = text.includes('http') ? getUrlParamsString(text, 'fileid') : text
    if (!name) throw new Error('记录笔记手写图片路径缺失')
    const path = isBareName(name) ? join(this.resPath, name) : ''
    if (!path || !(await stat(path).catch(() => undefined))?.isFile()) throw new Error(`记录笔记手写图片缺失：${name}`)
    return path
  }

  async getPngBuffer(reference: unknown): Promise<Buffer> {
    const path = await this.resolveForegroundPath(reference)
    const page = this.pages.get(path) ?? imageOverlayPngBuffer(this.resolveBackgroundPath(), path, this.tempDirectory)
    this.pages.set(path, page)
    try {
      return await page
    } catch (cause) {
      this.pages.delete(path) // the next call tries again
      throw new Error(`记录笔记手写底纹合成失败：${errorMessage(cause)}`, { cause })
    }
  }

  async getPngDataUri(reference: unknown): Promise<string> {
    return `data:image/png;base64,${(await this.getPngBuffer(reference)).toString('base64')}`
  }
}

const BACKGROUNDS = ['platform/tpl/export/record-bg.png', 'src/renderer/static/images/record-bg.png']
