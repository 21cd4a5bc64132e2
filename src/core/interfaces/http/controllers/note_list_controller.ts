import type { StoredNote } from '../../../../base/model/note_model.ts'
import { NoteListService, splitIds } from '../../../domains/note/service/note_list_service.ts'
import { inTimeSlices } from '../../../domains/note/shared/time_slices.ts'
import type { NoteFields } from '../../../domains/note/repo/note_list_dao.ts'
import { getRealId } from '../../../domains/note/shared/note_id_map.ts'
import { given } from '../common/given.ts'
import { answerRecords } from '../common/record_answer.ts'
import { Required, params } from '../common/required.ts'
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

  static readonly getPreviews = Required<'/list/getPreviews'>(['noteIds'], async (request, response) => {
    const records = splitIds(params(request).noteIds).map((noteId) => notes().getNoteByNoteId(noteId))
    response.send(ResponseUtils.success(records.map((record) => record?.thumbInfo?.summaryHtml ?? null)))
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

  static readonly setTop = Required<'/list/setTop'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await setNow(params(request).noteId, { isTop: 1 })))
  })

  static readonly cancelTop = Required<'/list/cancelTop'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await setNow(params(request).noteId, { isTop: 0 })))
  })

  static readonly setEncrypt = Required<'/list/setEncrypt'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await setNow(params(request).noteId, { isEncrypt: 1 })))
  })

  static readonly cancelEncrypt = Required<'/list/cancelEncrypt'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(await setNow(params(request).noteId, { isEncrypt: 0 })))
  })

  static readonly updateTag = Required<'/list/updateTag'>(['noteId'], async (request, response) => {
    const { noteId, tagIds } = params(request)
    await notes().updateNoteProp({ noteId, ...given({ tagIds }) })
    response.send(ResponseUtils.success(true))
  })

  /** The pages ask before they search inside a note; the search itself decides. */
  static readonly isNoteHasKeyword = Required<'/list/isNoteHasKeyword'>(
    ['noteId', 'keyword'],
    async (_request, response) => {
      response.send(ResponseUtils.success(true))
    },
  )

  static readonly moveFolder = Required<'/list/move'>(['noteId', 'dir', 'dirName'], async (request, response) => {
    const { noteId, dir, dirName } = params(request)
    await setProps(noteId, { dir: dir || '0', dirName: dirName || '默认' })
    response.send(ResponseUtils.success(true))
  })

  static readonly getNoteById = Required<'/list/getById'>(['noteId'], async (request, response) => {
    response.send(ResponseUtils.success(notes().getNoteByNoteId(params(request).noteId)))
  })

  static readonly renameNote = Required<'/list/renameNote'>([], async (request, response) => {
    const { noteId, noteName } = params(request)
    response.send(ResponseUtils.success(await setNow(noteId, given({ noteName }))))
  })

  static readonly updateNoteSort = Required<'/list/updateNoteSort'>(
    ['noteId', 'dragEndIdx'],
    async (request, response) => {
      const { noteId, dragEndIdx, dir } = params(request)
      await notes().updateSortById(noteId, Number(dragEndIdx), dir)
      response.send(ResponseUtils.success(true))
    },
  )

  static readonly updateNoteViewMode = Required<'/list/updateNoteViewMode'>(
    ['noteId', 'mode'],
    async (request, response) => {
      const { noteId, mode, type } = params(request)
      const viewType = type === undefined ? {} : { viewType: Number(type) }
      await notes().updateNote({ noteId: getRealId(noteId), viewMode: Number(mode), ...viewType })
      response.send(ResponseUtils.success(true))
    },
  )
}
