import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { readNoteText } from '../note_files.ts'
import type { Draft } from '../open/draft_kinds.ts'
import { defineDrafts, showStored } from '../open/drafts.ts'
import { contentOf } from './mixture_content.ts'

export interface PageEdit {
  /** Backups of earlier versions lack it, and go by the page's index. */
  readonly pageId?: number | undefined
  /** The whole `page.bin`. */
  readonly content: string
  readonly hwCount: number
  /** Of the first page only. */
  readonly summary?: string | undefined
}

export interface MixtureEdits {
  /** By the page's index. No page is added or removed while a draft waits, so the index still holds at a retry. */
  readonly pages: Readonly<Record<number, PageEdit>>
  /** The transcript's items, as JSON. */
  readonly transcript?: string | undefined
}

interface MixtureDraft extends Draft, MixtureEdits {}

/** A note that is opened again while its draft waits shows the draft's texts, not its files. */
export type MixtureDetail = NoteJson & { unsavedEdits?: MixtureEdits | undefined }

/** In which note an edit was stored: a merged draft holds those of earlier drafts too. */
const storedIn = new WeakMap<PageEdit, string>()

export const mixtureDrafts = defineDrafts<MixtureDraft>({
  type: NOTE_TYPE.MIXTURE,
  store,
  overlay: ({ prop, note }, unsavedEdits) => ({ prop, note: { ...note, unsavedEdits } satisfies MixtureDetail }),
  async isStored({ prop, note }, { pages, transcript }) {
    const { pages: stored, audioSrc } = contentOf(note)
    const isSame = async ([index, { pageId, content }]: [string, PageEdit]) => {
      const page = stored.find(({ id }) => id === pageId) ?? stored[Number(index)]
      return (await readNoteText(prop.noteId, fileByRole(page?.src, 'page.bin'))) === content
    }
    const isSameTranscript = async () => {
      if (transcript === undefined) return true
      const audio = parseJsonOrObject(await readNoteText(prop.noteId, fileByRole(audioSrc, 'audio.json')))
      return JSON.stringify(fieldsOf(audio)['recordFragmentList']) === transcript
    }
    const areSame = [...Object.entries(pages).map(isSame), isSameTranscript()]
    return !(await Promise.all(areSame)).includes(false)
  },
  merge: (waiting, newer) => ({
    ...newer,
    pages: { ...waiting.pages, ...newer.pages },
    transcript: newer.transcript ?? waiting.transcript,
  }),
})

async function store(noteId: string, draft: MixtureDraft): Promise<CoreAnswer<unknown>> {
  const { revision } = draft
  for (const [index, edit] of Object.entries(draft.pages)) {
    if (storedIn.get(edit) === noteId) continue
    const saved = await coreApi.saveRichMixtureNote(noteId, Number(index), edit, revision)
    if (saved.code !== 200 || !saved.data) return saved
    storedIn.set(edit, noteId)
    const { prop, note } = saved.data
    showStored(noteId, { updateTime: prop.updateTime, summary: prop.summary }, { content: note.content })
  }
  if (draft.transcript === undefined) return { code: 200, msg: '' }
  const saved = await coreApi.saveMixtureRecordNote(noteId, draft.transcript, revision)
  if (saved.code === 200 && saved.data) showStored(noteId, { updateTime: saved.data.updateTime })
  return saved
}
