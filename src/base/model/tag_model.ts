/** A tag of notes in `tags.json`. */
export interface NoteTag {
  /** The cloud id; empty until the cloud has given one. */
  tagId: string
  /** "local" and a time-based UUID for a tag made here. */
  tempId?: string
  tagName: string
  isDel: number
  createTime: number
  updateTime: number
  userId: string
  /** The change that waits for its push: a `TAG_ACTION` value. */
  localAction: number
}
