import { BOOK_NOTE_ACTION } from '../../../base/constants.ts'
import { BookDirService } from '../book/service/book_dir_service.ts'
import { BookNoteService } from '../book/service/book_note_service.ts'
import { BookService } from '../book/service/book_service.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { SyncDirHelper } from '../note/sync/sync_dir_helper.ts'
import { SyncRelationsHelper } from '../note/sync/sync_relations_helper.ts'
import { ScheduleReportService } from '../schedule/service/schedule_report_service.ts'
import { ScheduleService } from '../schedule/service/schedule_service.ts'
import { ThingsDirService } from '../things/service/things_dir_service.ts'
import { ThingsService } from '../things/service/things_service.ts'
import { needsPush } from './note_push.ts'

/** Whether something that was changed here has still to reach the cloud; that includes whatever failed to. */
export function hasUnsentChanges(): boolean {
  const withRemoved = true
  const records: (readonly { readonly localActionV2?: number }[])[] = [
    ThingsService.getInstance().getAll(),
    BookService.getInstance().getAll(undefined, undefined, undefined, withRemoved),
    ScheduleReportService.getInstance().getAllReport(),
  ]
  const folders = [SyncDirHelper.getInstance(), ThingsDirService.getInstance(), BookDirService.getInstance()]
  const bookNotes = BookNoteService.getInstance().getAllList()
  const pending: (readonly object[])[] = [
    NoteListService.getInstance().getMatchingList(needsPush),
    ...records.map((list) => list.filter(({ localActionV2 }) => localActionV2)),
    ...folders.map((owner) => owner.getPendingFolders()),
    bookNotes.filter(({ localAction }) => localAction !== BOOK_NOTE_ACTION.DEFAULT),
    SyncRelationsHelper.getInstance().getPendingRelations(),
    ScheduleService.getInstance().getPending(),
  ]
  return pending.some(({ length }) => length)
}
