import { NOTE_TYPE } from '../../../../base/constants.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'
import { type MixtureNoteContent, PAGE_STATE, withUniquePageIds } from '../../../../base/model/mixture_note_model.ts'
import { parseMixtureExportModules } from '../../../../base/note_export/mixture_export_modules.ts'
import type { MixturePrint, PagePrint } from '../../../../base/note_export/print_jobs.ts'
import { filterHmTime, filterSlashTime } from '../../../../base/utils/time_utils.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { buildAigcMetadata, shouldMarkRecordExportAsAigc } from './aigc_label.ts'
import { BaseExportHelper, type ExportedNote } from './base_export_helper.ts'
import { TextFiles } from './note_resources.ts'
import { complex2Html } from './printed_pages/complex_page.ts'
import { getEditorStyle, reportStyle } from './printed_pages/editor_style.ts'
import { fillTemplate, writePrintedPage } from './printed_pages/page_template.ts'
import { recordJson2Html } from './printed_pages/record_page.ts'
import { printedHtml } from './printed_pages/rich_page.ts'
import { summaryHtml } from './printed_pages/summary_page.ts'
import { transcriptHtml } from './printed_pages/transcript_html.ts'
import { PARAGRAPH_RULES, transcriptParagraphs } from './transcript_paragraphs.ts'

const A4 = { width: 794, height: 1123 }
const MOST_WIDTH = 1200

/** A note, its AI summary or a report as a PDF. The main process prints it and says how that went. */
export class ExportPDFHelper extends BaseExportHelper {
  /** What was handed over is printed all the same. */
  cancel(): void {
    this.emitter.emit('cancel', this.noteId)
  }

  protected run(isAigc: boolean, modules: string): Promise<void> {
    return inNoteQueue(this.noteId, async () => {
      const exported = await this.load(isAigc, modules)
      switch (exported.note.type) {
        case NOTE_TYPE.RICH:
          return this.rich(exported)
        case NOTE_TYPE.COMPLEX:
          return this.complex(exported)
        case NOTE_TYPE.RECORD:
          return this.record(exported, modules)
        case NOTE_TYPE.MIXTURE:
          return this.mixture(exported, modules)
        case NOTE_TYPE.AIGC:
          return this.doPrintToPDF(
            exported,
            await fillTemplate('aigc', { title: titleOf(exported), content: summaryHtml(exported.note.content) }),
          )
        default:
          throw new Error('这类笔记不能导出为 PDF')
      }
    })
  }

  private async rich(exported: ExportedNote): Promise<void> {
    const { html, attachments, extContent } = exported.note
    const { resPath } = this
    const page = await fillTemplate('rich', {
      title: titleOf(exported),
      style: this.reportDate ? reportStyle() : await getEditorStyle(extContent),
      content: printedHtml(html, { resPath, attachments }),
    })
    return this.doPrintToPDF(exported, page)
  }

  private async complex(exported: ExportedNote): Promise<void> {
    const texts = new TextFiles(this.resPath)
    const content = await complex2Html(exported.note.content, this.resPath, texts)
    const page = await fillTemplate('complex', { title: titleOf(exported), content })
    return this.doPrintToPDF(exported, page, { missingTexts: texts.missing.size })
  }

  private async record(exported: ExportedNote, wanted: string): Promise<void> {
    const { content } = exported.note
    const { resPath, tempDirectory, params } = this
    const { ctxPath } = UserContext.getInstance()
    const texts = new TextFiles(resPath)
    const record = await recordJson2Html({ content, resPath, texts, ctxPath, tempDirectory, params }, wanted)
    const isAigc = shouldMarkRecordExportAsAigc(record.modules)
    const now = new Date()
    const page = await fillTemplate('record', {
      title: titleOf(exported),
      date: `${filterSlashTime(now)} ${filterHmTime(now)}`,
      outline: record.outline,
      content: record.content,
      aigcDisclaimer: isAigc ? '<div class="record-export-aigc-disclaimer">本文档中部分内容由AI生成</div>' : '',
    })
    const label = { noteType: NOTE_TYPE.RECORD, aigcMetadata: buildAigcMetadata(NOTE_TYPE.RECORD, content) } as const
    return this.doPrintToPDF(exported, page, { missingTexts: texts.missing.size, ...(isAigc && label) })
  }

  private async mixture(exported: ExportedNote, wanted: string): Promise<void> {
    const { noteId, filepath } = this
    const content = fieldsOf(exported.note.content) as unknown as Partial<MixtureNoteContent>
    const modules = parseMixtureExportModules(wanted)
    const { sourceWidth, editWidth, pages = [] } = content
    const shown = modules.includes('page')
      ? withUniquePageIds(pages).flatMap(({ id, pageState, hwCount }, index) =>
          pageState === PAGE_STATE.HIDDEN ? [] : { id, index, hwCount },
        )
      : []
    const extraHtmls: MixturePrint['extraHtmls'][number][] = []
    const texts = new TextFiles(this.resPath)
    if (modules.includes('audio')) {
      const width = Math.min(MOST_WIDTH, Math.max(1, Number(sourceWidth) || Number(editWidth) || A4.width))
      const pageSize = { width, height: Math.max(1, Math.round((width * A4.height) / A4.width)) }
      const htmlPath = await this.transcriptPage(exported, texts)
      if (!htmlPath) throw new Error('录音转写内容不可用')
      extraHtmls.push({ module: 'audio', htmlPath, pageSize })
    }
    const moduleOrder = [...(shown.length ? ['page' as const] : []), ...(extraHtmls.length ? ['audio' as const] : [])]
    if (!moduleOrder.length) throw new Error('没有可导出内容')
    ipcServer.send('print_to_pdf', {
      noteType: NOTE_TYPE.MIXTURE,
      title: titleOf(exported),
      noteId,
      filepath,
      pagesNumbers: shown.map(({ index }) => index).join(),
      pageIds: shown.map(({ id }) => id),
      hwCount: shown.map(({ hwCount }) => hwCount),
      sourceWidth,
      editWidth,
      moduleOrder,
      extraHtmls,
      missingTexts: texts.missing.size,
    })
  }

  /** Undefined for a note without one. */
  private async transcriptPage(exported: ExportedNote, texts: TextFiles): Promise<string | undefined> {
    const { audioSrc } = fieldsOf(exported.note.content)
    const record = await texts.readJson(fieldsOf(audioSrc)['audio.json'])
    const { recordFragmentList: items } = fieldsOf(record)
    const paragraphs = transcriptParagraphs(Array.isArray(items) ? items : [], PARAGRAPH_RULES.mixture)
    const content = transcriptHtml(paragraphs, this.params)
    if (!content) return undefined
    const page = await fillTemplate('mixture_audio', { title: titleOf(exported), content })
    return writePrintedPage(page, 'mixture-audio-export')
  }

  private async doPrintToPDF(
    exported: ExportedNote,
    html: string,
    extra: Partial<Pick<PagePrint, 'noteType' | 'aigcMetadata' | 'missingTexts'>> = {},
  ): Promise<void> {
    const { noteId, filepath, params } = this
    const htmlPath = await writePrintedPage(html, 'export', this.resPath)
    const loadsWebPictures = params.loadsWebPictures === true
    const title = titleOf(exported)
    ipcServer.send('print_to_pdf', { htmlPath, loadsWebPictures, noteId, filepath, title, ...extra })
  }
}

const titleOf = ({ prop }: ExportedNote): string => prop.noteName ?? ''
