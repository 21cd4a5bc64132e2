import { formatComplexNote } from '../../../../base/format-complex-note.ts'
import { nimbleComplex2Local } from '../../../../base/model/nimble_model.ts'
import type { NoteJson, ThumbInfo } from '../../../../base/model/note_model.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { type CloudNoteDetail, NoteService, contentOf } from './note_service.ts'

interface Block {
  readonly id?: unknown
  src?: Record<string, string>
}

interface ComplexContent {
  isSelfOcr?: boolean
  pages?: (Block & { blocks?: Block[] })[]
}

/** Handwritten pages of the notebook. */
export class ComplexNoteService extends NoteService {
  private static instance?: ComplexNoteService

  static getInstance(): ComplexNoteService {
    return (this.instance ??= new ComplexNoteService())
  }

  /** What was recognised here stays with the pages and blocks that it belongs to. */
  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    let thumbInfo: ThumbInfo = {}
    let noteJson = detail as unknown as NoteJson
    try {
      const content = contentOf(detail) as ComplexContent
      const { mThumbnailPath: thumbnail, nimbles = [] } = formatComplexNote(content, true)
      if (typeof thumbnail === 'string' && thumbnail) thumbInfo = { thumbnail }
      await NimbleDao.getInstance().replaceInNote(
        noteId,
        nimbles.map((item) => nimbleComplex2Local(item, noteId)),
      )
      const here = (await this.noteDao.getNoteJson(noteId, false))?.content as ComplexContent | undefined
      if (here?.isSelfOcr) {
        keepRecognised(here, content)
        noteJson = { ...noteJson, content: JSON.stringify(content) }
      }
    } catch (error) {
      LOG_ERR('同步时处理本地转写异常', noteId, error)
    }
    return { noteJson, thumbInfo }
  }
}

function keepRecognised(here: ComplexContent, incoming: ComplexContent): void {
  incoming.isSelfOcr = true
  for (const page of here.pages ?? []) {
    const target = incoming.pages?.find((one) => one.id === page.id)
    if (!target) continue
    keepFile('convertText_v1.json', /^convertText/, page, target)
    for (const block of page.blocks ?? []) {
      const same = target.blocks?.find((one) => one.id === block.id)
      if (same) keepFile('words.json', /local_/, block, same)
    }
  }
}

/** `own` tells the names of files that were made here from those of the cloud, which may have newer ones. */
function keepFile(role: string, own: RegExp, from: Block, to: Block): void {
  const name = from.src?.[role]
  if (name && own.test(name)) to.src = { ...to.src, [role]: name }
}
