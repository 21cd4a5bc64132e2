import { NOTE_TYPE } from '../../../../base/constants.ts'
import { type ByNoteType, ofNoteType } from '../../../../base/note_types.ts'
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
