import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'
import { type ByNoteType, ofNoteType } from '../../../../base/note_types.ts'
import { newContent } from '../shared/mixture_pages.ts'
import { ComplexNoteService } from './complex_note_service.ts'
import { MindNoteService } from './mind_note_service.ts'
import { MixtureNoteService } from './mixture_note_service.ts'
import type { NoteService } from './note_service.ts'
import { RecordNoteService } from './record_note_service.ts'
import { RichNoteService } from './rich_note_service.ts'

const SERVICES: ByNoteType<() => NoteService> = {
  [NOTE_TYPE.COMPLEX]: () => ComplexNoteService.getInstance(),
  [NOTE_TYPE.RECORD]: () => RecordNoteService.getInstance(),
  [NOTE_TYPE.RICH]: () => RichNoteService.getInstance(),
  [NOTE_TYPE.MIXTURE]: () => MixtureNoteService.getInstance(),
  [NOTE_TYPE.MIND]: () => MindNoteService.getInstance(),
}

/** Without a kind, the service that reads and changes notes of every kind. */
export const getNoteService = (type: string = NOTE_TYPE.RICH): NoteService | undefined => ofNoteType(SERVICES, type)?.()

const EMPTY: ByNoteType<() => Omit<NoteJson, 'type'>> = {
  [NOTE_TYPE.COMPLEX]: () => ({ content: {}, extContent: '' }),
  [NOTE_TYPE.RECORD]: () => ({ content: {}, extContent: '' }),
  [NOTE_TYPE.MIXTURE]: () => ({ content: newContent(Date.now(), undefined), extContent: '' }),
  [NOTE_TYPE.MIND]: () => ({ content: { source: 'jmq_pc', version: 1, src: {} }, extContent: null }),
  [NOTE_TYPE.RICH]: () => ({ html: '', contentText: '', extContent: null, attachments: [], noteVersion: '2' }),
}

/** What a new note of this kind holds. */
export function emptyContentOf(type: string): NoteJson | undefined {
  const fields = ofNoteType(EMPTY, type)?.()
  return fields && { type, ...fields }
}
