import { formatRecordNote } from '../../../base/format-record-note.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'

/** What the page shows of a recording's content. Each part may be missing without harm to the others. */
export interface RecordContent {
  /** The recording's object name; empty without one. */
  readonly audioPath: string
  /** Also when the recording lies elsewhere and cannot be played here. */
  readonly hasSound: boolean
  /** In seconds. */
  readonly marks: readonly number[]
  /** The transcript's object name or, if it does not end in ".txt", the transcript itself. */
  readonly transcript: string
  /** Each page's handwriting, then the pictures on it. */
  readonly imageList: readonly string[]
}

export function readRecordContent(stored: unknown): RecordContent {
  const content = fieldsOf(parseJsonOrObject(stored))
  const [text, audio] = [fieldsOf(content.text), fieldsOf(content.audio)]
  const { pageList = [] } = fieldsOf(content.record)
  const view = formatRecordNote({ text, audio, record: { pageList } })
  return {
    audioPath: view.audio ?? '',
    hasSound: [audio.audioPath, fieldsOf(content.audioSrc)['audio.opus']].some(
      (name) => typeof name === 'string' && name.trim() !== '',
    ),
    marks: Array.isArray(audio.marks) ? audio.marks.map(Number).filter(Number.isFinite) : [],
    transcript: view.textId ?? '',
    imageList: view.pages.flatMap(({ pngPath, imageList }) => (pngPath ? [pngPath, ...imageList] : imageList)),
  }
}

export function withTranscriptName(stored: unknown, name: string | undefined): object {
  const content = fieldsOf(parseJsonOrObject(stored))
  return { ...content, text: { ...fieldsOf(content.text), onlineTransferTextPath: name } }
}
