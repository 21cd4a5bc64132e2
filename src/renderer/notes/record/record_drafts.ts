import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import type { Draft } from '../open/draft_kinds.ts'
import { defineDrafts, showStored } from '../open/drafts.ts'
import { noteListState } from '../state/list_values.ts'
import { readNoteText } from '../note_files.ts'
import { readRecordContent, withTranscriptName } from './record_content.ts'

interface RecordDraft extends Draft {
  /** The items, as JSON. */
  readonly transcript: string
  readonly summary: string
}

/** A note that is opened again while its draft waits shows the draft's transcript, not its file. */
export type RecordDetail = NoteJson & { unsavedTranscript?: string | undefined }

export const recordDrafts = defineDrafts<RecordDraft>({
  type: NOTE_TYPE.RECORD,
  store,
  overlay: ({ prop, note }, { transcript }) => ({
    prop,
    note: { ...note, unsavedTranscript: transcript } satisfies RecordDetail,
  }),
  isStored: async ({ prop, note }, { transcript }) =>
    (await readNoteText(prop.noteId, readRecordContent(note.content).transcript)) === transcript,
})

async function store(noteId: string, draft: RecordDraft): Promise<CoreAnswer<unknown>> {
  const saved = await coreApi.saveRecordNote(noteId, draft.transcript, draft.summary, undefined, draft.revision)
  if (saved.code !== 200 || !saved.data) return saved
  const content = withTranscriptName(noteListState.currentNoteDetail?.content, saved.data.name)
  showStored(noteId, { updateTime: saved.data.updateTime }, { content, unsavedTranscript: undefined })
  return saved
}
