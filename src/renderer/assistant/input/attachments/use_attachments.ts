import { computed, shallowRef } from 'vue'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import type { TransferEvent } from '../../../../base/event/tables/book_events.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { startBookDownload } from '../../../shared/bookshelf/book_transfers.ts'
import { bookFileManager } from '../../../shared/bookshelf/file_manager.ts'
import { followBookTransfers } from '../../../shared/bookshelf/transfer_results.ts'
import { listenToPage } from '../../../shared/listen_to_page.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { openAttachedFile } from '../../messages/open_file.ts'
import {
  hasPastedFile,
  hasPastedImage,
  type Intake,
  type IntakeOptions,
  persistDroppedFiles,
  persistPastedFiles,
  persistPastedImages,
} from './attachment_intake.ts'
import {
  type ComposerAttachment,
  documentOf,
  FILE_LIMIT_TEXT,
  fileAttachment,
  hasUnreadyOfficeDocuments,
  isOfficeDocumentAttachment,
  isReadyDocument,
  isSupportedFile,
  MAX_COMPOSER_FILE_ATTACHMENTS,
  MAX_COMPOSER_NOTE_REFERENCES,
} from './composer_attachments.ts'

const PICTURE_FAILURE = '图片粘贴失败，请重试'

/** The attachments of the question that is being written. */
export function useAttachments({
  isBusy,
  resolveWorkspace,
  keepForLater,
}: {
  readonly isBusy: () => boolean
  readonly resolveWorkspace: IntakeOptions['resolveWorkspace']
  /** Takes what arrives for the present chat when another one is shown by then. */
  readonly keepForLater: () => (added: readonly ComposerAttachment[]) => void
}) {
  const list = shallowRef<readonly ComposerAttachment[]>([])
  /** What is still being copied; a question waits for it, and does not go without it. */
  let taking: Promise<boolean> | undefined
  /** Rises with each other chat, where nothing of that may arrive. */
  let generation = 0

  const files = computed(() => list.value.filter(({ type }) => type === 'file'))
  const references = computed(() => list.value.filter(({ type }) => type !== 'file'))
  const documents = computed(() => files.value.filter(isOfficeDocumentAttachment))
  const documentLimit = computed(() => MAX_COMPOSER_FILE_ATTACHMENTS - files.value.length + documents.value.length)
  const isReady = computed(() => !hasUnreadyOfficeDocuments(list.value, shell.existsSync))

  function addFiles(paths: readonly string[]): void {
    const supported = paths.filter(isSupportedFile)
    if (supported.length < paths.length) refuseKind(supported.length > 0)
    const known = new Set(files.value.map(({ path }) => path))
    const added = [...new Set(supported)].filter((path) => !known.has(path))
    const room = MAX_COMPOSER_FILE_ATTACHMENTS - files.value.length
    if (added.length > room) DoneMessage.error(FILE_LIMIT_TEXT)
    list.value = [...list.value, ...added.slice(0, room).map(fileAttachment)]
  }

  function setReferences(chosen: readonly ComposerAttachment[]): void {
    list.value = [...files.value, ...chosen.slice(0, MAX_COMPOSER_NOTE_REFERENCES)]
  }

  function setDocuments(chosen: readonly ComposerAttachment[]): void {
    const others = list.value.filter((one) => !isOfficeDocumentAttachment(one))
    const kept = chosen.slice(0, documentLimit.value)
    list.value = [...others, ...kept]
    void download(kept)
  }

  /** Whether the event brought files, which then are no text to insert. */
  function paste(event: ClipboardEvent): boolean {
    const data = event.clipboardData
    if (!data) return false
    const persist = hasPastedFile(data) ? persistPastedFiles : hasPastedImage(data) ? persistPastedImages : undefined
    if (!persist) return false
    event.preventDefault()
    const failure = persist === persistPastedFiles ? '文件粘贴失败，请重试' : PICTURE_FAILURE
    void take((options) => persist(data, options), failure)
    return true
  }

  function drop(all: readonly File[]): void {
    const dropped = all.filter(({ size }) => size > 0)
    if (!isBusy() && !dropped.length) return refuseKind(false)
    void take((options) => persistDroppedFiles(dropped, options), '文件拖拽失败，请重试')
  }

  async function take(persist: (options: IntakeOptions) => Promise<Intake>, failure: string): Promise<void> {
    const maxCount = MAX_COMPOSER_FILE_ATTACHMENTS - files.value.length
    if (isBusy()) return DoneMessage.error('当前无法添加附件')
    if (maxCount <= 0) return DoneMessage.error(FILE_LIMIT_TEXT)
    const run = copy(persist, maxCount, failure)
    taking = run
    await run
    if (taking === run) taking = undefined
  }

  /** Whether all of it has come. */
  async function copy(
    persist: (options: IntakeOptions) => Promise<Intake>,
    maxCount: number,
    failure: string,
  ): Promise<boolean> {
    const own = generation
    const keep = keepForLater()
    try {
      const { paths, truncated, rejected } = await persist({ maxCount, resolveWorkspace })
      if (own !== generation) {
        keep(paths.filter(isSupportedFile).map(fileAttachment))
        return false
      }
      if (truncated) DoneMessage.error(FILE_LIMIT_TEXT)
      if (rejected && failure === PICTURE_FAILURE) DoneMessage.error(failure)
      else if (rejected) refuseKind(paths.length > 0)
      addFiles(paths)
      return !truncated && !rejected
    } catch (error) {
      shell.logger.error('[mentra-paste-file] persist failed', errorMessage(error))
      DoneMessage.error(errorMessage(error) || failure)
      return false
    }
  }

  /** One after the other: the shelf moves one file at a time anyway. */
  async function download(wanted: readonly ComposerAttachment[]): Promise<void> {
    const missing = wanted.filter((one) => isOfficeDocumentAttachment(one) && !isReadyDocument(one, shell.existsSync))
    for (const { documentId } of missing)
      if (!bookFileManager.isBusy(documentId ?? ''))
        patch(documentId, { downloadStatus: 'pending', downloadProgress: 0 })
    followBookTransfers()
    for (const document of missing) {
      const { documentId = '' } = document
      const book = documentOf(document)
      if (book && bookFileManager.isBusy(documentId)) continue
      try {
        if (book) await startBookDownload(book)
      } catch (error) {
        shell.logger.error('[mentra] a document is not fetched', documentId, errorMessage(error))
      }
      // nothing will be heard of one that has not begun
      const { downloadStatus } = list.value.find((one) => one.documentId === documentId) ?? {}
      if (downloadStatus === 'pending' && !bookFileManager.isBusy(documentId))
        patch(documentId, { downloadStatus: 'failed' })
    }
  }

  function followDownload({ what, task, progress = 0, isUpload }: TransferEvent): void {
    if (isUpload) return
    const { id, filepath } = fieldsOf(JSON.parse(task))
    const changes = {
      start: { downloadStatus: 'downloading', downloadProgress: 0 },
      progress: { downloadStatus: 'downloading', downloadProgress: Math.round(Math.min(100, Math.max(0, progress))) },
      success: {
        downloadStatus: 'completed',
        downloadProgress: 100,
        ...(typeof filepath === 'string' && filepath && { path: filepath }),
      },
      error: { downloadStatus: 'failed' },
    } as const
    patch(id, changes[what])
  }

  function patch(documentId: unknown, changes: Partial<ComposerAttachment>): void {
    if (!documentId || !list.value.some((one) => one.documentId === documentId)) return
    list.value = list.value.map((one) => (one.documentId === documentId ? { ...one, ...changes } : one))
  }

  function preview(attachment: ComposerAttachment): void {
    const { type, id, sourceType, path, name, downloadStatus } = attachment
    if (type === 'note') appEvent.emit('switch-tabs', sourceType || NOTE_TYPE.RICH, id ?? '')
    else if (type === 'folder') appEvent.emit('switch-folder', id ?? '')
    else if (downloadStatus === 'failed') void download([attachment])
    else if (downloadStatus && downloadStatus !== 'completed') DoneMessage.warning('文档正在下载，请稍候')
    else void openAttachedFile({ id, path, name })
  }

  listenToPage('transfer', followDownload)

  return {
    list,
    fileCount: computed(() => files.value.length),
    noteLimit: computed(() => MAX_COMPOSER_NOTE_REFERENCES - references.value.length),
    documentLimit,
    isReady,
    addFiles,
    setReferences,
    setDocuments,
    paste,
    drop,
    preview,
    retry: (attachment: ComposerAttachment) => void download([attachment]),
    remove: (attachment: ComposerAttachment) => (list.value = list.value.filter((one) => one !== attachment)),
    /** False when something that was still on its way has failed. */
    settled: async () => (await taking) ?? true,
    /** Those that a question has taken along. */
    release: (sent: readonly ComposerAttachment[]) =>
      (list.value = list.value.filter((one) => !sent.some(({ path }) => path === one.path))),
    /** Those of another chat. */
    replace(kept: readonly ComposerAttachment[]): void {
      generation += 1
      list.value = kept
      void download(kept)
    },
  }
}

const refuseKind = (areSomeKept: boolean): void =>
  DoneMessage.error(areSomeKept ? '部分文件格式暂不支持' : '暂不支持该文件格式')
