import { readFile } from 'node:fs/promises'
import config from '../../../../base/config.ts'
import type { NoteFolder } from '../../../../base/model/folder_model.ts'
import type { NoteListRecord } from '../../../../base/model/note_model.ts'
import type { NoteRelation } from '../../../../base/model/note_relations_model.ts'
import type { NoteTag } from '../../../../base/model/tag_model.ts'
import { safeEncodeURIComponent } from '../../../../base/utils/string_utils.ts'
import type { CloudResponse } from '../../../platform/http/cloud_answer.ts'
import { onlyRecord, onlyRecords } from '../../../platform/http/only_records.ts'
import { type CloudClient, type UploadAnswer, cloudClient } from '../../../platform/http/core_http_client.ts'
import type { UploadFields } from '../../../platform/http/multipart.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { cloudTime } from './cloud_fields.ts'
import {
  type ShareOptions,
  normalizeShareModules,
  normalizeShareOptions,
  normalizeSharePageIndexes,
} from './share_options.ts'

/** A note in the cloud's list. Times may come as text. */
export interface CloudNoteEntry {
  readonly noteId: string
  readonly type: string
  /** 1 once the note is deleted for good; it stays listed. */
  readonly isDel?: number
  readonly appDel?: number
  readonly syntime?: number | string
  readonly protime?: number | string
  readonly [field: string]: unknown
}

interface ChangedNotes {
  readonly entries: readonly CloudNoteEntry[]
  /** No change up to this cloud time is missing. */
  readonly upTo: number
}

/** A list record on its way up, with the file that holds the content. */
export interface NoteUpload extends Partial<NoteListRecord> {
  readonly file: string
  /** The id under which the note goes up: one that holds "local" asks for a cloud id. */
  readonly noteSN: string
  /** 0 for a first upload; only text notes tell. */
  readonly isNew?: 0 | 1
  readonly contentFlag?: number
}

/** The cloud's own answer is in `response`, as text. */
export type NoteUploadAnswer =
  | { readonly code: 0; readonly response: string; readonly params?: unknown }
  | { readonly code: -1; readonly err?: unknown; readonly statusCode?: number; readonly response?: string }

type Answer<T = unknown> = Promise<CloudResponse<T>>

const DETAIL_LIMIT_MS = 180_000
const KINDS = '1,2,10,21,20'
const LIST_ATTEMPTS = 3
const LIST_VERSION = 'version3'
const SHARE_DAYS = 7
const URL = config.URL_NOTE

/** Every call to the cloud's note service. */
export class NoteApi {
  private readonly client: CloudClient
  private readonly user: Pick<UserContext, 'sn' | 'jmqSN'>

  constructor(client = cloudClient, user: Pick<UserContext, 'sn' | 'jmqSN'> = UserContext.getInstance()) {
    this.client = client
    this.user = user
  }

  getAllNotePages(userId: string, syntime: number): Answer<{ pages?: number }> {
    return onlyRecord(this.client.post(URL.get_all_note_pages, { userId, syntime, supportType: KINDS }), 'pages')
  }

  getAllNoteByPage(userId: string, page: number, syntime: number): Answer<CloudNoteEntry[]> {
    const fields = { userId, page, sn: this.user.sn, syntime, supportType: KINDS }
    return onlyRecords(this.client.post(URL.get_all_note_bypage, fields), 'noteId')
  }

  /** All notes that the cloud has changed since then, deleted ones included; undefined when it refuses. */
  async listChangedNotes(userId: string, since: number): Promise<ChangedNotes | undefined> {
    const entries: CloudNoteEntry[] = []
    for (let attempt = 1; ; attempt++) {
      const pages = await this.readPages(userId, since)
      if (!pages) return undefined
      entries.push(...pages.entries)
      if (pages.isWhole) return { entries, upTo: pages.upTo }
      if (attempt === LIST_ATTEMPTS) return { entries, upTo: since }
    }
  }

  /** A note that another device changes meanwhile moves to another page, and the rest moves up or down behind it. */
  private async readPages(userId: string, since: number) {
    const { data: count } = await this.getAllNotePages(userId, since)
    if (count.code !== 200) return undefined
    const pages = Number(count.data?.pages)
    const entries: CloudNoteEntry[] = []
    if (!pages) return { entries, upTo: since, isWhole: true }
    // A page that has been read may change while the next ones are: only times from before the second page are safe to
    // go on from. The newest are at either end of the list, as a rule.
    const last = pages > 1 ? (await this.getAllNoteByPage(userId, pages, since)).data : undefined
    if (last && last.code !== 200) return undefined
    let upTo = latestTime(last?.data ?? [], since)
    let isWhole = true
    for (let page = 1; page <= pages; page++) {
      const { data: answer } = await this.getAllNoteByPage(userId, page, since)
      if (answer.code !== 200) return undefined
      // The cloud has counted this page, so what it lacks is missing.
      isWhole &&= !!answer.data?.length || !!answer.hasGaps
      entries.push(...(answer.data ?? []))
      if (page === 1) upTo = latestTime(entries, upTo)
    }
    const { data: now } = await this.getAllNotePages(userId, since)
    const isMoved = new Set(entries.map((entry) => entry.noteId)).size < entries.length
    return { entries, upTo, isWhole: isWhole && !isMoved && Number(now.data?.pages) === pages }
  }

  getAllNoteContainEncrypt(userId: string, syntime: number): Answer {
    return this.client.post(URL.get_all_note_contain_encrypt, { userId, version: LIST_VERSION, syntime })
  }

  getAllNote(userId: string, syntime: number): Answer {
    return this.client.post(URL.get_all_note_list, { userId, version: LIST_VERSION, syntime })
  }

  /** Fails with "timeout" when the cloud takes too long over it. */
  async getNoteDetail(id: string): Answer<Record<string, unknown>> {
    const late = Promise.withResolvers<never>()
    const timer = setTimeout(() => late.reject(new Error('timeout')), DETAIL_LIMIT_MS)
    try {
      const answer = this.client.post<Record<string, unknown>>(URL.get_note_detail, { id })
      return await Promise.race([answer, late.promise])
    } finally {
      clearTimeout(timer)
    }
  }

  getNoteIdByLocalId(userId: string, localId: string): Answer<string> {
    return this.client.post(URL.getNoteIdByLocalId, { userId, localId })
  }

  uploadNoteFile(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.upload(URL.upload_note_file, note, { ...ofEveryKind(note, '1'), wavTime: 0 })
  }

  uploadMindNoteFile(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.upload(URL.upload_mind_note_file, note, ofEveryKind(note, '21'))
  }

  uploadRecordFile(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.upload(URL.upload_record_file, note, { ...ofEveryKind(note, '2'), wavTime: note.wavTime ?? 0 })
  }

  uploadMixNote(note: NoteUpload): Promise<NoteUploadAnswer> {
    const { wavTime = 0, contentFlag = 0 } = note
    return this.upload(URL.uploadMixNote, note, { ...ofEveryKind(note, '20'), wavTime, contentFlag })
  }

  uploadSmallNote(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.upload(URL.upload_small_note_file, note, {
      tempId: /local/i.test(note.noteSN) ? note.noteSN : '',
      version: note.version ?? '',
      isNew: note.isNew,
      oldNoteId: note.oldNoteId ?? '',
      tag: note.tagIds,
      syntime: note.syntime,
      dir: note.dir ?? '0',
      dirName: note.dirName ?? '默认',
      isTop: note.isTop ?? 0,
      topTime: note.topTime,
    })
  }

  updateJmqNote(record: object): Answer {
    return this.client.post(URL.update_jmq_note, record)
  }

  updateJmqNoteNew(record: object): Answer<{ updateTime?: number; protime?: number }> {
    return onlyRecord(this.client.post(URL.update_jmq_note_new, record), 'protime', 'updateTime')
  }

  deleteNote(userId: string, noteId: string): Answer {
    return this.client.post(URL.delete_note, { userId, noteId })
  }

  /** `noteIds` is the JSON text of a list, here and below. */
  removeToRecycle(userId: string, noteIds: string): Answer {
    return this.client.post(URL.removeToRecycle, { userId, noteIds })
  }

  recoverNoteList(userId: string, noteIds: string): Answer {
    return this.client.post(URL.recover_note_list, { userId, noteIds })
  }

  deleteNoteList(userId: string, noteIds: string): Answer {
    return this.client.post(URL.delete_note_list, { userId, noteIds })
  }

  getRecycleNoteList(userId: string): Answer {
    return this.client.post(URL.getRecycleNoteList, { userId })
  }

  getDirList(userId: string, synTime = 0): Answer<NoteFolder[]> {
    const order = { orderField: 'create_time', orderType: 'desc' }
    return onlyRecords(this.client.post(URL.getListAllByUserId, { userId, ...order, synTime }), 'dirId')
  }

  updateDirListNew(userId: string, folders: readonly object[]): Answer<NoteFolder[]> {
    return this.client.post(URL.updateDirListNew, { userId, dirArray: JSON.stringify(folders) })
  }

  updateDirRelationship(relations: readonly { dirId: string; pId: string }[]): Answer {
    return this.client.post(URL.updateDirRelationship, { relationArray: JSON.stringify(relations) })
  }

  updateDirList(userId: string, dirArray: unknown): Answer {
    return this.client.post(URL.update_dir_list, { userId, dirArray })
  }

  updateDir(
    userId: string,
    {
      dirName,
      sort,
      dirId,
      tempId,
      createTime,
    }: Pick<NoteFolder, 'dirName' | 'sort' | 'dirId' | 'tempId' | 'createTime'>,
  ): Answer {
    return this.client.post(URL.update_dir, { userId, dirName, sort, encrypt: 0, dirId, tempId, createTime })
  }

  delDir(userId: string, dirId: string): Answer {
    return this.client.post(URL.del_dir, { userId, dirId })
  }

  getNoteTag(userId: string): Answer<NoteTag[]> {
    return onlyRecords(this.client.post(URL.get_note_tag, { userId }), 'tagId')
  }

  updateTag(
    userId: string,
    { tagName, tagId, tempId, createTime, updateTime }: NoteTag,
  ): Answer<Pick<NoteTag, 'tagId' | 'tempId'> & Partial<NoteTag>> {
    return this.client.post(URL.update_tag, { userId, tag: tagName, tagId, tempId, createTime, updateTime })
  }

  updateTagsList(userId: string, tagArray: unknown): Answer {
    return this.client.post(URL.update_tags_list, { userId, tagArray })
  }

  delTag(userId: string, tagId: string): Answer {
    return this.client.post(URL.del_tag, { userId, tagId })
  }

  getNoteRelations(userId: string, syntime = 0): Answer<{ list?: NoteRelation[] }> {
    return onlyRecords(this.client.post(URL.getNoteRelations, { userId, syntime }), 'noteId')
  }

  saveNoteRelation(userId: string, relationJson: string): Answer<NoteRelation[]> {
    return onlyRecords(this.client.post(URL.saveNoteRelation, { userId, relationJson }), 'noteId')
  }

  /** Code 601 means that no password is set. */
  getNoteReadPwd(userId: string): Answer<{ readPwd?: string }> {
    return this.client.post(config.NOTE_PWD.getNoteReadPwd, { userId })
  }

  shareMindNote(userId: string, noteId: string, days = SHARE_DAYS, restricted = 1): Promise<UploadAnswer> {
    return this.client.requestData(URL.share_mind_note, { userId, noteId, days, restricted, timeLimit: 0 })
  }

  shareNoteNewPc(noteId: string, days = SHARE_DAYS, restricted = 1): Promise<UploadAnswer> {
    return this.client.requestData(URL.share_note_new_pc, { noteId, days, restricted, timeLimit: 0 })
  }

  recordSharePc(noteId: string, options: ShareOptions = {}): Promise<UploadAnswer> {
    const pages = normalizeSharePageIndexes(options)
    return this.client.requestData(URL.record_share_pc_new, {
      noteId,
      ...normalizeShareOptions(options),
      modules: normalizeShareModules(options),
      ...(pages ? { pages, pageIndexes: pages, pageIndexs: pages, pagesNumbers: pages } : {}),
    })
  }

  mixtureSharePc(noteId: string, userId: string, days = SHARE_DAYS): Promise<UploadAnswer> {
    return this.client.requestData(URL.shareMixNote, { noteId, timeLimit: 0, userId, days })
  }

  async smallNoteSharePc(note: Pick<NoteListRecord, 'noteId'> & Partial<NoteListRecord>): Promise<NoteUploadAnswer> {
    const { noteId, noteName, userId, createTime, updateTime } = note
    const answer = await this.client.requestData(URL.small_note_share_pc, {
      noteId,
      noteName,
      userId,
      createTime,
      updateTime,
      days: SHARE_DAYS,
      restricted: 1,
      deviceVersion: '0.0.0.0',
      timeLimit: 0,
    })
    return answer.code === 0 ? { code: 0, response: answer.response, params: note } : answer
  }

  getOcrServiceInfo(userId: string): Answer {
    return this.client.post(URL.get_ocr_service_info, { userId })
  }

  /** `parameter` is JSON text. */
  async uploadOrcTransfer(job: { filePath: string; url: string; app_id: string; parameter: string }): Answer {
    const body = {
      header: { app_id: job.app_id, did: '', uid: '', status: 3 },
      parameter: JSON.parse(job.parameter) as unknown,
      payload: { jpg: { encoding: 'jpg', status: 3, image: await readFile(job.filePath, 'base64') } },
    }
    return this.client.http(job.url, body, { headers: { app_id: job.app_id } })
  }

  private async upload(url: string, note: NoteUpload, fields: UploadFields): Promise<NoteUploadAnswer> {
    try {
      const answer = await this.client.requestData(url, {
        file: { path: note.file },
        noteName: safeEncodeURIComponent(note.noteName ?? ''),
        summary: safeEncodeURIComponent(note.summary ?? ''),
        noteSN: note.noteSN,
        userId: note.userId,
        createTime: note.createTime,
        updateTime: note.updateTime,
        appDel: note.appDel,
        isEncrypt: note.isEncrypt,
        ...fields,
        sn: this.user.jmqSN,
      })
      return answer.code === 0 ? { code: 0, response: answer.response, params: note } : answer
    } catch (err) {
      LOG_ERR(`[note_api] upload failed noteId=${note.noteSN}`, err)
      return { code: -1, err }
    }
  }
}

export const noteApi = new NoteApi()

const latestTime = (entries: readonly CloudNoteEntry[], since: number): number =>
  entries.reduce((time, { syntime, protime }) => Math.max(time, cloudTime(syntime), cloudTime(protime)), since)

function ofEveryKind(note: NoteUpload, type: string): UploadFields {
  return {
    tempId: note.noteSN,
    version: note.version,
    type,
    isNew: '1',
    tag: note.tagIds ?? '',
    syntime: note.syntime ?? 0,
    dir: note.dir,
    dirName: note.dirName,
    isTop: note.isTop,
    topTime: note.topTime ?? 0,
  }
}
