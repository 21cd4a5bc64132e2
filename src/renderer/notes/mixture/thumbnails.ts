/** The pictures of pages in "目录" and in the note list, drawn by the main process one after the other. */
import { NOTE_TYPE } from '../../../base/constants.ts'
import type { NoteEvents } from '../../../base/event/tables/note_events.ts'
import type { MixturePage } from '../../../base/model/mixture_note_model.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { noteResPath } from '../note_resources.ts'
import { savesSettled, showStored } from '../open/drafts.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { noteContent, PageInfoModule, type Session } from './page_info.ts'

const THUMBNAIL = 'thumbnail.jpeg'
/** One picture keeps the browser as busy as the page on screen does, which would come late while pages are turned. */
const PAUSE_MS = 1000

interface Capture {
  readonly noteId: string
  readonly page: MixturePage
  /** Only while the note is open: many pages may have no picture yet. */
  readonly session?: Session
}

const waiting: Capture[] = []
let isDrawing = false
let pause: number | undefined

shell.on('capturePNG_result', () => {
  isDrawing = false
  captureNext()
})

/** A page has just been turned: what only fills a gap waits until the user stays on one. */
export function postponeThumbnails(): void {
  window.clearTimeout(pause)
  pause = window.setTimeout(() => {
    pause = undefined
    captureNext()
  }, PAUSE_MS)
}

/** Asks for the pictures that the note's pages lack. */
export function captureMissingThumbnails(session: Session): void {
  const { noteId } = session
  const isAsked = (id: number) => waiting.some((one) => one.session === session && one.page.id === id)
  const lacking = noteContent.value.pages.filter(({ id, src }) => !fileByRole(src, THUMBNAIL) && !isAsked(id))
  waiting.push(...lacking.map((page) => ({ noteId, page, session })))
  postponeThumbnails()
}

/** Renews the pictures of the pages that were edited, once their texts are stored. */
export async function captureEditedPages({ noteId, editedPages }: Session): Promise<void> {
  if (!editedPages.size) return
  const pages = noteContent.value.pages.filter(({ id }) => editedPages.has(id))
  await savesSettled(noteId)
  // before those that only fill a gap
  waiting.unshift(...pages.map((page) => ({ noteId, page })))
  captureNext()
}

/** A page's new picture, as the main process reported it and the core stored it. */
export function showThumbnail({ noteId, pageId, name, updateTime }: NoteEvents['capturePNG_result'][0]): void {
  const { session } = PageInfoModule
  if (!session || !name || !isSameNoteIdentity(noteId, session.noteId)) return
  const content = noteContent.value
  const pages = content.pages.map((page) =>
    page.id === pageId ? { ...page, src: { ...page.src, [THUMBNAIL]: name } } : page,
  )
  showStored(session.noteId, updateTime === undefined ? {} : { updateTime }, { content: { ...content, pages } })
}

function captureNext(): void {
  while (!isDrawing) {
    const [next] = waiting
    if (!next || (next.session && pause !== undefined)) return
    waiting.shift()
    const { page, session } = next
    if (session && session !== PageInfoModule.session) continue
    const noteId = resolveNoteIdAlias(next.noteId)
    // pages may have been added or removed while it waited
    const isOpen = isSameNoteIdentity(noteId, PageInfoModule.session?.noteId)
    const pageIndex = isOpen ? noteContent.value.pages.findIndex(({ id }) => id === page.id) : page.index
    if (pageIndex < 0) continue
    isDrawing = true
    const filepath = shell.cacheJoin([noteResPath(noteId), `capture_${pageIndex}.png`])
    shell.send('mixture_capturePNG', { noteType: NOTE_TYPE.MIXTURE, noteId, filepath, pageIndex, pageId: page.id })
  }
}
