import { join } from 'node:path'
import { Constants, NOTE_TYPE } from '../../../../base/constants.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { EventEmitter } from '../../../../base/event/event_emitter.ts'
import { isRecord } from '../../../../base/is_record.ts'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import { NOTE_SOURCE } from '../../../../base/model/note_relations_model.ts'
import { readWholeFile } from '../../../../base/node/whole_file.ts'
import type { ExportedPart, ExportParams, MissingParts } from '../../../../base/note_export/export_messages.ts'
import { decodeName } from '../../../../base/note_name.ts'
import { escapeHtmlEntities } from '../../../../base/utils/string_utils.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { ScheduleReportService } from '../../schedule/service/schedule_report_service.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { NoteRelationsService } from '../service/note_relations_service.ts'
import { NoteService } from '../service/note_service.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { noteFolder } from '../shared/note_paths.ts'

/** Every event names the note as the page did, so that the page knows its own request again. */
interface ExportHelperEvents {
  success: [filename: string, noteId: string, missing?: MissingParts]
  cancel: [noteId: string]
  error: [message: string, noteId: string]
  progress: [part: ExportedPart]
}

/** What is exported. An AI summary has its chosen modules as `content`. */
export interface ExportedNote {
  readonly prop: StoredNote
  readonly note: NoteJson
}

/** One export of one note. It tells its outcome by events alone and never fails towards its caller. */
export abstract class BaseExportHelper {
  /** As the page named it; `basePath` finds the note also under an id that it got since. */
  readonly noteId: string
  readonly filepath: string
  readonly params: ExportParams
  readonly emitter = new EventEmitter<ExportHelperEvents>()
  protected reportDate: string

  constructor(noteId: string, filepath: string, reportDate = '', params: ExportParams = {}) {
    this.noteId = noteId
    this.filepath = filepath
    this.reportDate = reportDate
    this.params = params
  }

  on<K extends keyof ExportHelperEvents>(event: K, listener: (...args: ExportHelperEvents[K]) => void): this {
    this.emitter.on(event, listener)
    return this
  }

  async export(isAigc = false, modules = '', reportDate = ''): Promise<void> {
    this.reportDate = reportDate || this.reportDate
    try {
      await this.run(isAigc, modules)
    } catch (error) {
      LOG_ERR(`[export_helper] ${this.constructor.name} failed noteId=${this.noteId}`, error)
      this.emitter.emit('error', errorMessage(error), this.noteId)
    }
  }

  abstract cancel(): void

  /** Whatever it throws becomes the "error" event. */
  protected abstract run(isAigc: boolean, modules: string): Promise<void>

  /** The note's folder, or an empty text for an export without a note. It moves when the note is first uploaded. */
  protected get basePath(): string {
    return noteFolder(UserContext.getInstance().cachePath, getRealId(this.noteId)) ?? ''
  }

  protected get resPath(): string {
    return this.basePath && join(this.basePath, 'res')
  }

  /** For pictures on their way into the export. */
  protected get tempDirectory(): string {
    return join(UserContext.getInstance().cachePath, 'export-temp')
  }

  /** The AI summary, the report or the note, whichever was asked for. */
  protected async load(isAigc: boolean, modules: string): Promise<ExportedNote> {
    const loading = isAigc ? this.getAIGCjson(modules) : this.reportDate ? this.getReportDateJson() : this.getNoteJson()
    const found = await loading
    if (!found) throw new Error('笔记解析失败-1')
    LOG_INF(`[export_helper] loaded noteId=${this.noteId} type=${found.note.type}`)
    return { ...found, prop: { ...found.prop, noteName: decodeName(found.prop.noteName) } }
  }

  protected async getNoteJson(): Promise<ExportedNote | undefined> {
    const prop = NoteListService.getInstance().getNoteByNoteId(this.noteId)
    const note = prop && (await new NoteService().getNoteDetailById(this.noteId))
    return prop && note ? { prop, note: { ...note, type: prop.type ?? note.type } } : undefined
  }

  /** The chosen modules of the note's AI summary, in the order in which they are stored. */
  protected async getAIGCjson(modules: string): Promise<ExportedNote | undefined> {
    const prop = NoteListService.getInstance().getNoteByNoteId(this.noteId)
    const bytes = prop && (await readWholeFile(join(this.basePath, Constants.AIGC_JSON_FILENAME)))
    const [summary, chosen] = [parseJson(String(bytes)), parseJson(modules)]
    if (!prop || !isRecord(summary) || !Array.isArray(chosen)) return undefined
    const content = Object.fromEntries(Object.entries(summary).filter(([module]) => chosen.includes(module)))
    return { prop, note: { type: NOTE_TYPE.AIGC, content } }
  }

  /** The report, followed by the minutes of the recordings that it names. */
  protected async getReportDateJson(): Promise<ExportedNote> {
    const report = await ScheduleReportService.getInstance().getReportDetailByReportDate(this.reportDate)
    const html = await withMinutes(report?.html ?? '')
    const prop = { noteId: this.noteId, noteName: report?.name || this.reportDate, type: NOTE_TYPE.RICH }
    return { prop, note: { type: NOTE_TYPE.RICH, html, attachments: [] } }
  }
}

const RECORDING_LINK = /<a\b[^>]*?\sdata-rep-id\s*=\s*["']([^"']*)["'][^>]*>([^]*?)<\/a>/gi

/** A link to recordings leads to the first of their minutes, which follow the report. Without any it is plain words. */
async function withMinutes(report: string): Promise<string> {
  const minutes = new Map<string, string>()
  const idsOf = (list = '') => list.split(',').map((id) => id.trim())
  for (const [, ids] of report.matchAll(RECORDING_LINK))
    for (const noteId of idsOf(ids)) {
      const anchor = `minutes${minutes.size + 1}`
      const html = noteId && !minutes.has(noteId) ? await meetingSummary(noteId, anchor) : ''
      if (html) minutes.set(noteId, html)
    }
  const noteIds = [...minutes.keys()]
  const linked = report.replace(RECORDING_LINK, (_link, ids: string, words: string) => {
    const place = noteIds.findIndex((noteId) => idsOf(ids).includes(noteId))
    return place < 0 ? words : `<a href="#minutes${place + 1}">${words}</a>`
  })
  return [linked, ...minutes.values()].join('')
}

async function meetingSummary(noteId: string, anchor: string): Promise<string> {
  const relation = NoteRelationsService.getInstance()
    .getList()
    .find((one) => one.delFlag === 0 && one.noteId === noteId && one.textNoteSource === NOTE_SOURCE.MEETING_SUMMARY)
  const notes = NoteListService.getInstance()
  const summary = relation && notes.getNoteByNoteId(relation.textNoteId)
  if (summary?.appDel !== 0 || summary.isEncrypt || notes.getNoteByNoteId(noteId)?.isEncrypt) return ''
  const note = await new NoteService().getNoteDetailById(summary.noteId)
  return note?.html && typeof note.html === 'string'
    ? `<h3 id="${anchor}">${escapeHtmlEntities(decodeName(summary.noteName))}</h3>${note.html}`
    : ''
}
