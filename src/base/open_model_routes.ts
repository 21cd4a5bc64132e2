/**
 * The routes of the API for outside tools. Parameters come in the query or in a JSON or form body, the body winning.
 * Every answer is the core's envelope with HTTP status 200.
 */
import type { OpenModelFeature } from './page_records.ts'

export interface OpenModelRoute {
  /** What the feature's health answer says of the route. */
  readonly description: string
  /** Without one, every method is taken. */
  readonly method?: 'GET' | 'POST'
  /** Checked in this order; a name alone refuses the empty text, a default stands in for an absent value. */
  readonly required?: readonly (string | { readonly key: string; readonly default: string })[]
}

/** The answer for a document that only the cloud has; its download has begun. */
export const DOCUMENT_ON_ITS_WAY = 'Office 文档尚未下载完成，请等待下载进度结束后再读取'

export const OPEN_MODEL_SYNC_PATH = '/open-model/sync'

/** A feature's name in answers, and the first part of its paths. */
export const openModelLabel = (feature: OpenModelFeature): string => `open-model-${feature}`

const PARENT = { key: 'parentId', default: '0' }

export const OPEN_MODEL_NOTE_ROUTES = {
  '/open-model-note/health': { description: '检查开放笔记接口健康状态' },
  '/open-model-note/list': { description: '获取文件和文件夹列表，支持递归搜索和时间范围筛选' },
  '/open-model-note/fileList': { description: '获取笔记文件列表，支持关键词和时间范围筛选' },
  '/open-model-note/file/create': {
    description: '创建文件',
    required: [PARENT, 'name', { key: 'markdown', default: '' }],
  },
  '/open-model-note/folder/create': { description: '创建文件夹', required: [PARENT, 'name'] },
  '/open-model-note/file/delete': { description: '删除文件', required: ['id'] },
  '/open-model-note/folder/delete': { description: '删除文件夹', required: ['id'] },
  '/open-model-note/file/content': { description: '获取文件内容', required: ['id'] },
  '/open-model-note/search': { description: '搜索文件', required: ['keyword'] },
  '/open-model-note/file/rename': { description: '重命名文件', required: ['id', 'name'] },
  '/open-model-note/folder/rename': { description: '重命名文件夹', required: ['id', 'name'] },
  '/open-model-note/file/move': { description: '移动文件', required: [PARENT, 'id'] },
  '/open-model-note/folder/move': { description: '移动文件夹', required: [PARENT, 'id'] },
} as const satisfies Record<string, OpenModelRoute>

export const OPEN_MODEL_BOOK_ROUTES = {
  '/open-model-book/health': { description: '检查开放书籍接口健康状态' },
  '/open-model-book/file/upload': {
    description: '导入本地或远程书籍文件并上传到书架；不支持上传到墨笺云盘',
    required: ['source'],
  },
} as const satisfies Record<string, OpenModelRoute>

export const OPEN_MODEL_OFFICE_ROUTES = {
  '/open-model-office/health': { description: '检查开放 Office 中心接口健康状态' },
  '/open-model-office/list': { description: '读取 Office 中心文件夹和文档列表' },
  '/open-model-office/document/content': {
    description: '读取已下载 Office 文档的内容或本地路径',
    required: ['localId'],
  },
  '/open-model-office/document/rename': { description: '重命名 Office 文档', required: ['localId', 'name'] },
  '/open-model-office/document/move': { description: '移动 Office 文档', required: ['localId', 'parentId'] },
  '/open-model-office/document/delete': { description: '删除 Office 文档' },
  '/open-model-office/folder/create': { description: '新建 Office 文件夹', required: ['name'] },
  '/open-model-office/folder/rename': { description: '重命名 Office 文件夹', required: ['localId', 'name'] },
  '/open-model-office/folder/move': { description: '移动 Office 文件夹', required: ['localId', 'parentId'] },
  '/open-model-office/folder/delete': { description: '删除 Office 文件夹及其内容' },
} as const satisfies Record<string, OpenModelRoute>

export const OPEN_MODEL_COMMON_ROUTES = {
  '/open-model-common/health': { description: '检查 OpenModel common 公用中转能力健康状态' },
  '/open-model-common/knowledge/query': { description: '查询墨笺笔记与墨屏本产品知识库', method: 'POST' },
} as const satisfies Record<string, OpenModelRoute>

export const OPEN_MODEL_SCHEDULE_ROUTES = {
  '/open-model-schedule/health': { description: '检查开放日程接口健康状态' },
  '/open-model-schedule/overview': { description: '获取单日或时间范围内的日程与任务概览', method: 'GET' },
  '/open-model-schedule/item': { description: '获取单个日程或任务详情', method: 'GET' },
  '/open-model-schedule/task/list': {
    description: '查询任务列表，包括没有截止时间的任务，并给出任务清单',
    method: 'GET',
  },
  '/open-model-schedule/nimble/list': { description: '按时间或关键词查询关注星列表', method: 'GET' },
  '/open-model-schedule/nimble/detail': { description: '按 id 查询关注星详情', method: 'GET' },
  '/open-model-schedule/create': { description: '创建日程或任务', method: 'POST' },
  '/open-model-schedule/update': { description: '更新日程、任务或关注星', method: 'POST' },
  '/open-model-schedule/delete': { description: '删除日程、任务或关注星', method: 'POST' },
  '/open-model-schedule/operate': { description: '执行任务完成/移动，或设置关注星持续关注', method: 'POST' },
} as const satisfies Record<string, OpenModelRoute>

/** Has the pages read their lists again after a change by an outside tool. */
export interface OpenModelNoteChangeNotice {
  readonly action: 'create' | 'rename' | 'move' | 'delete'
  readonly folderIds?: readonly string[]
  readonly fileIds?: readonly string[]
  readonly parentId?: string
  readonly timestamp: number
}

export interface OpenModelScheduleChangeNotice {
  readonly action: 'create' | 'update' | 'delete'
  readonly ids: readonly number[]
  readonly uuids: readonly string[]
  /** The local day of the event's start, "YYYY-MM-DD". */
  readonly day: string
  readonly timestamp: number
}

export interface OpenModelHealth {
  readonly enabled: boolean
  readonly status: 'ok' | 'disabled'
  readonly service: string
  readonly capabilityDetails: readonly { readonly path: string; readonly description: string }[]
  readonly message?: string
  readonly configPath?: string
}

/** Marks of a note that is older than the command line's range of days. */
interface OutOfRangeMarks {
  readonly isOutOfRange?: true
  readonly accessStatus?: 'out-of-range'
  readonly accessMessage?: string
}

/** A note or a folder in the answers of list, fileList and search. */
export interface OpenModelNoteItem extends OutOfRangeMarks {
  readonly id: string
  readonly name: string
  readonly summary: string
  readonly type: 'file' | 'folder'
  /** The folder that it lies in, by either of its ids; "0" for none. */
  readonly parentId?: string
  readonly createTime: number
  readonly updateTime: number
  readonly isEncrypted?: boolean
  /** What a folder was called by before its first sync; it still answers to that. */
  readonly tempId?: string
  /** This and the next two: hits of the full-text index only. */
  readonly matchSource?: 'title' | 'summary' | 'content'
  readonly matchSnippet?: string
  readonly relevanceScore?: number
}

export interface OpenModelNoteContent extends OutOfRangeMarks {
  readonly id: string
  readonly name: string
  /** A `NOTE_TYPE` code. */
  readonly type: string
  readonly content: string
  readonly parentId?: string
  readonly createTime?: number
  readonly updateTime?: number
  readonly isEncrypted?: boolean
}

/** Bounds of the creation time in milliseconds, both included. */
export interface OpenModelNoteTimeRange {
  readonly startTime?: number | undefined
  readonly endTime?: number | undefined
}
