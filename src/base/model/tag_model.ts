/** A tag of notes in `tags.json`. */
export interface NoteTag {
  /** Given by the cloud with the first push, and empty until then. */
  tagId: string
  /** The id before the first push: "local" and a time-based UUID. */
  tempId?: string
  tagName: string
  isDel: number
  createTime: number
  updateTime: number
  userId: string
  /** The change that waits for its push: a `TAG_ACTION` value. */
  localAction: number
}
