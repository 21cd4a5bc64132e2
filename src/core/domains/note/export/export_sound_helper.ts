import { removeLeftover, renameWhenFree } from '../../../../base/node/whole_file.ts'
import { createReadStream, createWriteStream, existsSync } from 'node:fs'
import { mkdir, stat } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { fileTitle, freeName } from '../../../../base/utils/free_name.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import type { ConversionProgress } from '../../../platform/media/ffmpeg_progress.ts'
import { opus2MP3 } from '../../../platform/media/opus_to_mp3.ts'
import { BaseExportHelper } from './base_export_helper.ts'
import { soundFilesOf } from './sound_files.ts'

interface Conversion {
  readonly source: string
  readonly target: string
  readonly signal: AbortSignal
  readonly onProgress: (progress: ConversionProgress) => void
}

/** A note's recordings as files of their own. A handwritten note has one for each place where it was recorded. */
abstract class ExportSoundHelper extends BaseExportHelper {
  private readonly stopped = new AbortController()

  /** What is complete stays. */
  cancel(): void {
    this.stopped.abort()
  }

  /** Makes the file at `target`, which nobody else uses. */
  protected abstract convert(conversion: Conversion): Promise<void>

  protected async run(): Promise<void> {
    const { prop, note } = await this.load(false, '')
    const names = soundFilesOf(note)
    const isFolder = note.type === NOTE_TYPE.COMPLEX
    const written: string[] = []
    for (const [place, name] of names.entries()) {
      // the note's folder moves when the note is first uploaded
      const source = isBareName(name) ? join(this.resPath, name) : ''
      if (!source || !existsSync(source)) throw new Error('原始音频文件不存在')
      const target = isFolder ? await this.numbered(prop.noteName ?? '', place + 1) : this.filepath
      await this.write(source, target, { current: place + 1, total: names.length })
      written.push(target)
    }
    this.emitter.emit('success', written[0] ?? this.filepath, this.noteId)
  }

  /** The file takes its place once it is complete. */
  private async write(source: string, target: string, part: { current: number; total: number }): Promise<void> {
    const { noteId } = this
    const extension = extname(target)
    const unfinished = `${target.slice(0, target.length - extension.length)}.${Date.now()}.part${extension}`
    try {
      await this.convert({
        source,
        target: unfinished,
        signal: this.stopped.signal,
        onProgress: (progress) => this.emitter.emit('progress', { filepath: target, noteId, ...progress, ...part }),
      })
      this.stopped.signal.throwIfAborted()
      await renameWhenFree(unfinished, target)
    } catch (cause) {
      LOG_ERR(`[export_helper] no sound file noteId=${noteId}`, target, cause)
      await removeLeftover(unfinished)
      throw new Error('导出异常', { cause })
    }
  }

  private async numbered(title: string, place: number): Promise<string> {
    const folder = dirname(this.filepath)
    await mkdir(folder, { recursive: true })
    const isTaken = (name: string) => existsSync(join(folder, name))
    return join(folder, freeName(`${fileTitle(title)}-${place}`, extname(this.filepath), isTaken))
  }
}

export class ExportMP3Helper extends ExportSoundHelper {
  protected convert({ source, target, ...options }: Conversion): Promise<void> {
    return opus2MP3(source, target, options)
  }
}

/** Copies the recordings as they are. */
export class ExportOpusHelper extends ExportSoundHelper {
  protected async convert({ source, target, signal, onProgress }: Conversion): Promise<void> {
    const { size: dur } = await stat(source)
    const counted = async function* (chunks: AsyncIterable<Buffer>) {
      let time = 0
      for await (const chunk of chunks) {
        yield chunk
        onProgress({ dur, time: (time += chunk.length) })
      }
    }
    const input = createReadStream(source, { highWaterMark: CHUNK_BYTES })
    await pipeline(input, counted, createWriteStream(target), { signal })
  }
}

const CHUNK_BYTES = 1 << 20
