/** What pages exchange with the two transfer engines: the transfer server and the core. */

/** A task of the transfer server. Further fields come back unchanged in every reply. */
export interface TransferTask {
  id: string | number
  /** 0 downloads `url` to `filepath`; any other value uploads `filepath` to `url`. */
  type: number
  url: string
  filepath: string
  /** In bytes; a download without one gets it on success. */
  size?: number
  /** Reports progress, and fails after two minutes without a byte. */
  statProgress?: boolean
  /** For the pages' own queues; the server ignores it. */
  isTop?: boolean
  [field: string]: unknown
}

/** The server adds its connection's id and the MD5 of `filepath`. */
export type QueuedTransferTask = TransferTask & { clientId: string; fileId: string }

/** A task that runs gets one "start" and one of "success", "cancel" and "error". */
export interface TransferReply {
  what: 'start' | 'progress' | 'success' | 'cancel' | 'error'
  task: QueuedTransferTask
  progress?: number
  msg?: TransferFailure
}

/** A text for people, the fields of a transport error, or null for a refusal by the other side. */
export type TransferFailure = string | { code: string; message: string } | null

export const UPLOAD_TYPE = { FILE: 0, THUMBNAIL: 1, PICTURE: 2, AVATAR: 3, FEEDBACK_LOG: 92 } as const

export interface UploadRequest {
  filepath: string
  uploadUrl: string
  /** What 100 % stands for; a thumbnail's counts its picture too. */
  size: number
  objectName: string
  /** The caller's own id, which comes back in the notices. */
  dbid?: string
  uploadType?: number
}

export interface DownloadRequest {
  filepath: string
  downloadUrl: string
  size: number
  dbid?: string
  fileId?: string | number
  /** 0 a file, 1 a picture. */
  downType?: number
  isPreview?: boolean
}

type Notice<Kinds> = { [K in keyof Kinds]: { what: K; data: Kinds[K] & { id: string; dbid?: string } } }[keyof Kinds]

/** `id` cancels the transfer, but in "progress" it is the `dbid`, if there is one. */
export type UploadNotice = Notice<{
  start: Pick<UploadRequest, 'filepath' | 'uploadType'>
  upload_task: Pick<UploadRequest, 'filepath' | 'uploadUrl' | 'size'>
  progress: { taskId: string; progress: number; uploadType?: number }
  /** Still running, although the percentage stands still. */
  alive: object
  success: UploadRequest
  cancel: object
  error: Pick<UploadRequest, 'filepath' | 'uploadType'> & { msg: TransferFailure }
}>

export type DownloadNotice = Notice<{
  start: { filepath: string }
  download_task: Pick<DownloadRequest, 'filepath' | 'downloadUrl'>
  progress: { progress: number }
  alive: object
  success: Pick<DownloadRequest, 'filepath' | 'downType' | 'isPreview' | 'fileId'>
  cancel: object
  error: { msg: TransferFailure; downType?: number }
}>
