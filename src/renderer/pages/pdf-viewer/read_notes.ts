/** The notebook's notes in a book, from the core's records to what the viewer draws. */
import { fieldsOf } from '../../../base/is_record.ts'
import type { BookNoteRecord } from '../../../base/model/book_model.ts'
import { isBareName } from '../../../base/outside_names.ts'
import { listOf, textOf } from '../../../base/read_values.ts'
import type { BookNoteView, RectF } from '../../pdf/note_views.ts'

interface ReadNote {
  readonly id: string
  readonly noteType: number
  readonly time: number
  readonly readPage: number
  readonly data: Readonly<Record<string, unknown>>
}

/** `addressOf` gives the address of a picture by its object name. */
export function toNoteViews(notes: readonly BookNoteRecord[], addressOf: (name: string) => string): BookNoteView[] {
  const shownLines = new Set<string>()
  return notes
    .flatMap(readNote)
    .toSorted((a, b) => a.readPage - b.readPage || b.time - a.time)
    .flatMap((note) => toView(note, addressOf, shownLines))
}

function readNote({ noteCloudId: id, noteType = -1, content }: BookNoteRecord): ReadNote[] {
  try {
    const info = fieldsOf(parsed(fieldsOf(parsed(content))['readNoteInfo']))
    const data = fieldsOf(info['privateData'])
    return [{ id, noteType, time: Number(info['updateTime']) || 0, readPage: Number(data['readPage']) || 0, data }]
  } catch {
    return [] // one that cannot be read does not keep the others away
  }
}

const parsed = (text: unknown): unknown => (typeof text === 'string' ? JSON.parse(text) : text)

function toView(
  { id, noteType, time, readPage, data }: ReadNote,
  addressOf: (name: string) => string,
  shownLines: Set<string>,
): BookNoteView[] {
  const common = { id, time, readPage }
  const title = textOf(data['marker'])
  const objectNames = listOf(data['ulImagePath']).filter(isBareName)
  const images = { objectNames, ulImagePath: objectNames.map(addressOf), bgMode: data['bgMode'] }
  const lines = listOf(data['textLineDatas']).map(fieldsOf)
  switch (noteType) {
    case 0: {
      const fresh = lines.filter((line) => {
        const key = JSON.stringify([readPage, line['rectF'], line['str']])
        const isFresh = !shownLines.has(key)
        shownLines.add(key)
        return isFresh
      })
      return fresh.length ? [{ ...common, type: 'highlight', title, textLineDatas: rectsOf(fresh) }] : []
    }
    case 2:
      return [{ ...common, type: 'extractnote', title, textLineDatas: rectsOf(lines), ...images }]
    case 4:
      return [{ ...common, type: 'booknote', title: '', ...images }]
    case 5: {
      const handwriting = data['pwImagePath']
      const pwImage = isBareName(handwriting) ? { pwImage: addressOf(handwriting) } : {}
      return [{ ...common, type: 'pagenote', title: textOf(data['pageContent']) || '手写批注', ...pwImage }]
    }
    default:
      return []
  }
}

function rectsOf(lines: readonly Readonly<Record<string, unknown>>[]): RectF[] {
  return lines.map(({ rectF }) => {
    const side = (name: string) => Number(fieldsOf(rectF)[name]) || 0
    return { left: side('left'), top: side('top'), right: side('right'), bottom: side('bottom') }
  })
}
