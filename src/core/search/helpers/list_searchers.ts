/*
 * Supplies four kinds of records to the page-by-page search: each class loads its records from a
 * domain service and names the text in which the keyword is looked for. The inherited search loads
 * the list once per start and then walks it, so a record added meanwhile is found by the next
 * search. Each class keeps one instance, which holds the list and the position of the search under
 * way.
 */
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

  static getInstance(): ThingsSearchHelper {
    return (this.instance ??= new ThingsSearchHelper())
  }

  protected readonly type = 1
  protected load = () => ThingsService.getInstance().getAllThings()
  protected textOf = ({ title }: ThingsRecord) => title ?? ''
}

export class NimbleSearchHelper extends ListSearchHelper<NimbleRecord> {
  private static instance?: NimbleSearchHelper

  static getInstance(): NimbleSearchHelper {
    return (this.instance ??= new NimbleSearchHelper())
  }

  protected readonly type = 2
  /**
   * Encrypted records are dropped before the search, so they are neither matched nor shown.
   */
  protected load = () =>
    NimbleService.getInstance()
      .getAll(0)
      .filter(({ isEncrypt }) => !isEncrypt)
  protected textOf = ({ content }: NimbleRecord) => content ?? ''

  /**
   * The name of the note is looked up for hits only; a record whose note is not found gets an
   * empty name.
   */
  protected override show(record: NimbleRecord) {
    return { ...record, noteName: NoteListService.getInstance().getNoteByNoteId(record.noteId)?.noteName ?? '' }
  }
}

export class ScheduleSearchHelper extends ListSearchHelper<ScheduleRecord> {
  private static instance?: ScheduleSearchHelper

  static getInstance(): ScheduleSearchHelper {
    return (this.instance ??= new ScheduleSearchHelper())
  }

  protected readonly type = 3
  protected load = () => {
    const service = ScheduleService.getInstance()
    // Both lists can hold the same schedule; the copy from the first list is the one kept.
    return oncePerUuid([...service.getSearchAllSchedule(), ...service.getRepeatAll()])
  }
  protected textOf = ({ title, summary }: ScheduleRecord) => (title ?? '') + (summary ?? '')
}

export class BookSearchHelper extends ListSearchHelper<BookRecord> {
  private static instance?: BookSearchHelper

  static getInstance(): BookSearchHelper {
    return (this.instance ??= new BookSearchHelper())
  }

  protected readonly type = 4
  protected load = () => BookService.getInstance().getAll()
  protected textOf = ({ name }: BookRecord) => name ?? ''
}

/**
 * Keeps the first record of each uuid, in order: uuids a, b, a give a, b. Records without a uuid
 * are all kept, and a delFlag other than 0 drops the record before its uuid is remembered.
 */
function oncePerUuid(records: readonly ScheduleRecord[]): ScheduleRecord[] {
  const seen = new Set<string>()
  return records.filter(({ delFlag, uuid }) => {
    if (delFlag !== 0 || (uuid && seen.has(uuid))) return false
    if (uuid) seen.add(uuid)
    return true
  })
}
