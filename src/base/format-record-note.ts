import { starItems } from './format-complex-note.ts'
import { getUrlParamsString } from './utils/string_utils.ts'

/** A recording with its transcript and pages, as the views read it. */
interface RecordNoteView {
  pages: { imageList: string[]; pngPath?: string }[]
  audio: string | undefined
  version?: unknown
  /** The stored name of the transcript. */
  textId?: string
  audioDuration?: unknown
  nimbles?: Record<string, unknown>[]
}

interface RecordContent {
  version?: unknown
  text: { onlineTransferTextPath?: unknown }
  audio: { audioPath?: string; audioDuration?: unknown }
  record: { pageList: { pngPath?: string; imageList?: { imagePath?: string }[]; nimbleItems?: unknown }[] }
}

/** Never throws: damaged content gives what stands before the damage. */
export function formatRecordNote(content: unknown, withNimbles = false): RecordNoteView {
  const view: RecordNoteView = { pages: [], audio: '' }
  if (!content) return view
  const nimbles: Record<string, unknown>[] = []
  try {
    const { version, text, audio, record } = content as RecordContent
    view.version = version
    view.textId = typeof text.onlineTransferTextPath === 'string' ? text.onlineTransferTextPath : ''
    view.audio = audio.audioPath?.includes('http') ? '' : audio.audioPath
    view.audioDuration = audio.audioDuration
    for (const page of record.pageList) {
      if (withNimbles) nimbles.push(...starItems(page.nimbleItems, 'delete'))
      const imageList = (page.imageList ?? []).flatMap((image) => image.imagePath || [])
      view.pages.push(page.pngPath ? { imageList, pngPath: storedName(page.pngPath) } : { imageList })
    }
  } catch (error) {
    console.error('[format_record_note]', error)
  }
  if (withNimbles) view.nimbles = nimbles
  return view
}

const storedName = (path: string): string => (path.includes('http') ? getUrlParamsString(path, 'fileid') : path)
