/**
 * The routes of the API for outside tools. Parameters come in the query or in a JSON or form body, the body winning.
 * Every answer is the core's envelope with HTTP status 200.
 */
import type { OpenModelFeature } from './page_records.ts'

export interface OpenModelRoute {
  /** What the feature's health answer says of the route. */
  readonly description: string
  /** Checked in this order; a name alone refuses the empty text, a default stands in for an absent value. */
  readonly required?: readonly (string | { readonly key: string; readonly default: string })[]
  readonly optional?: readonly string[]
}

export const OPEN_MODEL_SYNC_PATH = '/open-model/sync'

/** A feature's name in answers, and the first part of its paths. */
export const openModelLabel = (feature: OpenModelFeature): string => `open-model-${feature}`

const PARENT = { key: 'parentId', default: '0' }
const TIME_RANGE = ['startTime', 'endTime']

export const OPEN_MODEL_NOTE_ROUTES = {
  '/open-model-note/health': { description: '检查开放笔记接口健康状态' },
  '/open-model-note/list': {
    description: '获取文件和文件夹列表，支持递归搜索和时间范围筛选',
    optional: ['parentId', 'recursive', ...TIME_RANGE],
  },
  '/open-model-note/fileList': {
    description: '获取笔记文件列表，支持关键词和时间范围筛选',
    optional: ['keyword', 'keywords', ...TIME_RANGE],
  },
  '/open-model-note/file/create': {
    description: '创建文件',
    required: [PARENT, 'name', { key: 'markdown', default: '' }],
  },
  '/open-model-note/folder/create': { description: '创建文件夹', required: [PARENT, 'name'] },
  '/open-model-note/file/delete': { description: '删除文件', required: ['id'] },
  '/open-model-note/folder/delete': { description: '删除文件夹', required: ['id'] },
  '/open-model-note/file/content': { description: '获取文件内容', required: ['id'] },
  '/open-model-note/search': { description: '搜索文件', required: ['keyword'], optional: TIME_RANGE },
  '/open-model-note/file/rename': { description: '重命名文件', required: ['id', 'name'] },
  '/open-model-note/folder/rename': { description: '重命名文件夹', required: ['id', 'name'] },
  '/open-model-note/file/move': { description: '移动文件', required: [PARENT, 'id'] },
  '/open-model-note/folder/move': { description: '移动文件夹', required: [PARENT, 'id'] },
} as const satisfies Record<string, OpenModelRoute>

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

/** One entry of the list, fileList and search answers. */
export interface OpenModelNoteItem extends OutOfRangeMarks {
  readonly id: string
  readonly name: string
  readonly summary: string
  readonly type: 'file' | 'folder'
  readonly createTime: number
  readonly updateTime: number
  readonly isEncrypted?: boolean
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
  readonly isEncrypted?: boolean
}

/** Bounds of the creation time in milliseconds, both included. */
export interface OpenModelNoteTimeRange {
  readonly startTime?: number | undefined
  readonly endTime?: number | undefined
}
