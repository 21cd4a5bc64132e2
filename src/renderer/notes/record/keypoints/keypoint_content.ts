import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { parseJson } from '../../../../base/read_values.ts'

/** What the notebook found important while it recorded, as the note stores it. */
export interface KeypointContent {
  /** The HTML of the blocks, one for each task. */
  readonly content: string
  readonly tasks: readonly KeypointTask[]
}

/** The key points of one stretch of the recording. */
export interface KeypointTask {
  /** Seconds from the recording's start to that of the stretch. It identifies the task. */
  readonly startDuration: number
  /** The scene that was recognised. */
  readonly name?: string
  /** 1 when the task is final. */
  readonly status?: number
  /** 0 for success. */
  readonly code?: number
  /** Why it failed. */
  readonly msg?: string
  readonly children?: readonly KeypointItem[]
}

export interface KeypointItem {
  /** `KeypointRenderer.CUSTOM_TASK_TYPE` or `RECOMMEND_TASK_TYPE`. */
  readonly type: number
  readonly name: string
  /** Markdown; of recommendations the JSON text of a list. */
  readonly content: string
}

export const itemsOf = ({ children }: KeypointTask): readonly KeypointItem[] =>
  Array.isArray(children) ? (children as readonly KeypointItem[]) : []

/** Some versions stored the HTML alone. */
export function readKeypointContent(stored: string): KeypointContent {
  const text = stored.trim()
  const value = parseJson(text)
  return isRecord(value) ? withParts(value) : { content: text, tasks: [] }
}

/** The value with both parts in their form; whatever else it holds stays. */
export function withParts(value: unknown): KeypointContent {
  const { content, tasks, ...more } = fieldsOf(value)
  return {
    ...more,
    content: typeof content === 'string' ? content : '',
    tasks: Array.isArray(tasks) ? tasks.map((task) => fieldsOf(task) as unknown as KeypointTask) : [],
  }
}
