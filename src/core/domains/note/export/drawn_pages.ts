import { randomUUID } from 'node:crypto'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'
import {
  LEAST_TILES,
  type MixtureNoteContent,
  PAGE_STATE,
  withUniquePageIds,
} from '../../../../base/model/mixture_note_model.ts'
import { removeLeftover } from '../../../../base/node/whole_file.ts'
import type { PagesDrawn } from '../../../../base/note_export/print_jobs.ts'

/** The pictures of the pages that somebody has written on. */
export interface DrawnPages {
  /** By the places of the pages. */
  readonly files: Readonly<Record<number, string>>
  readonly missingPictures: number
}

export const NO_DRAWN_PAGES: DrawnPages = { files: {}, missingPictures: 0 }

/** Has the main process draw them. Whoever asked deletes them with `removeDrawnPages`. */
export async function drawWrittenPages(noteId: string, content: Partial<MixtureNoteContent>): Promise<DrawnPages> {
  const pages = withUniquePageIds(content.pages ?? []).flatMap(({ id, hwSrc, hwCount, pageState }, index) => {
    const isWritten = Object.entries(hwSrc ?? {}).some(([role, file]) => role.endsWith('_hw.png') && file)
    return isWritten && pageState !== PAGE_STATE.HIDDEN ? [{ id, index, tiles: hwCount || LEAST_TILES }] : []
  })
  if (!pages.length) return NO_DRAWN_PAGES
  const orderId = randomUUID()
  const drawn = Promise.withResolvers<PagesDrawn>()
  const hear = (answer: PagesDrawn) => {
    if (answer.orderId === orderId) drawn.resolve(answer)
  }
  ipcServer.on('draw_pages', hear)
  ipcServer.send('draw_pages', { orderId, noteId, pages })
  const answer = await drawn.promise
  ipcServer.off('draw_pages', hear)
  if (answer.event === 'error') throw new Error(answer.msg)
  const files = Object.fromEntries(pages.map(({ index }, place) => [index, answer.files[place] ?? '']))
  return { files, missingPictures: answer.missingPictures }
}

export async function removeDrawnPages({ files }: DrawnPages): Promise<void> {
  await Promise.all(Object.values(files).map(removeLeftover))
}
