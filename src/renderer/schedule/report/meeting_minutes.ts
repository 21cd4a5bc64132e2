import { NOTE_TYPE } from '../../../base/constants.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { idOf, recordSummaryTabs } from '../../../base/note_export/record_summary_tabs.ts'
import { notePicturePath } from '../../notes/note_resources.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import type { LinkedNoteRef } from '../dialog/linked_notes.ts'
import { isFileHere } from '../../shared/local_files.ts'

/** The tab of a recording on which its minutes stand. */
const MINUTES_TAB = '3'

/** Whether a note that is linked to an event or a to-do holds the minutes of a meeting. */
export async function hasMinutes({ noteId, noteType }: LinkedNoteRef): Promise<boolean> {
  const type = String(noteType)
  if (type === NOTE_TYPE.RECORD) return !!(await recordWithMinutes(noteId))
  if (type !== NOTE_TYPE.MIXTURE) return false
  const { code, data } = await coreApi.getNoteDetail(noteId)
  const name = fieldsOf(fieldsOf(code === 200 && data?.note?.content)['audioSrc'])['audio.json']
  const path = notePicturePath(noteId, name)
  return isFileHere(path ?? '')
}

/** The notes to which a line of a report leads. Those that are gone are left out, and recordings without minutes. */
export async function readMinutesNotes(ids: string): Promise<StoredNote[]> {
  const notes = await Promise.all(ids.split(',').filter(Boolean).map(readMinutesNote))
  return notes.filter((note) => !!note)
}

export async function readMinutesNote(noteId: string): Promise<StoredNote | undefined> {
  const { code, data } = await coreApi.getNoteById(noteId)
  if (code !== 200 || !data) return undefined
  return data.type === NOTE_TYPE.RECORD ? recordWithMinutes(noteId) : data
}

async function recordWithMinutes(noteId: string): Promise<StoredNote | undefined> {
  const { code, msg, data } = await coreApi.getNoteDetail(noteId)
  if (code !== 200) shell.logger.error('读取记录笔记会议纪要失败', noteId, msg)
  const tabs = code === 200 ? recordSummaryTabs(data?.note?.content) : []
  return tabs.some((tab) => idOf(tab) === MINUTES_TAB && tab.content) ? data?.prop : undefined
}
