import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { fieldsOfJson, textOf } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { readNoteText } from '../note_files.ts'
import type { Draft } from '../open/draft_kinds.ts'
import { defineDrafts, showStored } from '../open/drafts.ts'
import { updateMindThumbnail } from '../state/note_changes.ts'

interface MindDraft extends Draft {
  /** The tree and its view, as JSON. */
  readonly mindData: string
  /** None while a text is being typed in a node. */
  readonly position?: string | undefined
  /** Only for a note that takes its root's text as its name. */
  readonly title?: string | undefined
}

/** A note that is opened again while its draft waits shows the draft's map, not its file. */
export type MindDetail = NoteJson & { unsavedMindData?: string | undefined }

/** Drawn while the map is being stored. They stand beside the drafts, which are plain data. */
export const thumbnails = new WeakMap<MindDraft, Promise<string | undefined>>()

export const mindDrafts = defineDrafts<MindDraft>({
  type: NOTE_TYPE.MIND,
  store,
  overlay: ({ prop, note }, { mindData }) => ({
    prop,
    note: { ...note, unsavedMindData: mindData } satisfies MindDetail,
  }),
  isStored: async ({ prop, note }, { mindData }) => (await readNoteText(prop.noteId, mapFileOf(note))) === mindData,
})

/** The name of the file that holds the note's map; empty without one. */
export function mapFileOf({ content }: NoteJson): string {
  return textOf(fieldsOf(fieldsOfJson(content)['src'])['mind_map.json'])
}

/** False when it was refused; the next save tries again. */
export async function savePosition(
  noteId: string,
  position: string,
  png?: string,
  revision?: string,
): Promise<boolean> {
  const { code, msg, data } = await coreApi
    .saveMindNotePos(noteId, position, '', png, revision)
    .catch((error: unknown) => ({ code: 500, msg: errorMessage(error), data: undefined }))
  if (code !== 200) shell.logger.error('saveMindNotePos error', noteId, msg)
  if (data?.updateTime) showStored(noteId, { updateTime: data.updateTime })
  updateMindThumbnail(noteId, data?.mindThumbnail)
  return code === 200
}

async function store(noteId: string, draft: MindDraft, isConflictCopy: boolean): Promise<CoreAnswer<unknown>> {
  const { revision } = draft
  const saved = await coreApi.saveMindNote(noteId, draft.mindData, '', revision)
  if (saved.code !== 200 || !saved.data) return saved
  const { updateTime, content } = saved.data
  showStored(noteId, { updateTime }, { content, unsavedMindData: undefined })
  if (draft.title) await saveMindNoteTitle(noteId, draft.title, isConflictCopy)
  if (draft.position) await savePosition(noteId, draft.position, await thumbnails.get(draft), revision)
  return saved
}

/** After a failure the note stays untitled, so the next save tries again. */
async function saveMindNoteTitle(noteId: string, title: string, isConflictCopy: boolean): Promise<void> {
  const { code, msg, data: updateTime } = await coreApi.saveMindNoteName(noteId, title, isConflictCopy)
  if (code === 200) showStored(noteId, { updateTime, noteName: encodelg(title) })
  else DoneMessage.error(msg)
}
