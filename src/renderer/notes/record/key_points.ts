import { isRecord } from '../../../base/is_record.ts'

/** What the notebook found important while it recorded, as the note stores it. */
export interface KeypointContent {
  /** HTML. */
  readonly content: string
  readonly tasks: readonly unknown[]
}

/** Some versions stored the HTML alone. */
export function readKeypointContent(stored: string): KeypointContent {
  const text = stored.trim()
  const value = parsed(text)
  if (!isRecord(value) || Array.isArray(value)) return { content: text, tasks: [] }
  const { content, tasks } = value
  return {
    ...value,
    content: typeof content === 'string' ? content : '',
    tasks: Array.isArray(tasks) ? (tasks as readonly unknown[]) : [],
  }
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined // HTML
  }
}
