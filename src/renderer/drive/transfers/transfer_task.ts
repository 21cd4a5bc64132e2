import type { CloudId } from '../cloud_apis.ts'

export const TASK_TYPE = { PICTURE: 0, DOCUMENT: 1 } as const
export const TASK_MODE = { UPLOAD: 0, DOWNLOAD: 1 } as const
export const TASK_STATUS = { WAITING: 0, RUNNING: 2, DONE: 3, FAILED: 4 } as const

export interface CloudTransferTask {
  readonly id: string
  readonly type: number
  readonly mode: number
  readonly status: number
  readonly progress?: number
  /** Why it has failed, where the user can do something about it. */
  readonly failure?: string
  readonly picName: string
  readonly picExt: string
  readonly size: number
  /** Tasks run in its order; a retry renews it. */
  readonly createTime: number
  /** Of an upload the object's name; of a download that name behind "attachment/" or "image/". */
  readonly url: string
  /** An upload's source. */
  readonly filePath?: string
  readonly dirId?: CloudId
  /** A download's folder, written with "/". */
  readonly saveDir: string
  readonly downloadUrl?: string
  readonly fileId?: CloudId
}

export const isPending = ({ status }: CloudTransferTask): boolean =>
  status === TASK_STATUS.WAITING || status === TASK_STATUS.RUNNING

export type TransferListCommand =
  | { action: 'add'; type: 'file' | 'image'; filePaths: readonly string[]; dirId?: CloudId }
  /** `list` is one item of the cloud's list as JSON text, `filepath` the local folder. */
  | { action: 'addDownload'; type: string; filepath: string; list: string; downloadUrl: string }
  | { action: 'sendCurrentStatus' }
  | { action: 'showFailure' }

export const sendTransferCommand = (command: TransferListCommand): void =>
  shell.send('notify_trans_list', ['msg', command])
