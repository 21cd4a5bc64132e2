import { STALE_REVISION } from '../../../base/constants.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { type MixturePage, PAGE_STATE } from '../../../base/model/mixture_note_model.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { fileByRole } from '../../fusion/fusion_note_utils.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { followEarlyClick } from '../editor_host/early_words.ts'
import { copyIdOf } from '../open/conflict_copy.ts'
import { openNote } from '../open/detail_views.ts'
import { loadOpenNoteDetail } from '../open/open_note.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { contentOf, isShown, shownFrom } from './mixture_content.ts'
import { applyPageLock, drawAroundText, keepWordsForPage, showReadPages } from './page_host.ts'
import { noteContent, PageInfoModule, type Session, shownPositions } from './page_info.ts'
import { storeEdits } from './page_saving.ts'

/**
 * These change the positions of pages. So all that was typed is stored first, nothing is typed meanwhile, and afterwards
 * the pages are those that the core has, whatever it answered.
 */

type PageCommand = 'add' | 'copy' | 'hide' | 'show' | 'delete'

interface Operation {
  /** With the revision, since a sync may have brought writing to the pages that the user has not seen. */
  readonly request: (noteId: string, page: MixturePage, revision: string) => Promise<CoreAnswer<unknown>>
  readonly failure: string
  readonly opensNewPage?: true
  readonly isForGood?: true
}

const OPERATIONS: Readonly<Record<PageCommand, Operation>> = {
  add: {
    request: (noteId, { index, id }, revision) => coreApi.addMixtureNote(noteId, index, id, revision),
    failure: '添加页面失败',
    opensNewPage: true,
  },
  copy: {
    request: (noteId, { id }, revision) => coreApi.copyMixtureNote(noteId, id, revision),
    failure: '复制页面失败',
    opensNewPage: true,
  },
  hide: {
    request: (noteId, { id }, revision) => coreApi.updateMixturePageState(noteId, id, PAGE_STATE.HIDDEN, revision),
    failure: '隐藏页面失败',
  },
  show: {
    request: (noteId, { id }, revision) => coreApi.updateMixturePageState(noteId, id, PAGE_STATE.SHOWN, revision),
    failure: '显示页面失败',
  },
  delete: {
    request: (noteId, { id }, revision) => coreApi.deleteMixtureNote(noteId, id, revision),
    failure: '删除页面失败',
    isForGood: true,
  },
}

let running: Promise<unknown> = Promise.resolve()

export const pageOperationEnded = (): Promise<unknown> => running

/** One page always stays to be seen. */
export const isRefused = (command: PageCommand): boolean =>
  (command === 'hide' || command === 'delete') && shownPositions.value.length <= 1

/**
 * Whether it was done; otherwise the user has been told, or has refused it. With `fallback`, the core's own reason is
 * shown, or that text when it gives none. `drawNew` shows the new page, which then stands at `at`.
 */
export async function runPageCommand(
  command: PageCommand,
  position: number,
  fallback?: string,
  drawNew?: (at: number) => void,
): Promise<boolean> {
  const { session } = PageInfoModule
  const page = noteContent.value.pages[position]
  if (!session || !page || isRefused(command) || PageInfoModule.isChangingPages) return false
  const operation = OPERATIONS[command]
  const { revision } = session
  if (command === 'delete' && !(await confirmPageDeletion())) return false
  const now = session === PageInfoModule.session ? placeOf(page, operation, revision) : undefined
  if (now === undefined) return refuseChanged(operation)
  PageInfoModule.isChangingPages = true
  applyPageLock()
  keepWordsForPage()
  try {
    const change = changePages(session, operation, { ...page, index: now }, fallback)
    running = change
    const answer = await change
    if (!answer) return false
    const isDone = answer.code === 200
    const place = pagesIn(answer).findIndex(({ id }) => id === page.id)
    const newId = isDone && operation.opensNewPage ? pagesIn(answer)[place + 1]?.id : undefined
    return (await showChanged(session, newId, drawNew)) && isDone
  } finally {
    PageInfoModule.isChangingPages = false
    applyPageLock()
    // without a new page, what was typed for it goes into the one that is shown
    const { renderer } = PageInfoModule
    if (renderer?.isTextShown) followEarlyClick(session.noteId, renderer.getEditor())
  }
}

const pagesIn = ({ data }: CoreAnswer<unknown>) => contentOf((data as { note?: NoteJson } | undefined)?.note).pages

/**
 * Where the page of the content with that `revision` stands now; undefined when it is gone, or must not go because others
 * have written in it.
 */
function placeOf(page: MixturePage, { isForGood }: Operation, revision: string): number | undefined {
  const { pages } = noteContent.value
  const place = pages.findIndex(({ id }) => id === page.id)
  const filesIn = (one: MixturePage | undefined) => JSON.stringify([one?.src, one?.hwSrc, one?.attachmentSrc])
  const isKept = isForGood && revision !== openNote.revision && filesIn(page) !== filesIn(pages[place])
  return place < 0 || isKept ? undefined : place
}

function refuseChanged({ failure }: Operation): false {
  DoneMessage.error(`${failure}：笔记已在别处修改，请查看后重试`)
  return false
}

const confirmPageDeletion = () =>
  confirmDeletion({
    title: '删除页面',
    question: '确认要删除选中的页面？',
    hint: '温馨提示：页面删除后无法复原',
    action: '确定',
    isForGood: true,
  })

/** Nothing when the core was not asked, or has other pages by now. */
async function changePages(
  session: Session,
  operation: Operation,
  page: MixturePage,
  fallback?: string,
): Promise<CoreAnswer<unknown> | undefined> {
  const { request, failure } = operation
  if ((await storeEdits(session)).code !== 200) {
    DoneMessage.error(`${failure}：还有修改没有保存`)
    return undefined
  }
  const noteId = resolveNoteIdAlias(session.noteId)
  const { revision } = session
  let answer = await request(noteId, page, session.revision)
  if (answer.code === STALE_REVISION && copyIdOf(noteId)) {
    // what the page shows stands in the conflict copy
    DoneMessage.error(answer.msg)
    return undefined
  }
  if (answer.code === STALE_REVISION) {
    // a sync has brought something that the page has still to show
    const place = (await showChanged(session)) ? placeOf(page, operation, revision) : undefined
    if (place === undefined) {
      refuseChanged(operation)
      return undefined
    }
    answer = await request(noteId, { ...page, index: place }, session.revision)
  }
  const { code, msg } = answer
  if (code === 200) return answer
  DoneMessage.error(fallback ? msg || fallback : `${failure}，请重试`)
  shell.logger.error(`[mixture_note] ${failure} noteId=${noteId} code=${code}`, msg)
  // of a note that was deleted for good there is nothing else to show, and what was typed goes into a copy
  const { code: found, data: record } = await coreApi.getNoteById(noteId)
  return found === 200 && !record ? undefined : answer
}

/**
 * Shows the pages as the core has them, also after a failure: an answer may be lost although the change was made. The new
 * one is opened; without it the same one stays.
 */
async function showChanged(session: Session, newId?: number, drawNew?: (at: number) => void): Promise<boolean> {
  const { currentPageIndex } = PageInfoModule
  const current = noteContent.value.pages[currentPageIndex]
  const isRead = await loadOpenNoteDetail(session.noteId, { staysUnlocked: true })
  if (!isRead || session !== PageInfoModule.session) return false
  const { pages } = noteContent.value
  const [added = -1, stayed = -1] = [newId, current?.id].map((id) =>
    pages.findIndex((one) => one.id === id && isShown(one)),
  )
  const place = [added, stayed, currentPageIndex].find((at) => at >= 0) ?? 0
  const [before, now] = [current, pages[place]].map((one) => one && fileByRole(one.src, 'page.bin'))
  // the cursor stays in a text that is still the same
  const drawOld = place === stayed && before === now ? drawAroundText : undefined
  showReadPages(session, shownFrom(pages, place), added >= 0 && drawNew ? () => drawNew(added) : drawOld)
  return newId === undefined || added >= 0
}
