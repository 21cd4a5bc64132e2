import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { escapeHtmlEntities } from '../../../base/utils/string_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { getVisibleCopyText } from '../../transcript/copy_text.ts'
import { layOutTranscript } from '../../transcript/layout.ts'
import { parseTranscript } from '../../transcript/transcript_item.ts'
import { defineDrafts, type Draft, showStored } from '../open/drafts.ts'
import { noteListState } from '../state/list_values.ts'
import { withTranscriptName } from './record_content.ts'

interface RecordDraft extends Draft {
  /** The items, as JSON. */
  readonly transcript: string
  readonly summary: string
  /** The note's name and lock, for a conflict copy. */
  readonly noteName: string
  readonly isEncrypt: boolean
}

/** A note that is opened again while its draft waits shows the draft's transcript, not its file. */
export type RecordDetail = NoteJson & { unsavedTranscript?: string | undefined }

export const recordDrafts = defineDrafts<RecordDraft>({
  type: NOTE_TYPE.RECORD,
  store,
  copy,
  overlay: ({ prop, note }, { transcript }) => ({
    prop,
    note: { ...note, unsavedTranscript: transcript } satisfies RecordDetail,
  }),
})

async function store(noteId: string, draft: RecordDraft, revision: string | undefined): Promise<CoreAnswer<unknown>> {
  if (revision === undefined) {
    const found = await coreApi.getNoteById(noteId)
    if (found.code !== 200) return found
    if (found.data?.type === NOTE_TYPE.RICH) return storeAsText(noteId, draft)
  }
  const saved = await coreApi.saveRecordNote(noteId, draft.transcript, draft.summary, undefined, revision)
  if (saved.code !== 200 || !saved.data) return saved
  const content = withTranscriptName(noteListState.currentNoteDetail?.content, saved.data.name)
  showStored(noteId, { updateTime: saved.data.updateTime }, { content, unsavedTranscript: undefined })
  return saved
}

/** Only the notebook and the sync make recordings. Where the sync has made no copy, a text note keeps the words. */
async function copy(noteId: string, { noteName, isEncrypt }: RecordDraft): Promise<StoredNote> {
  const { data: source } = await coreApi.getNoteById(noteId)
  const { dir = '0', dirName = '默认' } = source ?? {}
  const { code, msg, data } = await coreApi.createNote({ dirId: dir, dirName, noteName })
  if (code !== 200 || !data) throw new Error(msg)
  if (isEncrypt) await coreApi.setEncrypt(data.noteId)
  return data
}

function storeAsText(noteId: string, { transcript }: RecordDraft): Promise<CoreAnswer<unknown>> {
  const blocks = layOutTranscript(parseTranscript(transcript), {
    mode: 'all_content',
    isFusion: false,
    editable: false,
  })
  const text = getVisibleCopyText(blocks, { indent: false, showSpeaker: true, showTimestamp: true })
  const paragraphs = text.split('\n').map((line) => line && `<p>${escapeHtmlEntities(line)}</p>`)
  return coreApi.saveRichNote(noteId, text, paragraphs.join(''), undefined, undefined)
}
