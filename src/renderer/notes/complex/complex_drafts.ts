import { NOTE_TYPE } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { formatComplexNote } from '../../../base/format-complex-note.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { readNoteText } from '../note_files.ts'
import type { Draft } from '../open/draft_kinds.ts'
import { defineDrafts, showStored } from '../open/drafts.ts'

/** The new file of one block. `filename` is the one that it replaces. */
export type BlockEdit = { readonly blockId: number; readonly filename: string } & (
  | { readonly kind: 'text'; readonly html: string; readonly summary?: string }
  | { readonly kind: 'mind'; readonly mindData: string; readonly png: string }
)

interface ComplexDraft extends Draft {
  readonly edits: readonly BlockEdit[]
}

/** A note that is opened again while its draft waits shows the draft's edits, not its files. */
export type ComplexDetail = NoteJson & { unsavedEdits?: readonly BlockEdit[] }

export const complexDrafts = defineDrafts<ComplexDraft>({
  type: NOTE_TYPE.COMPLEX,
  store,
  overlay: ({ prop, note }, { edits }) => ({ prop, note: { ...note, unsavedEdits: edits } satisfies ComplexDetail }),
  async isStored({ prop, note }, { edits }) {
    const blocks = formatComplexNote(parseJsonOrObject(note.content)).pages.flatMap((page) => page.blocks)
    const isSame = async (edit: BlockEdit) => {
      const { _text, _image } = blocks.find(({ id }) => Number(id) === edit.blockId) ?? {}
      const [name = '', text] = edit.kind === 'text' ? [_text?.text, edit.html] : [_image?.mind, edit.mindData]
      return (await readNoteText(prop.noteId, name)) === text
    }
    return !(await Promise.all(edits.map(isSame))).includes(false)
  },
  merge(waiting, newer) {
    const kept = waiting.edits.filter(({ blockId }) => !newer.edits.some((edit) => edit.blockId === blockId))
    return { ...newer, edits: [...kept, ...newer.edits] }
  },
})

/** An edit that is refused does not keep the others from being stored. */
async function store(noteId: string, draft: ComplexDraft): Promise<CoreAnswer<unknown>> {
  const answers: CoreAnswer<unknown>[] = []
  for (const edit of draft.edits) answers.push(await storeEdit(noteId, edit, draft.revision))
  return answers.find(({ code }) => code !== 200) ?? { code: 200, msg: '' }
}

async function storeEdit(noteId: string, edit: BlockEdit, revision: string): Promise<CoreAnswer<unknown>> {
  const { filename, blockId } = edit
  const saved = await (edit.kind === 'text'
    ? coreApi.saveComplexNoteText(noteId, filename, edit.html, blockId, revision)
    : coreApi.saveComplexNoteMind(noteId, filename, edit.mindData, edit.png, blockId, revision))
  if (saved.code !== 200 || !saved.data) return saved
  const { content } = saved.data.detail
  showStored(noteId, { updateTime: saved.data.updateTime }, { content })
  if (edit.kind !== 'text' || edit.summary === undefined) return saved
  const { summary } = edit
  const summarised = await coreApi.saveComplexNote(noteId, JSON.stringify(content), summary, undefined, revision)
  if (summarised.code === 200) showStored(noteId, { summary, updateTime: summarised.data })
  return summarised
}
