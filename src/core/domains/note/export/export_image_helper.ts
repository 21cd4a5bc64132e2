import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { BaseExportHelper, type ExportedNote } from './base_export_helper.ts'
import { TextFiles } from './note_resources.ts'
import { complex2Html } from './printed_pages/complex_page.ts'
import { getEditorStyle } from './printed_pages/editor_style.ts'
import { fillTemplate, writePrintedPage } from './printed_pages/page_template.ts'
import { recordPicture } from './printed_pages/record_page.ts'
import { picturedHtml } from './printed_pages/rich_page.ts'

const MIND_MAP = 'mind_map.json'

/** What the main process's print-image page draws and writes; it also says how that went. */
abstract class DrawnExportHelper extends BaseExportHelper {
  /** What was handed over is drawn all the same. */
  cancel(): void {
    this.emitter.emit('cancel', this.noteId)
  }

  protected run(): Promise<void> {
    return inNoteQueue(this.noteId, async () => this.draw(await this.load(false, '')))
  }

  protected abstract draw(exported: ExportedNote): Promise<void> | void

  protected mind({ note }: ExportedNote, type: 'mind2png' | 'mind2md'): void {
    const { noteId, filepath, resPath } = this
    const name = fieldsOf(fieldsOf(note.content)['src'])[MIND_MAP]
    const jsonPath = isBareName(name) ? join(resPath, name) : ''
    if (!jsonPath || !existsSync(jsonPath)) throw new Error('解析笔记异常')
    ipcServer.send('print_to_image', { jsonPath, type, noteId, filepath })
  }
}

/** A note as one long picture. */
export class ExportImageHelper extends DrawnExportHelper {
  protected async draw(exported: ExportedNote): Promise<void> {
    const { resPath, tempDirectory, params } = this
    const { ctxPath } = UserContext.getInstance()
    const { type, content, html, attachments, extContent } = exported.note
    const title = exported.prop.noteName ?? ''
    const texts = new TextFiles(resPath)
    switch (type) {
      case NOTE_TYPE.RICH: {
        const missing = join(ctxPath, 'platform', 'tray', 'image.png')
        const text = picturedHtml(html, { resPath, attachments, missing })
        return this.doPrintToImage(text, { extraCss: await getEditorStyle(extContent) })
      }
      case NOTE_TYPE.COMPLEX: {
        const page = await fillTemplate('complex', { title, content: await complex2Html(content, resPath, texts) })
        return this.doPrintToImage(page, { missingTexts: texts.missing.size })
      }
      case NOTE_TYPE.RECORD: {
        const record = await recordPicture({ content, resPath, texts, ctxPath, tempDirectory, params })
        return this.doPrintToImage(
          await fillTemplate('record', { title, content: record, date: '', outline: '', aigcDisclaimer: '' }),
          { missingTexts: texts.missing.size },
        )
      }
      case NOTE_TYPE.MIND:
        return this.mind(exported, 'mind2png')
      default:
        throw new Error('这类笔记不能导出为图片')
    }
  }

  private async doPrintToImage(
    html: string,
    extra: { readonly extraCss?: string; readonly missingTexts?: number },
  ): Promise<void> {
    const { noteId, filepath, resPath, params } = this
    const htmlPath = await writePrintedPage(html, 'export', resPath)
    const loadsWebPictures = params.loadsWebPictures === true
    ipcServer.send('print_to_image', { htmlPath, loadsWebPictures, noteId, filepath, ...extra })
  }
}

/** A mind map as Markdown. */
export class ExportMindHelper extends DrawnExportHelper {
  protected draw(exported: ExportedNote): void {
    if (exported.note.type !== NOTE_TYPE.MIND) throw new Error('只有思维导图可以导出为 Markdown')
    this.mind(exported, 'mind2md')
  }
}
