import type { ChatStoreRoutes } from './assistant/chat_store.ts'
import type { BookFolderRecord, BookNoteRecord, BookRecord, ListedBookFolder } from './model/book_model.ts'
import type { ListedFolder, NoteFolder } from './model/folder_model.ts'
import type { NimbleRecord } from './model/nimble_model.ts'
import type {
  NoteHistoryCaptureResult,
  NoteHistoryPreview,
  NoteHistoryRestoreAnswer,
  NoteHistoryVersionSummary,
} from './model/note_history_model.ts'
import type { AttachmentChange, MindPosition, NoteJson, NoteListRecord, StoredNote } from './model/note_model.ts'
import type { NoteRelation } from './model/note_relations_model.ts'
import type { ScheduleRecord, ScheduleReportRecord } from './model/schedule_model.ts'
import type { SyncStatus } from './model/sync_status.ts'
import type { NoteTag } from './model/tag_model.ts'
import type { ListedThingsDir, ThingsDirRecord, ThingsRecord } from './model/things_model.ts'

/**
 * The core's HTTP routes: what each takes and what its answer carries in `data`. The pages' client and the core's
 * controllers both read this table, so a route exists for the compiler only once it stands here.
 * A route may be called with a query, a form or JSON; fields of the body override those of the query.
 */
export interface CoreRoutes extends ChatStoreRoutes {
  /**
   * With a `count` only so many, and the flagged ones, which most views show first. `withoutPreviews` leaves out each
   * `summaryHtml`, which is half of the answer.
   */
  '/list/list': {
    params: {
      dirName?: string
      tagIds?: string
      orderType?: number
      ascType?: number
      count?: number
      withoutPreviews?: 1
    }
    data: StoredNote[]
  }
  /** The `summaryHtml` of each of these notes; their ids are joined by ",". */
  '/list/getPreviews': { params: { noteIds: string }; data: (string | null)[] }
  '/list/listInDirById': { params: { dirId: string }; data: StoredNote[] }
  '/list/listTop': { params: {}; data: StoredNote[] }
  '/list/updateNoteSort': WithoutDraft<{ params: { noteId: string; dragEndIdx: number; dir?: string }; data: true }>
  // these four and "/list/move" take one id, or several joined by ","
  '/list/setTop': WithoutDraft<{ params: OfNote; data: UpdateTime }>
  '/list/cancelTop': WithoutDraft<{ params: OfNote; data: UpdateTime }>
  '/list/setEncrypt': WithoutDraft<{ params: OfNote; data: UpdateTime }>
  '/list/cancelEncrypt': WithoutDraft<{ params: OfNote; data: UpdateTime }>
  '/list/renameNote': { params: { noteId: string; noteName?: string }; data: UpdateTime }
  '/list/updateTag': WithoutDraft<{ params: { noteId: string; tagIds?: string }; data: true }>
  '/list/updateNoteViewMode': { params: { noteId: string; mode: number; type?: number }; data: true }
  '/list/isNoteHasKeyword': { params: { keyword: string; noteId: string }; data: true }
  '/list/move': WithoutDraft<{ params: { noteId: string; dir: string; dirName: string }; data: true }>
  '/list/getById': { params: OfNote; data: StoredNote | undefined }

  '/note/getDetail': { params: OfNote; data: NoteDetail }
  /** Gives a damaged note the last version that was kept here, or what the cloud has. */
  '/note/mendNote': { params: OfNote & { source: 'version' | 'cloud' }; data: true }
  '/note/getRealId': { params: OfNote; data: OfNote }
  /** Those of the to-dos, joined by ",", that stand in another text as well. */
  '/note/getThingsElsewhere': { params: { noteId: string; ids: string }; data: string[] }
  '/note/getNoteQuickLookById': { params: OfNote; data: unknown }
  '/note/getImages': { params: { noteId: string; type: string; pageIndex?: number }; data: string[] }
  '/note/setMceStyle': {
    params: { noteId: string; extContent?: string; mceStyle?: string | number }
    data: UpdateTime
  }
  '/note/createNote': {
    params: NewNotePlace & {
      html?: string
      contentText?: string
      mceStyle?: string | number
      /** For a request that may come twice: a note with this id is not made again. */
      noteId?: string
    }
    data: CreatedNote
  }
  /** `content` is JSON text. */
  '/note/createMindNote': { params: NewNotePlace & { content?: string }; data: CreatedNote }
  '/note/createMixtureNote': { params: NewNotePlace & { contentText?: string }; data: CreatedNote }
  '/note/copyRichNote': WithoutDraft<{ params: OfNote; data: CreatedNote }>
  '/note/copyMindNote': WithoutDraft<{ params: OfNote; data: CreatedNote }>
  /** With a name for a new title, which is stored with the text or not at all. */
  '/note/saveRichNote': {
    params: OfRevision & CopyName & { contentText?: string; html?: string; extContent?: string; version?: string }
    data: UpdateTime
  }
  '/note/saveRichNoteName': { params: CopyName; data: UpdateTime }
  /** `html` is JSON text. */
  '/note/saveEditNote': { params: OfRevision & { html: string }; data: true }
  '/note/saveComplexNote': {
    params: OfRevision & { content: string; summary?: string; html?: string }
    data: UpdateTime
  }
  /**
   * The conflict copy of the content with this revision, made with `content` if there is none yet. Name and lock count
   * only when the original is gone for good.
   */
  '/note/copyForDraft': {
    params: NoteName & {
      type: string
      revision?: string
      /** Of edits from an earlier run: a copy in which somebody has written since then is left alone. */
      time?: string | number
      content?: string
      isEncrypt?: string | number
      summary?: string
      dir?: string
    }
    data: StoredNote
  }
  '/note/saveComplexNoteName': { params: NoteName; data: UpdateTime }
  '/note/saveComplexNoteText': {
    params: OfRevision & { filename: string; html: string; blockId: string | number }
    data: { detail: NoteJson; updateTime: UpdateTime }
  }
  '/note/saveComplexNoteMind': {
    params: OfRevision & { filename: string; mindData: string; pngData: string; blockId: string | number }
    data: { detail: NoteJson; updateTime: UpdateTime }
  }
  '/note/complexPageOCR': { params: { noteId: string; pageId?: string | number }; data: OfNote }
  /** `wordsList` is JSON text. */
  '/note/complexToHtml': {
    params: { wordsList: string }
    data: { html: string; ocrInfo: unknown; contentText: string }
  }
  '/note/saveMindNote': {
    params: OfRevision & { mindData: string; filename?: string }
    data: NoteJson & { updateTime: UpdateTime }
  }
  '/note/saveMindNoteName': { params: CopyName; data: UpdateTime }
  '/note/saveMindNotePos': {
    params: OfRevision & { posData: string; blockId?: string | number; png?: string }
    data: { updateTime: UpdateTime; mindThumbnail: string }
  }
  '/note/saveRecordNote': {
    params: OfRevision & { content: string; summary: string; html?: string }
    data: StoredFile
  }
  '/note/saveRecordContent': { params: OfRevision & { content: string; summary?: string }; data: UpdateTime }
  '/note/saveRecordNoteName': { params: NoteName; data: UpdateTime }
  '/note/saveMeetingsummary': { params: OfRevision & { content: string }; data: UpdateTime }
  '/note/saveMixtureNote': { params: OfRevision & { content: string; summary?: string }; data: undefined }
  '/note/saveMixtureRecordNote': { params: OfRevision & { content: string }; data: StoredFile }
  /** Here and below, `pageId` finds the page wherever it stands by now; without it, `index` is its position. */
  '/note/saveRichMixtureNote': {
    params: OfRevision & { index: number; pageId?: number; content: string; hwCount?: number; summary?: string }
    data: MixtureDetail
  }
  '/note/saveCaptureMixtureNote': {
    params: { noteId: string; index: number; filePath: string; pageId?: number }
    data: StoredFile
  }
  '/note/addMixtureNote': WithoutDraft<{ params: OfRevision & { index: number; pageId?: number }; data: MixtureDetail }>
  '/note/copyMixtureNote': WithoutDraft<{ params: OfPage & OfRevision; data: MixtureDetail }>
  '/note/deleteMixtureNote': WithoutDraft<{ params: OfPage & OfRevision; data: MixtureDetail }>
  /** `pageIds`: every page's id in the new order, joined by ",". */
  '/note/moveMixtureNote': WithoutDraft<{ params: OfRevision & { pageIds: string }; data: UpdateTime }>
  '/note/updateMixturePageState': WithoutDraft<{
    params: OfPage & OfRevision & { pageState: number }
    data: UpdateTime
  }>
  '/note/addChange': { params: OfRevision & { filename?: string; data: string }; data: AttachmentChange['fid'] }
  '/note/addMindPngFile': { params: { noteId: string; pngData: string; objectName?: string }; data: string }
  '/note/addImgFile': {
    params: { noteId: string; srcPath: string; objectName?: string }
    data: { objectName: string; imagePath: string }
  }
  '/note/addMixtureImgFile': {
    params: { noteId: string; srcPath: string; index: number; objectName?: string }
    data: { objectName: string; imagePath: string; updateTime: UpdateTime; attachmentSrc: Record<string, string> }
  }
  /** `objectNames` are joined by ",". */
  '/note/batchAddImgFileFromWrite': { params: { noteId: string; objectNames: string; fromNoteId: string }; data: {} }
  '/note/addCloudeFileToNote': {
    params: OfObject
    data: { objectName: string; imagePath: string; updateTime: UpdateTime }
  }
  '/note/ensureImageAttachment': { params: OfObject; data: { objectName: string; updateTime: UpdateTime } }
  '/note/getObjectNameByOldId': { params: { noteId: string; oldId: string }; data: { objectName: string } }
  '/note/rotateAttachImage': WithoutDraft<{ params: OfObject; data: ChangedImage }>
  '/note/rotateMixtureAttachImage': WithoutDraft<{ params: OfObject & { pageId: string | number }; data: ChangedImage }>
  /** `option` is the JSON text of an `ImageCrop`. */
  '/note/cropAttachImage': WithoutDraft<{ params: OfObject & { option: string }; data: ChangedImage }>
  '/note/attachmentSrcMiss': { params: { noteId: string; key: string; index: number }; data: UpdateTime }
  '/note/getNoteRelations': { params: OfNote; data: NoteRelation[] }
  '/note/getNoteRelationDetail': {
    params: { noteId: string; textNoteSource: number }
    data: { richId: string; richItem: StoredNote; richDetail: NoteJson; revision?: string }
  }
  '/note/getTextNoteId': {
    params: { textNoteId: string }
    data: { noteId: string; type: string; textNoteSource: number } | undefined
  }
  '/note/createNoteRelations': {
    params: { noteId: string; textNoteId: string; textNoteSource: number }
    data: undefined
  }
  '/note/cleanCache': { params: { type?: string }; data: true }

  '/note-history/capture': {
    params: OfHistory & {
      reason: string
      sessionId: string
      sessionEpoch: number
      payloadJson: string
    }
    data: NoteHistoryCaptureResult
  }
  /** The newest first. */
  '/note-history/list': { params: OfHistory; data: NoteHistoryVersionSummary[] }
  '/note-history/read': { params: OfVersion; data: NoteHistoryPreview }
  '/note-history/delete-version': WithoutDraft<{ params: OfVersion; data: NoteHistoryVersionSummary[] }>
  '/note-history/restore': WithoutDraft<{
    params: OfVersion & OfRevision & { sessionId: string; sessionEpoch: number; currentPayloadJson: string }
    data: NoteHistoryRestoreAnswer
  }>
  '/note-history/create-rich-note': WithoutDraft<{
    params: OfVersion & { displayVersionNumber?: number }
    data: StoredNote
  }>
  '/note-history/create-mind-note': WithoutDraft<{
    params: OfVersion & { displayVersionNumber?: number }
    data: StoredNote
  }>

  '/sync/status': { params: {}; data: SyncStatus }
  '/sync/hasUnsentChanges': { params: {}; data: boolean }
  /** The names of documents that were edited here and not uploaded since. */
  '/sync/getUnsentDocuments': { params: {}; data: string[] }
  /** `silent` is "1" or "0". */
  '/sync/pushOneNote': { params: { noteId: string; silent?: string }; data: unknown }
  '/sync/downloadNote': { params: { noteId: string; noteType: string; opusAsyncFlag?: string | number }; data: boolean }
  '/sync/downloadNoteAttachments': { params: { noteId: string; noteType: string }; data: boolean }
  '/sync/shareNote': { params: { noteId: string; [option: string]: unknown }; data: unknown }
  '/sync/markNoteResErr': { params: OfNote; data: string }
  '/sync/marMixNoteAudioErr': { params: OfNote; data: string }
  '/sync/syncSchedule': { params: {}; data: true }
  '/sync/pushOneSchedule': { params: { day: string }; data: true }
  '/sync/syncThings': { params: {}; data: true }
  '/sync/pushOneThings': { params: { id: string }; data: ThingsRecord | true }
  '/sync/pushOneThingsDir': { params: { id?: string }; data: true }
  '/sync/syncBook': { params: {}; data: true }
  '/sync/pushOneBook': { params: OfRecord; data: BookRecord[] }
  '/sync/pushOneBookDir': { params: { localId?: string }; data: true }

  '/tag/list': { params: {}; data: NoteTag[] }
  '/tag/create': WithoutDraft<{ params: { tagName: string }; data: NoteTag }>
  '/tag/rename': WithoutDraft<{ params: { tagName: string; newName: string }; data: true }>
  '/tag/delete': WithoutDraft<{ params: { tagName: string }; data: true }>

  '/dir/list': { params: {}; data: ListedFolder[] }
  '/dir/listAll': { params: {}; data: NoteFolder[] }
  '/dir/create': WithoutDraft<{ params: { dirName: string; pid: string }; data: NoteFolder }>
  '/dir/rename': { params: { dirId: string; newName: string }; data: true }
  '/dir/delete': WithoutDraft<{ params: { dirId: string }; data: true }>
  '/dir/removeToRecycle': WithoutDraft<{ params: { dirId: string }; data: true }>
  '/dir/updateSort': WithoutDraft<{ params: { dirId: string; dragEndIdx: number; pid: string }; data: true }>

  '/recycle/listInRecycle': { params: {}; data: StoredNote[] }
  // one id, or several joined by ",": each answer waits for a write of the whole list
  '/recycle/recycleNote': WithoutDraft<{ params: OfNote; data: undefined }>
  '/recycle/recoverNote': WithoutDraft<{ params: OfNote; data: true }>
  '/recycle/removeNote': WithoutDraft<{ params: OfNote; data: undefined }>
  '/recycle/removeAllNote': WithoutDraft<{ params: {}; data: undefined }>

  /** `changeJson`: an `EventChange`; data is the event as it is now */
  '/schedule/applyChange': WithoutDraft<{ params: { changeJson: string }; data: ScheduleRecord }>
  '/schedule/getScheduleList': { params: {}; data: ScheduleRecord[] }
  '/schedule/createSchedule': WithoutDraft<{ params: Fields; data: ScheduleRecord | undefined }>
  '/schedule/updateSchedule': WithoutDraft<{ params: Fields; data: ScheduleRecord | string | undefined }>
  '/schedule/deleteSchedule': WithoutDraft<{
    params: { id: number | string; uuid?: string }
    data: ScheduleRecord | string | undefined
  }>
  '/schedule/daySchedule': { params: { day: string }; data: ScheduleRecord[] }
  '/schedule/dayAllSchedule': { params: { day: string }; data: ScheduleRecord[] }
  '/schedule/getScheduleAllByRange': { params: Range; data: ScheduleRecord[] }
  '/schedule/needRemindSchedule': { params: Reminder; data: (ScheduleRecord & { series: string })[] }
  '/schedule/getScheduleDate': { params: {}; data: string[] }

  '/scheduleReport/getReportDetailByReportDate': { params: { reportDate?: string }; data: ScheduleReportRecord | null }
  '/scheduleReport/createReportLocal': {
    params: { reportDate: string; html: string; type: string | number; basedOn?: string }
    data: ScheduleReportRecord | undefined
  }

  '/things/list': { params: ThingsQuery; data: ThingsRecord[] }
  '/things/listAll': { params: ThingsQuery; data: ThingsRecord[] }
  '/things/todayList': { params: ThingsQuery; data: ThingsRecord[] }
  '/things/add': { params: NewThing; data: string }
  '/things/update': WithoutDraft<{ params: { id: string; title: string }; data: undefined }>
  '/things/updateThings': { params: { id: string; [field: string]: unknown }; data: undefined }
  /** `json` is the JSON text of a list of to-dos. With code 404, data are the ids of those that are not here. */
  '/things/batchUpdateThings': WithoutDraft<{ params: { json: string }; data: string[] | undefined }>
  '/things/setIsTop': WithoutDraft<{ params: { id: string; isTop: number }; data: undefined }>
  '/things/setIsDel': WithoutDraft<{ params: { id: string }; data: undefined }>
  '/things/setIsDone': WithoutDraft<{ params: { id: string; isDone?: number }; data: undefined }>
  '/things/moveFolder': WithoutDraft<{ params: { id: string; localId: string }; data: true }>
  '/things/getNeedRemindThing': { params: Reminder; data: ThingsRecord[] }
  '/things/getThingAllByRange': { params: Range; data: ThingsRecord[] }
  '/things/getDayAll': { params: { day: string }; data: ThingsRecord[] }
  '/things/getTheDayAll': { params: { day: string }; data: ThingsRecord[] }
  '/things/getDirListAll': { params: {}; data: ListedThingsDir[] }
  '/things/getDirList': { params: {}; data: ListedThingsDir[] }
  '/things/getDirListV2': { params: {}; data: (ListedThingsDir | TodayEntry)[] }
  '/things/createDir': WithoutDraft<{ params: { dirName: string }; data: ThingsDirRecord }>
  '/things/renameDir': { params: { localId: string; newName: string }; data: true }
  '/things/deleteDir': WithoutDraft<{ params: { localId: string; isDeleteThings?: boolean }; data: true }>
  '/things/getDir': { params: OfRecord; data: ThingsDirRecord }

  '/nimble/list': { params: { days?: number }; data: NimbleRecord[] }
  '/nimble/update': { params: { localId: string; content: string }; data: undefined }
  '/nimble/setIsTop': WithoutDraft<{ params: { localId: string; isTop: boolean }; data: undefined }>
  '/nimble/setIsDel': WithoutDraft<{ params: OfRecord; data: undefined }>
  '/nimble/duringList': { params: { startTime: number }; data: NimbleRecord[] }

  '/book/list': { params: BookQuery; data: BookRecord[] }
  '/book/listV2': { params: BookQuery; data: BookRecord[] }
  '/book/listAll': { params: BookQuery; data: BookRecord[] }
  '/book/getBook': { params: OfRecord; data: BookRecord | undefined }
  '/book/add': WithoutDraft<{ params: Fields; data: string }>
  '/book/update': WithoutDraft<{ params: { localId: string; [field: string]: unknown }; data: undefined }>
  '/book/updateTop': WithoutDraft<{ params: { localId: string; flag: number }; data: true }>
  '/book/updateStatus': { params: { localId: string; transferStatus: number }; data: undefined }
  '/book/moveFolder': WithoutDraft<{ params: { localId: string; localDirId: string }; data: true }>
  '/book/remove': WithoutDraft<{ params: OfRecord; data: undefined }>
  '/book/addBookMapping': { params: OfRecord; data: undefined }
  '/book/getDirList': { params: { parentFolderId?: string }; data: ListedBookFolder[] }
  '/book/getDirListAll': { params: { parentFolderId?: string }; data: BookFolderRecord[] }
  '/book/getDir': { params: OfRecord; data: BookFolderRecord }
  '/book/createDir': WithoutDraft<{
    params: { name: string; sourceFrom: number; parentFolderLocalId: string }
    data: BookFolderRecord
  }>
  '/book/renameDir': { params: { localId: string; newName: string }; data: true }
  '/book/updatePid': WithoutDraft<{
    params: { localId: string; parentFolderId: string; seq?: number }
    data: BookFolderRecord[]
  }>
  '/book/deleteDir': WithoutDraft<{ params: OfRecord; data: BookFolderRecord }>
  '/book/getBookNoteList': { params: { bookCloudId?: string }; data: BookNoteRecord[] }
  '/book/deleteBookNote': WithoutDraft<{ params: { noteCloudId: string }; data: BookNoteRecord }>
  '/book/deleteBookNoteImg': WithoutDraft<{
    params: { noteCloudId: string; objectName: string }
    /** `status` is 1 when the note has gone with its last picture. */
    data: { noteCloudId: string; objectName: string; status: number }
  }>
  '/book/cleanCache': { params: { type?: string }; data: true }

  '/common/testProxy': { params: { type: string; host?: string; port?: string }; data: boolean }
}

export type CoreRoute = keyof CoreRoutes

/** A change that only its request holds: pages send it with `change`, and ask before they end without an answer. */
type WithoutDraft<Route> = Route & { readonly hasNoDraft: true }
export type RouteWithoutDraft = {
  [R in CoreRoute]: CoreRoutes[R] extends { readonly hasNoDraft: true } ? R : never
}[CoreRoute]

/** The answer to every route; success is code 200. It travels with HTTP status 200 unless the core itself failed. */
export interface CoreAnswer<T = unknown> {
  readonly code: number
  readonly msg: string
  readonly data?: T | undefined
}

/** What the core sees of a route's parameters: queries and forms carry only text. */
export type ReceivedParams<R extends CoreRoute> = {
  [K in keyof CoreRoutes[R]['params']]: OrText<CoreRoutes[R]['params'][K]>
}
type OrText<T> = T extends number | boolean | null ? T | string : T

/** When the note was changed, in ms. */
type UpdateTime = number
type Fields = Record<string, unknown>
type OfNote = { noteId: string }
type OfRecord = { localId: string }
type OfPage = { noteId: string; pageId: string | number }
type OfObject = { noteId: string; objectName: string }
type OfHistory = { noteId: string; noteType: string }
type OfVersion = OfHistory & { versionId: string }
type NoteName = { noteId: string; noteName?: string }
/** Of a conflict copy: the name is that of its text, and the copy goes on saying what it is. */
type CopyName = NoteName & { isConflictCopy?: boolean }
type NewNotePlace = { dirName?: string; dirId?: string; isTop?: string | number; noteName?: string }
/** In ms. */
type Range = { startDay: number; endDay: number }
/** The day as "YYYY-MM-DD", the minute as "HH:mm". */
type Reminder = { day: string; HMTimer: string; timeZone?: string }
type ThingsQuery = { localId?: string; orderBy?: string; order?: string }
type NewThing = { title: string } & Partial<
  Pick<
    ThingsRecord,
    | 'id'
    | 'localId'
    | 'expireTime'
    | 'doneFlag'
    | 'fromNote'
    | 'extInfo'
    | 'advanceTime'
    | 'allDayAdvTime'
    | 'hasScheduleTime'
    | 'configTime'
  >
>
type BookQuery = { localDirId?: string; orderBy?: string; order?: string }
/** Stands before the lists and counts what is due today; its `localId` is "tody". */
type TodayEntry = Pick<ThingsDirRecord, 'localId' | 'name' | 'createTime' | 'updateTime' | 'delFlag'> & {
  length: number
}
/** `revision` as the note's detail gave it, empty for none. A save without it is never refused as `STALE_REVISION`. */
type OfRevision = { noteId: string; revision?: string }
type StoredFile = { updateTime: UpdateTime; name: string }
type MixtureDetail = { prop: StoredNote; note: NoteJson }

/** The routes that store a content which an editor has read and changed. */
export type ContentSaveRoute = {
  [R in CoreRoute]: 'revision' extends keyof CoreRoutes[R]['params'] ? R : never
}[Extract<CoreRoute, `/note/${string}` | '/note-history/restore'>]

export type CreatedNote = NoteListRecord & NoteJson

interface NoteDetail {
  prop?: StoredNote
  note: NoteJson | null
  mindPos: MindPosition[]
  /** Changes whenever a pull replaces the note's content. */
  revision?: string
}

/** Percentages of the picture's width and height. */
export interface ImageCrop {
  translateX: number
  translateY: number
  widthPercent: number
  heightPercent: number
}

export interface ChangedImage {
  noteId: string
  objectName: string
  newPath: string
  newObjectName: string
  updateTime: UpdateTime
}
