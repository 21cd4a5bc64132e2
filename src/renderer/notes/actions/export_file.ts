import { NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { exportEventName } from '../../shared/main_config/export_formats.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { decodeName } from '../../../base/note_name.ts'
import { analyticsNoteType, reportNoteEvent } from '../open/note_kinds.ts'
import { shownNote } from '../open/remote_changes.ts'
import { storeStylesForCore } from '../state/editor_styles.ts'

interface ExportFileOptions {
  /** JSON text of what of a recording is exported. */
  readonly modules?: string
  readonly params?: Readonly<Record<string, unknown>>
}

/** Opens the export window. */
export async function exportFILE(
  format: string,
  item: Partial<StoredNote>,
  { modules = '', params }: ExportFileOptions = {},
): Promise<void> {
  const { noteId = '', type } = item
  report(format, type)
  const request = {
    name: 'export' as const,
    type: format,
    id: noteId,
    noteName: decodeName(item.noteName),
    noteType: type,
    exportType: 0,
    isEditNote: false,
    analyticsExportType: exportEventName(format),
  }
  const isSound = format === 'mp3' || format === 'opus'
  if (isSound && (type === NOTE_TYPE.COMPLEX || type === NOTE_TYPE.MIXTURE)) {
    const hasAudio = type === NOTE_TYPE.COMPLEX ? noteHasAudio : mixtureHasAudio
    if (!(await hasAudio(noteId))) return DoneMessage.error('当前笔记不存在音频')
    const filepath = main.chooseSaveFolder(request.noteName)
    if (filepath) shell.send('new_window', { ...request, filepath })
    return
  }
  storeStylesForCore()
  appStore.getRoleSettings()
  const { showRole, showTime, textIndent } = appStore.roleSettings
  shell.send('new_window', { ...request, modules, params: { showRole, showTime, textIndent, ...params } })
}

export async function exportOpenNote(format: string, options?: ExportFileOptions): Promise<void> {
  if (shownNote.value) await exportFILE(format, shownNote.value, options)
}

function report(format: string, type: string | undefined): void {
  const note_type = analyticsNoteType(type)
  const button_name = exportEventName(format)
  if (note_type && button_name)
    reportNoteEvent('note_share_export_entry_click', { note_type, button_name }, 'note_detail')
}

async function mixtureHasAudio(noteId: string): Promise<boolean> {
  const { audioSrc } = await readContent(noteId)
  return !!audioSrc?.['audio.opus']?.trim()
}

async function noteHasAudio(noteId: string): Promise<boolean> {
  const { pages } = await readContent(noteId)
  return !!pages?.some(({ blocks }) => blocks?.some(({ type, src }) => Number(type) === 1 && !!soundOf(src)))
}

/** A note that cannot be read has no sound. */
async function readContent(noteId: string): Promise<SoundContent> {
  const { code, msg, data } = await coreApi.getNoteDetail(noteId)
  if (code === 200) return data?.note?.content ?? {}
  shell.logger.error('[export] the note was not read', noteId, code, msg)
  return {}
}

interface SoundContent {
  /** Mixture notes. */
  audioSrc?: Record<string, string>
  /** Handwritten notes; a block of type 1 is a recording. */
  pages?: { blocks?: { type?: unknown; src?: Record<string, unknown> }[] }[]
}

const soundOf = (src: Record<string, unknown> | undefined): unknown => src?.['audio.opus'] || src?.['audioSrc']
