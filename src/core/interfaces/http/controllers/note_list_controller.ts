import type { StoredNote } from '../../../../base/model/note_model.ts'
import { DirService } from '../../../domains/note/service/dir_service.ts'
import { NoteListService, splitIds } from '../../../domains/note/service/note_list_service.ts'
import { inTimeSlices } from '../../../domains/note/shared/time_slices.ts'
import type { NoteFields } from '../../../domains/note/repo/note_list_dao.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import { dirAnswer } from '../common/dir_answer.ts'
import { given } from '../common/given.ts'
import { answerRecords } from '../common/record_answer.ts'
import { Answers, Required, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

const notes = () => NoteListService.getInstance()

/** For one note, or for several with their ids joined by ",". */
function setProps(noteIds: string, fields: Omit<NoteFields, 'noteId'>): Promise<void> {
  return inTimeSlices(splitIds(noteIds), (noteId) => notes().updateNoteProp({ ...fields, noteId }))
}

async function setNow(noteIds: string, fields: Omit<NoteFields, 'noteId'>): Promise<number> {
  const updateTime = Date.now()
  await setProps(noteIds, { ...fields, updateTime })
  return updateTime
}

function textWithoutPreview({ thumbInfo, ...note }: StoredNote): Uint8Array {
  const shown = thumbInfo && { thumbInfo: { ...thumbInfo, summaryHtml: undefined } }
  return Buffer.from(JSON.stringify({ ...note, ...shown }))
}

export class NoteListController {
  static readonly list = Required<'/list/list'>([], async (request, response) => {
    const { orderType, ascType, dirName, tagIds, count, withoutPreviews } = params(request)
    const order = [orderType, ascType].map((code) => Number.parseInt(String(code), 10))
    const list = notes().getList(order[0], order[1], dirName, tagIds)
    const most = Number(count) || Infinity
    const wanted = most < list.length ? list.filter(({ isTop }, at) => at < most || isTop) : list
    await answerRecords(response, wanted, Number(withoutPreviews) ? textWithoutPreview : undefined)
  })

  static readonly getPreviews = Answers<'/list/getPreviews'>(['noteIds'], ({ noteIds }) => {
    const records = splitIds(noteIds).map((noteId) => notes().getNoteByNoteId(noteId))
    return ResponseUtils.success(records.map((record) => record?.thumbInfo?.summaryHtml ?? null))
  })

  static readonly listInDirById = Required<'/list/listInDirById'>(
    [{ key: 'dirId', noEmpty: false }],
    async (request, response) => {
      await answerRecords(response, notes().getNoteListInDir(params(request).dirId))
    },
  )

  static readonly listTop = Required<'/list/listTop'>([], async (_request, response) => {
    await answerRecords(response, notes().getStaredList())
  })

  static readonly setTop = Answers<'/list/setTop'>(['noteId'], async ({ noteId }) =>
    ResponseUtils.success(await setNow(noteId, { isTop: 1 })),
  )

  static readonly cancelTop = Answers<'/list/cancelTop'>(['noteId'], async ({ noteId }) =>
    ResponseUtils.success(await setNow(noteId, { isTop: 0 })),
  )

  static readonly setEncrypt = Answers<'/list/setEncrypt'>(['noteId'], async ({ noteId }) =>
    ResponseUtils.success(await setNow(noteId, { isEncrypt: 1 })),
  )

  static readonly cancelEncrypt = Answers<'/list/cancelEncrypt'>(['noteId'], async ({ noteId }) =>
    ResponseUtils.success(await setNow(noteId, { isEncrypt: 0 })),
  )

  static readonly updateTag = Answers<'/list/updateTag'>(['noteId'], async ({ noteId, tagIds }) => {
    await notes().updateNoteProp({ noteId, ...given({ tagIds }) })
    return ResponseUtils.success(true)
  })

  /** The pages ask before they search inside a note; the search itself decides. */
  static readonly isNoteHasKeyword = Answers<'/list/isNoteHasKeyword'>(['noteId', 'keyword'], () =>
    ResponseUtils.success(true),
  )

  static readonly moveFolder = Answers<'/list/move'>(['noteId', 'dir', 'dirName'], async ({ noteId, dir, dirName }) =>
    dirAnswer(await DirService.getInstance().moveNotes(splitIds(noteId), dir || '0', dirName || '默认')),
  )

  static readonly getNoteById = Answers<'/list/getById'>(['noteId'], ({ noteId }) =>
    ResponseUtils.success(notes().getNoteByNoteId(noteId)),
  )

  static readonly renameNote = Answers<'/list/renameNote'>([], async ({ noteId, noteName }) =>
    ResponseUtils.success(await setNow(noteId, given({ noteName }))),
  )

  static readonly updateNoteSort = Answers<'/list/updateNoteSort'>(
    ['noteId', 'dragEndIdx'],
    async ({ noteId, dragEndIdx, dir }) => {
      await notes().updateSortById(noteId, Number(dragEndIdx), dir)
      return ResponseUtils.success(true)
    },
  )

  static readonly updateNoteViewMode = Answers<'/list/updateNoteViewMode'>(
    ['noteId', 'mode'],
    async ({ noteId, mode, type }) => {
      const viewType = type === undefined ? {} : { viewType: Number(type) }
      await notes().updateNote({ noteId: getRealId(noteId), viewMode: Number(mode), ...viewType })
      return ResponseUtils.success(true)
    },
  )
}
