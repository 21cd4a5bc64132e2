import type { CoreRoute, CoreRoutes, ImageCrop } from '../../../base/core_routes.ts'
import type { EventChange } from '../../../base/schedule/event_changes.ts'
import { timeZoneHere } from '../../../base/schedule/event_clock.ts'
import { coreHttpClient } from './core_client.ts'

type Fields<R extends CoreRoute> = Partial<CoreRoutes[R]['params']>
type Id = string | number
/** One id, or several joined by ",". */
type Ids = string | readonly Id[]
/** The revision that was edited. Undefined stores over whatever a pull has brought: only for a note just created. */
type Revision = string | undefined

const { get, post, change } = coreHttpClient

/** The core's routes as pages call them. Every call answers with the core's envelope; code 200 is success. */
export const coreApi = {
  // notes and the note list
  /** The note list in the given order, of one folder or with certain tags. */
  getList: async (orderType = 1, ascType = 1, dirName?: string, tagIds?: string) =>
    get('/list/list', { dirName, tagIds, orderType, ascType }),
  getListWithoutPreviews: async (orderType: number, ascType: number, count?: number) =>
    get('/list/list', { orderType, ascType, count, withoutPreviews: 1 }),
  getPreviews: async (noteIds: Ids) => post('/list/getPreviews', { noteIds: join(noteIds) }),
  getListInDirById: async (dirId: string) => get('/list/listInDirById', { dirId }),
  getListTop: async () => get('/list/listTop'),
  updateNoteSort: async (noteId: string, dragEndIdx: number, dir?: string) =>
    change('/list/updateNoteSort', { noteId, dragEndIdx, dir }),
  setNoteTop: async (noteId: string) => change('/list/setTop', { noteId }),
  cancelNoteTop: async (noteId: string) => change('/list/cancelTop', { noteId }),
  setEncrypt: async (noteId: string) => change('/list/setEncrypt', { noteId }),
  cancelEncrypt: async (noteId: string) => change('/list/cancelEncrypt', { noteId }),
  renameNote: async (noteId: string, noteName: string) => get('/list/renameNote', { noteId, noteName }),
  updateTag: async (noteId: string, tagIds: string) => change('/list/updateTag', { noteId, tagIds }),
  updateNoteViewMode: async (noteId: string, mode: number, type?: number) =>
    get('/list/updateNoteViewMode', { noteId, mode, type }),
  isNoteHasKeyword: async (keyword: string, noteId: string) => post('/list/isNoteHasKeyword', { keyword, noteId }),
  moveFolder: async (noteId: string, dir: string, dirName: string) => change('/list/move', { noteId, dir, dirName }),
  getNoteById: async (noteId: string) => post('/list/getById', { noteId }),

  // note content
  getNoteDetail: async (noteId: string) => get('/note/getDetail', { noteId }),
  getNoteQuickLookById: async (noteId: string) => get('/note/getNoteQuickLookById', { noteId }),
  getNoteImages: async (noteId: string, type: string, pageIndex?: number) =>
    get('/note/getImages', { noteId, type, pageIndex }),
  setMceStyle: async (noteId: string, extContent: string, mceStyle: Id) =>
    get('/note/setMceStyle', { noteId, extContent, mceStyle }),
  createNote: async (fields: Fields<'/note/createNote'>) => post('/note/createNote', fields),
  createMindNote: async (fields: Fields<'/note/createMindNote'>) => post('/note/createMindNote', fields),
  createMixtureNote: async (fields: Fields<'/note/createMixtureNote'>) => post('/note/createMixtureNote', fields),
  copyRichNote: async (noteId: string) => change('/note/copyRichNote', { noteId }),
  copyMindNote: async (noteId: string) => change('/note/copyMindNote', { noteId }),
  saveRichNote: async (
    noteId: string,
    contentText: string,
    html: string,
    extContent: string | undefined,
    revision: Revision,
    noteName?: string,
    isConflictCopy = false,
  ) =>
    post('/note/saveRichNote', {
      noteId,
      contentText,
      html,
      extContent,
      ...ofRevision(revision),
      ...(noteName !== undefined && { noteName }),
      ...(isConflictCopy && { isConflictCopy }),
    }),
  saveRichNoteName: async (noteId: string, noteName: string, isConflictCopy = false) =>
    post('/note/saveRichNoteName', { noteId, noteName, ...(isConflictCopy && { isConflictCopy }) }),
  saveEditNote: async (noteId: string, html: string, revision: Revision) =>
    post('/note/saveEditNote', { noteId, ...ofRevision(revision), html }),
  saveComplexNote: async (
    noteId: string,
    content: string,
    summary: string | undefined,
    html: string | undefined,
    revision: Revision,
  ) => post('/note/saveComplexNote', { noteId, ...ofRevision(revision), content, summary, html }),
  mendNote: async (noteId: string, source: 'version' | 'cloud') => post('/note/mendNote', { noteId, source }),
  copyForDraft: async (fields: Fields<'/note/copyForDraft'>) => post('/note/copyForDraft', fields),
  saveComplexNoteName: async (noteId: string, noteName: string) =>
    post('/note/saveComplexNoteName', { noteId, noteName }),
  saveComplexNoteText: async (noteId: string, filename: string, html: string, blockId: Id, revision: Revision) =>
    post('/note/saveComplexNoteText', { noteId, ...ofRevision(revision), filename, html, blockId }),
  saveComplexNoteMind: async (
    noteId: string,
    filename: string,
    mindData: string,
    pngData: string,
    blockId: Id,
    revision: Revision,
  ) => post('/note/saveComplexNoteMind', { noteId, ...ofRevision(revision), filename, mindData, pngData, blockId }),
  complexPageOCR: async (noteId: string, pageId?: Id) => post('/note/complexPageOCR', { noteId, pageId }),
  complexToHtml: async (wordsList: string) => post('/note/complexToHtml', { wordsList }),
  saveMindNote: async (noteId: string, mindData: string, filename: string | undefined, revision: Revision) =>
    post('/note/saveMindNote', { noteId, ...ofRevision(revision), mindData, filename }),
  saveMindNoteName: async (noteId: string, noteName: string, isConflictCopy = false) =>
    post('/note/saveMindNoteName', { noteId, noteName, ...(isConflictCopy && { isConflictCopy }) }),
  saveMindNotePos: async (noteId: string, posData: string, blockId?: Id, png?: string, revision?: string) =>
    post('/note/saveMindNotePos', { noteId, posData, blockId, png, ...ofRevision(revision) }),
  saveRecordNote: async (
    noteId: string,
    content: string,
    summary: string,
    html: string | undefined,
    revision: Revision,
  ) => post('/note/saveRecordNote', { noteId, ...ofRevision(revision), content, summary, html }),
  saveRecordContent: async (noteId: string, content: string, summary: string | undefined, revision: Revision) =>
    post('/note/saveRecordContent', {
      noteId,
      ...ofRevision(revision),
      content,
      ...(typeof summary === 'string' && { summary }), // an empty one is stored as such
    }),
  saveRecordNoteName: async (noteId: string, noteName: string) =>
    post('/note/saveRecordNoteName', { noteId, noteName }),
  saveMeetingsummary: async (noteId: string, content: string) => post('/note/saveMeetingsummary', { noteId, content }),
  saveMixtureNote: async (noteId: string, content: string, summary: string | undefined, revision: Revision) =>
    post('/note/saveMixtureNote', { noteId, ...ofRevision(revision), content, summary }),
  saveMixtureRecordNote: async (noteId: string, content: string, revision: Revision) =>
    post('/note/saveMixtureRecordNote', { noteId, ...ofRevision(revision), content }),
  saveRichMixtureNote: async (
    noteId: string,
    index: number,
    { pageId, content, hwCount, summary }: Fields<'/note/saveRichMixtureNote'>,
    revision: Revision,
  ) =>
    // the core clears the summary when it gets an empty one
    post('/note/saveRichMixtureNote', {
      noteId,
      ...ofRevision(revision),
      index,
      ...(pageId !== undefined && { pageId }),
      content,
      hwCount,
      ...(typeof summary === 'string' && { summary }),
    }),
  saveCaptureMixtureNote: async (noteId: string, index: number, filePath: string, pageId: number) =>
    post('/note/saveCaptureMixtureNote', { noteId, index, filePath, pageId }),
  addMixtureNote: async (noteId: string, index: number, pageId: number, revision: Revision) =>
    change('/note/addMixtureNote', { noteId, ...ofRevision(revision), index, pageId }),
  copyMixtureNote: async (noteId: string, pageId: Id, revision: Revision) =>
    change('/note/copyMixtureNote', { noteId, ...ofRevision(revision), pageId }),
  deleteMixtureNote: async (noteId: string, pageId: Id, revision: Revision) =>
    change('/note/deleteMixtureNote', { noteId, ...ofRevision(revision), pageId }),
  moveMixtureNote: async (noteId: string, pageIds: Ids, revision: Revision) =>
    change('/note/moveMixtureNote', { noteId, ...ofRevision(revision), pageIds: join(pageIds) }),
  updateMixturePageState: async (noteId: string, pageId: Id, pageState: number, revision: Revision) =>
    change('/note/updateMixturePageState', { noteId, ...ofRevision(revision), pageId, pageState }),
  addChange: async (noteId: string, filename: string | undefined, data: string, revision: Revision) =>
    post('/note/addChange', { noteId, ...ofRevision(revision), filename, data }),
  addImgFile: async (noteId: string, srcPath: string, objectName?: string) =>
    post('/note/addImgFile', { noteId, srcPath, objectName }),
  addMixtureImgFile: async (noteId: string, srcPath: string, index: number, objectName?: string) =>
    post('/note/addMixtureImgFile', { noteId, srcPath, index, objectName }),
  batchAddImgFileFromWrite: async (noteId: string, objectNames: Ids, fromNoteId: string) =>
    post('/note/batchAddImgFileFromWrite', { noteId, objectNames: join(objectNames), fromNoteId }),
  addCloudeFileToNote: async (noteId: string, objectName: string) =>
    post('/note/addCloudeFileToNote', { noteId, objectName }),
  ensureImageAttachment: async (noteId: string, objectName: string) =>
    post('/note/ensureImageAttachment', { noteId, objectName }),
  getObjectNameByOldId: async (noteId: string, oldId: string) => post('/note/getObjectNameByOldId', { noteId, oldId }),
  getRealId: async (noteId: string) => post('/note/getRealId', { noteId }),
  getThingsElsewhere: async (noteId: string, ids: Ids) => post('/note/getThingsElsewhere', { noteId, ids: join(ids) }),
  rotateAttachImage: async (noteId: string, objectName: string) =>
    change('/note/rotateAttachImage', { noteId, objectName }),
  rotateMixtureAttachImage: async (noteId: string, objectName: string, pageId: Id) =>
    change('/note/rotateMixtureAttachImage', { noteId, objectName, pageId }),
  cropAttachImage: async (noteId: string, objectName: string, option: ImageCrop) =>
    change('/note/cropAttachImage', { noteId, objectName, option: JSON.stringify(option) }),
  attachmentSrcMiss: async (noteId: string, key: string, index: number) =>
    post('/note/attachmentSrcMiss', { noteId, key, index }),
  getNoteRelations: async (noteId: string) => post('/note/getNoteRelations', { noteId }),
  getNoteRelationDetail: async (noteId: string, textNoteSource: number) =>
    post('/note/getNoteRelationDetail', { noteId, textNoteSource }),
  getTextNoteId: async (textNoteId: string) => post('/note/getTextNoteId', { textNoteId }),
  createNoteRelations: async (noteId: string, textNoteId: string, textNoteSource: number) =>
    post('/note/createNoteRelations', { noteId, textNoteId, textNoteSource }),
  cleanCacheNote: async (type?: string) => post('/note/cleanCache', { type }),

  // note history
  captureNoteHistory: async (record: HistoryCapture) => capture(record),
  captureRichNoteHistory: async (record: HistoryCapture) => capture(record),
  listNoteHistory: async (noteId: string, noteType: string) => get('/note-history/list', { noteId, noteType }),
  readNoteHistory: async (noteId: string, noteType: string, versionId: string) =>
    get('/note-history/read', { noteId, noteType, versionId }),
  deleteNoteHistoryVersion: async (noteId: string, noteType: string, versionId: string) =>
    change('/note-history/delete-version', { noteId, noteType, versionId }),
  restoreNoteHistory: async ({ currentPayload, ...rest }: HistoryRestore) =>
    change('/note-history/restore', { ...rest, currentPayloadJson: JSON.stringify(currentPayload) }),
  createRichNoteFromHistory: async (
    noteId: string,
    noteType: string,
    versionId: string,
    displayVersionNumber?: number,
  ) => change('/note-history/create-rich-note', { noteId, noteType, versionId, displayVersionNumber }),
  createMindNoteFromHistory: async (
    noteId: string,
    noteType: string,
    versionId: string,
    displayVersionNumber?: number,
  ) => change('/note-history/create-mind-note', { noteId, noteType, versionId, displayVersionNumber }),

  // sync
  pushOneNote: async (noteId: string, silent = false) =>
    get('/sync/pushOneNote', { noteId, silent: silent ? '1' : '0' }),
  downloadNote: async (noteId: string, noteType: string, opusAsyncFlag?: Id) =>
    post('/sync/downloadNote', { noteId, noteType, opusAsyncFlag }),
  downloadNoteAttachments: async (noteId: string, noteType: string) =>
    post('/sync/downloadNoteAttachments', { noteId, noteType }),
  shareNote: async (noteId: string, options: Record<string, unknown> = {}) =>
    get('/sync/shareNote', { noteId, ...options }),
  markNoteResErr: async (noteId: string) => get('/sync/markNoteResErr', { noteId }),
  marMixNoteAudioErr: async (noteId: string) => get('/sync/marMixNoteAudioErr', { noteId }),
  syncSchedule: async () => get('/sync/syncSchedule'),
  pushOneSchedule: async (day: string) => get('/sync/pushOneSchedule', { day }),
  syncThings: async () => get('/sync/syncThings'),
  getSyncStatus: async () => get('/sync/status'),
  hasUnsentChanges: async () => get('/sync/hasUnsentChanges'),
  getUnsentDocuments: async () => get('/sync/getUnsentDocuments'),
  pushOneThings: async (id: string) => get('/sync/pushOneThings', { id }),
  pushOneThingsDir: async (id?: string) => get('/sync/pushOneThingsDir', { id }),
  syncBook: async () => get('/sync/syncBook'),
  pushOneBook: async (localId: string) => get('/sync/pushOneBook', { localId }),
  pushOneBookDir: async (localId?: string) => get('/sync/pushOneBookDir', { localId }),

  // tags, folders, recycle bin
  getTagList: async () => get('/tag/list'),
  createTag: async (tagName: string) => change('/tag/create', { tagName }),
  renameTag: async (tagName: string, newName: string) => change('/tag/rename', { tagName, newName }),
  deleteTag: async (tagName: string) => change('/tag/delete', { tagName }),
  getDirList: async () => get('/dir/list'),
  getDirAllList: async () => get('/dir/listAll'),
  createDir: async (dirName: string, pid: string) => change('/dir/create', { dirName, pid }),
  renameDir: async (dirId: string, newName: string) => post('/dir/rename', { dirId, newName }),
  deleteDir: async (dirId: string) => change('/dir/delete', { dirId }),
  removeToRecycle: async (dirId: string) => change('/dir/removeToRecycle', { dirId }),
  updateSort: async (dirId: string, dragEndIdx: number, pid: string) =>
    change('/dir/updateSort', { dirId, dragEndIdx, pid }),
  listInRecycle: async () => get('/recycle/listInRecycle'),
  recycleNote: async (noteId: string) => change('/recycle/recycleNote', { noteId }),
  recoverNote: async (noteId: string) => change('/recycle/recoverNote', { noteId }),
  removeNote: async (noteId: string) => change('/recycle/removeNote', { noteId }),
  removeAllNote: async () => change('/recycle/removeAllNote'),

  // schedules and reports
  getLocalScheduleList: async () => post('/schedule/getScheduleList'),
  applyEventChange: async (eventChange: EventChange) =>
    change('/schedule/applyChange', { changeJson: JSON.stringify(eventChange) }),
  createLocalSchedule: async (fields: Fields<'/schedule/createSchedule'>) => change('/schedule/createSchedule', fields),
  updateLocalSchedule: async (fields: Fields<'/schedule/updateSchedule'>) => change('/schedule/updateSchedule', fields),
  deleteLocalSchedule: async (id: Id, uuid?: string) => change('/schedule/deleteSchedule', { id, uuid }),
  daySchedule: async (day: string) => post('/schedule/daySchedule', { day }),
  dayAllSchedule: async (day: string) => post('/schedule/dayAllSchedule', { day }),
  getScheduleAllByRange: async (startDay: number, endDay: number) =>
    post('/schedule/getScheduleAllByRange', { startDay, endDay }),
  getNeedRemindSchedule: async (day: string, HMTimer: string) =>
    post('/schedule/needRemindSchedule', { day, HMTimer, timeZone: timeZoneHere() }),
  getScheduleDate: async () => post('/schedule/getScheduleDate'),
  getScheduleReportInfo: async (reportDate: string) =>
    post('/scheduleReport/getReportDetailByReportDate', { reportDate }),
  createReportLocal: async (reportDate: string, html: string, type: Id, basedOn: string) =>
    post('/scheduleReport/createReportLocal', { reportDate, html, type, basedOn }),

  // to-dos
  getThings: async (query: Fields<'/things/list'>) => post('/things/list', query),
  getThingsAll: async (query: Fields<'/things/listAll'>) => post('/things/listAll', query),
  getTodayThings: async (query: Fields<'/things/todayList'>) => post('/things/todayList', query),
  addThings: async (fields: Fields<'/things/add'>) => post('/things/add', fields),
  updateThings: async (fields: Fields<'/things/updateThings'>) => post('/things/updateThings', fields),
  updateThingsTitle: async (fields: Fields<'/things/update'>) => change('/things/update', fields),
  setThingsIsTop: async (fields: Fields<'/things/setIsTop'>) => change('/things/setIsTop', fields),
  moveThingsFolder: async (fields: Fields<'/things/moveFolder'>) => change('/things/moveFolder', fields),
  batchUpdateThings: async (list: readonly object[]) =>
    change('/things/batchUpdateThings', { json: JSON.stringify(list) }),
  deleteThings: async (id: string) => change('/things/setIsDel', { id }),
  thingsDone: async (id: string, isDone = 1) => change('/things/setIsDone', { id, isDone }),
  getNeedRemindThing: async (day: string, HMTimer: string) => post('/things/getNeedRemindThing', { day, HMTimer }),
  getThingAllByRange: async (startDay: number, endDay: number) =>
    post('/things/getThingAllByRange', { startDay, endDay }),
  getDayAll: async (day: string) => post('/things/getDayAll', { day }),
  getTheDayAll: async (day: string) => post('/things/getTheDayAll', { day }),
  getThingsDirList: async () => post('/things/getDirListV2'),
  addThingsDirList: async (dirName: string) => change('/things/createDir', { dirName }),
  updateThingsDir: async (fields: Fields<'/things/renameDir'>) => post('/things/renameDir', fields),
  deleteThingsDir: async (localId: string) => change('/things/deleteDir', { localId }),
  getThingsDir: async (localId: string) => post('/things/getDir', { localId }),

  // follow-star regions
  getNumbles: async (days?: number) => post('/nimble/list', { days }),
  updateNumble: async (localId: string, content: string) => post('/nimble/update', { localId, content }),
  setTopNumble: async (fields: Fields<'/nimble/setIsTop'>) => change('/nimble/setIsTop', fields),
  delNumble: async (localId: string) => change('/nimble/setIsDel', { localId }),

  // books
  /** Swaps the two: in the core `order` is the direction, on the shelf it is the field. */
  getBooks: async ({ orderBy, order, ...query }: Fields<'/book/listV2'>) =>
    post('/book/listV2', {
      ...query,
      ...(order !== undefined && { orderBy: order }),
      ...(orderBy !== undefined && { order: orderBy }),
    }),
  getBook: async (localId: string) => post('/book/getBook', { localId }),
  addBook: async (fields: Fields<'/book/add'>) => change('/book/add', fields),
  updateBook: async (localId: string, fields: Record<string, unknown>) =>
    change('/book/update', { ...fields, localId }),
  updateBookTop: async (localId: string, flag: number) => change('/book/updateTop', { localId, flag }),
  updateBookStatus: async (localId: string, transferStatus: number) =>
    post('/book/updateStatus', { localId, transferStatus }),
  moveBookFolder: async (fields: Fields<'/book/moveFolder'>) => change('/book/moveFolder', fields),
  deleteBook: async (localId: string) => change('/book/remove', { localId }),
  addBookMapping: async (localId: string) => get('/book/addBookMapping', { localId }),
  getBookDirList: async () => post('/book/getDirList'),
  getBookDir: async (localId: string) => post('/book/getDir', { localId }),
  addBookDirList: async (name: string, sourceFrom: number, parentFolderLocalId: string) =>
    change('/book/createDir', { name, sourceFrom, parentFolderLocalId }),
  updateBookDirName: async (fields: Fields<'/book/renameDir'>) => post('/book/renameDir', fields),
  updateBookDirPId: async (fields: Fields<'/book/updatePid'>) => change('/book/updatePid', fields),
  deleteBookDir: async (localId: string) => change('/book/deleteDir', { localId }),
  getBookNoteList: async (bookCloudId?: string) => post('/book/getBookNoteList', { bookCloudId }),
  deleteBookNote: async (noteCloudId: string) => change('/book/deleteBookNote', { noteCloudId }),
  deleteBookNoteImg: async (noteCloudId: string, objectName: string) =>
    change('/book/deleteBookNoteImg', { noteCloudId, objectName }),
  cleanCacheBook: async (type?: string) => post('/book/cleanCache', { type }),
  testProxy: async (type: string, host?: string, port?: string) => post('/common/testProxy', { type, host, port }),
}

interface HistoryCapture {
  noteId: string
  noteType: string
  reason: string
  sessionId: string
  sessionEpoch: number
  payload: unknown
}

interface HistoryRestore {
  noteId: string
  noteType: string
  versionId: string
  sessionId: string
  sessionEpoch: number
  currentPayload: unknown
  /** Of the text that is shown. */
  revision: string
}

const capture = ({ payload, ...rest }: HistoryCapture) =>
  post('/note-history/capture', { ...rest, payloadJson: JSON.stringify(payload) })

/** An undefined field would be sent empty, which the core reads as the revision before any pull. */
const ofRevision = (revision: Revision) => (revision === undefined ? {} : { revision })

const join = (ids: Ids): string => (typeof ids === 'string' ? ids : ids.join(','))
