import type { BookRecord } from '../../../base/model/book_model.ts'
import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { BookService } from '../../domains/book/service/book_service.ts'
import { NimbleService } from '../../domains/note/service/nimble_service.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { ScheduleService } from '../../domains/schedule/service/schedule_service.ts'
import { ThingsService } from '../../domains/things/service/things_service.ts'
import { ListSearchHelper } from '../search_helper.ts'

export class ThingsSearchHelper extends ListSearchHelper<ThingsRecord> {
  private static instance?: ThingsSearchHelper
  static getInstance = (): ThingsSearchHelper => (this.instance ??= new ThingsSearchHelper())

  constructor(service = ThingsService.getInstance()) {
    super(
      1,
      () => service.getAllThings(),
      ({ title }) => title ?? '',
    )
  }
}

export class NimbleSearchHelper extends ListSearchHelper<NimbleRecord> {
  private static instance?: NimbleSearchHelper
  static getInstance = (): NimbleSearchHelper => (this.instance ??= new NimbleSearchHelper())

  constructor(service = NimbleService.getInstance(), notes = NoteListService.getInstance()) {
    super(
      2,
      () => service.getAll(0).filter(({ isEncrypt }) => !isEncrypt),
      ({ content }) => content ?? '',
      (record) => ({ ...record, noteName: notes.getNoteByNoteId(record.noteId)?.noteName ?? '' }),
    )
  }
}

export class ScheduleSearchHelper extends ListSearchHelper<ScheduleRecord> {
  private static instance?: ScheduleSearchHelper
  static getInstance = (): ScheduleSearchHelper => (this.instance ??= new ScheduleSearchHelper())

  constructor(service = ScheduleService.getInstance()) {
    super(
      3,
      () => oncePerUuid([...service.getSearchAllSchedule(), ...service.getRepeatAll()]),
      ({ title, summary }) => (title ?? '') + (summary ?? ''),
    )
  }
}

export class BookSearchHelper extends ListSearchHelper<BookRecord> {
  private static instance?: BookSearchHelper
  static getInstance = (): BookSearchHelper => (this.instance ??= new BookSearchHelper())

  constructor(service = BookService.getInstance()) {
    super(
      4,
      () => service.getAll(),
      ({ name }) => name ?? '',
    )
  }
}

function oncePerUuid(records: readonly ScheduleRecord[]): ScheduleRecord[] {
  const seen = new Set<string>()
  return records.filter(({ delFlag, uuid }) => {
    if (delFlag !== 0 || (uuid && seen.has(uuid))) return false
    if (uuid) seen.add(uuid)
    return true
  })
}
