/** What the notebook wrote in a PDF, as the viewer draws it. */

/** Fractions of the page's width, from its top left corner. */
export interface RectF {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export interface BookNoteView {
  readonly id: string
  readonly type: 'highlight' | 'extractnote' | 'booknote' | 'pagenote'
  readonly title: string
  readonly time: number
  readonly readPage: number
  readonly textLineDatas?: readonly RectF[]
  /** Addresses of the pictures, in the order of `objectNames`. */
  readonly ulImagePath?: readonly string[]
  readonly objectNames?: readonly string[]
  readonly bgMode?: unknown
  /** Address of the handwriting that covers the whole page. */
  readonly pwImage?: string
}

/** The note without the picture that `named`, an object name or an address, names. */
export function withoutImage(note: BookNoteView, named: string): BookNoteView {
  const name = note.objectNames?.find((one) => named.includes(one))
  if (name === undefined) return note
  const index = note.objectNames?.indexOf(name) ?? -1
  const isOther = (_one: string, i: number) => i !== index
  return {
    ...note,
    objectNames: note.objectNames?.filter(isOther) ?? [],
    ulImagePath: note.ulImagePath?.filter(isOther) ?? [],
  }
}
