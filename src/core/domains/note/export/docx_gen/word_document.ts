/** Each kind of note, and what is made of notes, as one Word document. */
import { mkdir, mkdtemp } from 'node:fs/promises'
import { join } from 'node:path'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { removeLeftover } from '../../../../../base/node/whole_file.ts'
import type { ExportParams, MissingParts } from '../../../../../base/note_export/export_messages.ts'
import { buildAigcCustomProperties } from '../aigc_label.ts'
import type { ExportedNote } from '../base_export_helper.ts'
import type { DrawnPages } from '../drawn_pages.ts'
import { TextFiles } from '../note_resources.ts'
import { complexNote } from './complex_note.ts'
import { mixtureNote } from './mixture_note.ts'
import { Pictures, type WebPictures } from './pictures.ts'
import { recordNote } from './record_note.ts'
import { richHtml2WordJson } from './rich_html.ts'
import { summaryNote } from './summary_note.ts'
import type { WordDocOptions, WordJsonNode } from './word_json.ts'

/** One export, as the core hands it to the thread that makes the file. */
export interface WordJob extends ExportedNote {
  readonly filepath: string
  readonly modules: string
  readonly params: ExportParams
  /** The folder of the note's resources; empty when there is none. */
  readonly resPath: string
  /** The install root. */
  readonly ctxPath: string
  readonly tempDirectory: string
  /** How the note's text looks in the program. */
  readonly look?: WordLook
  readonly drawnPages?: DrawnPages
  readonly webPictures?: WebPictures
}

/** The same with what finds the note's files, and knows which ones were not found. */
export interface WordTask extends WordJob {
  readonly pictures: Pictures
  readonly texts: TextFiles
}

export interface WordLook {
  readonly font: string
  /** Pixels that the user has added between paragraphs. */
  readonly paragraphGap: number
}

export interface WordDocument {
  readonly nodes: readonly WordJsonNode[]
  readonly options?: WordDocOptions
}

export async function wordDocument(job: WordJob): Promise<WordDocument & MissingParts> {
  const { note, resPath, webPictures } = job
  await mkdir(job.tempDirectory, { recursive: true, mode: 0o700 })
  const tempDirectory = await mkdtemp(join(job.tempDirectory, 'word-'))
  const pictures = new Pictures(resPath, note.attachments, webPictures, tempDirectory)
  const texts = new TextFiles(resPath)
  try {
    const document = await documentOf({ ...job, tempDirectory, pictures, texts })
    return { ...document, missingPictures: pictures.missing.size, missingTexts: texts.missing.size }
  } finally {
    await removeLeftover(tempDirectory)
  }
}

async function documentOf(job: WordTask): Promise<WordDocument> {
  const { prop, note } = job
  const title = titleLine(prop.noteName ?? '')
  switch (note.type) {
    case NOTE_TYPE.RICH:
      return { nodes: await richNote(job) }
    case NOTE_TYPE.RECORD:
      return recordNote(job)
    case NOTE_TYPE.COMPLEX:
      return {
        nodes: [{ ...title, isDocumentTitle: true }, ...(await complexNote(job))],
        options: { sideMargin: 1080 },
      }
    case NOTE_TYPE.MIXTURE:
      return {
        nodes: [title, ...(await mixtureNote(job))],
        options: { customProperties: buildAigcCustomProperties(note.type, note.content) },
      }
    case NOTE_TYPE.AIGC:
      return { nodes: [title, ...summaryNote(note.content)] }
    default:
      throw new Error('这类笔记不能导出为 Word')
  }
}

const titleLine = (val: string) =>
  ({
    type: 'text',
    children: [{ val, opt: { font_face: '微软雅黑', font_size: 18, bold: true } }],
    lopt: { align: 'center' },
  }) as const satisfies WordJsonNode

function richNote({ note, params, pictures, look }: WordTask): Promise<WordJsonNode[]> {
  return richHtml2WordJson(note.html, {
    picture: pictures.ofImage,
    inlineImageMaxWidth: Number(params['inlineImageMaxWidth']) || undefined,
    ...(look && { base: { font_size: 11, font_face: look.font }, paragraphGap: look.paragraphGap }),
  })
}
