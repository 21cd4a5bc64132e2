import { v1 as timeUuid } from 'uuid'
import { MixturePageStore, nameOf, withPage } from './mixture_page_store.ts'

const REGULAR_TEXT = 'note_ocr_regular.json'
const CLOUD_RECOGNITION = 'hw_total_trans_json_quillet.json'

/** What cloud and models have read in the pages of a mixture note. */
export class MixtureRecognitionService extends MixturePageStore {
  private static instance?: MixtureRecognitionService

  static getInstance(): MixtureRecognitionService {
    return (this.instance ??= new MixtureRecognitionService())
  }

  /**
   * Stores what a model made of the whole note. Gives the time of the change; undefined for a note that takes no files of
   * its own.
   */
  saveRegularText(noteId: string, text: string): Promise<number | undefined> {
    return this.editPages(noteId, async ({ noteSrc, pages }, replace) => {
      if (!noteSrc) return undefined
      const former = noteSrc[REGULAR_TEXT]
      const json = JSON.stringify({ content: text, idxs: [...pages.keys()].join(',') })
      const name = nameOf(
        await this.addChange(
          noteId,
          former || `${timeUuid()}.json`,
          json,
          this.notes.getNoteByNoteId(noteId)?.createTime,
        ),
      )
      replace(former, name)
      return { noteSrc: { ...noteSrc, [REGULAR_TEXT]: name } }
    })
  }

  /** Stores what the cloud has recognised on pages, each named by its place in the note. */
  saveCloudRecognition(
    noteId: string,
    results: readonly { readonly pageIndex: number; readonly ocr: string }[],
  ): Promise<number | undefined> {
    return this.editPages(noteId, async ({ pages }, replace) => {
      let changed = pages
      for (const { pageIndex, ocr } of results) {
        const page = changed[pageIndex]
        if (!page) throw new Error(`no page ${pageIndex}`)
        const former = page.hwSrc?.[CLOUD_RECOGNITION]
        const name = nameOf(
          await this.addChange(
            noteId,
            former || `${timeUuid()}.json`,
            ocr,
            this.notes.getNoteByNoteId(noteId)?.createTime,
          ),
        )
        replace(former, name)
        changed = withPage(changed, page, { hwSrc: { ...page.hwSrc, [CLOUD_RECOGNITION]: name } })
      }
      return { pages: changed }
    })
  }
}
