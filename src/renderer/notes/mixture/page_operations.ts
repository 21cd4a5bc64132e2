import { STALE_REVISION } from '../../../base/constants.ts'
import { errorMessage } from '../../../base/error_message.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { type MixturePage, PAGE_STATE } from '../../../base/model/mixture_note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { confirmDeletion } from '../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { showStored } from '../open/drafts.ts'
import { refreshCurrentNote } from '../open/open_note.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { isShown, shownFrom } from './mixture_content.ts'
import { applyPageLock, drawPage } from './page_host.ts'
import { noteContent, PageInfoModule, type Session, shownPositions } from './page_info.ts'
import { storeEdits } from './page_saving.ts'
import { captureMissingThumbnails } from './thumbnails.ts'

/**
 * The core stores a page's text by its position, and these change positions. So all that was typed is stored first,
 * nothing is typed meanwhile, and afterwards the pages are those that the core has, whatever it answered.
 */

type PageCommand = 'add' | 'copy' | 'hide' | 'show' | 'delete'

interface Operation {
  readonly request: (noteId: string, page: MixturePage, revision: string) => Promise<CoreAnswer<unknown>>
  readonly failure: string
  readonly opensNewPage?: true
}

const OPERATIONS: Readonly<Record<PageCommand, Operation>> = {
  add: {
    request: (noteId, { index }) => coreApi.addMixtureNote(noteId, index),
    failure: '添加页面失败',
    opensNewPage: true,
  },
  copy: {
    request: (noteId, { id }) => coreApi.copyMixtureNote(noteId, id),
    failure: '复制页面失败',
    opensNewPage: true,
  },
  hide: {
    request: (noteId, { id }) => coreApi.updateMixturePageState(noteId, id, PAGE_STATE.HIDDEN),
    failure: '隐藏页面失败',
  },
  show: {
    request: (noteId, { id }) => coreApi.updateMixturePageState(noteId, id, PAGE_STATE.SHOWN),
    failure: '显示页面失败',
  },
  // with the revision, since a sync may have brought writing to the page that the user has not seen
  delete: {
    request: (noteId, { id }, revision) => coreApi.deleteMixtureNote(noteId, id, revision),
    failure: '删除页面失败',
  },
}

let running: Promise<unknown> = Promise.resolve()

export const pageOperationEnded = (): Promise<unknown> => running

/** One page always stays to be seen. */
export const isRefused = (command: PageCommand): boolean =>
  (command === 'hide' || command === 'delete') && shownPositions.value.length <= 1

/**
 * Whether it was done; otherwise the user has been told, or has refused it. With `fallback`, the core's own reason is
 * shown, or that text when it gives none.
 */
export async function runPageCommand(command: PageCommand, position: number, fallback?: string): Promise<boolean> {
  const { session } = PageInfoModule
  const page = noteContent.value.pages[position]
  if (!session || !page || isRefused(command) || (command === 'delete' && !(await confirmPageDeletion()))) return false
  if (session !== PageInfoModule.session || PageInfoModule.isChangingPages || PageInfoModule.failure === 'pages')
    return false
  PageInfoModule.isChangingPages = true
  applyPageLock()
  const operation = operate(session, OPERATIONS[command], { ...page, index: position }, fallback).finally(() => {
    PageInfoModule.isChangingPages = false
    applyPageLock()
  })
  running = operation
  return operation
}

const confirmPageDeletion = () =>
  confirmDeletion({
    title: '删除页面',
    question: '确认要删除选中的页面？',
    hint: '温馨提示：页面删除后无法复原',
    action: '确定',
    isForGood: true,
  })

const asAnswer = (error: unknown) => ({ code: 500, msg: errorMessage(error), data: undefined })

async function operate(
  session: Session,
  { request, failure, opensNewPage }: Operation,
  page: MixturePage,
  fallback?: string,
): Promise<boolean> {
  if ((await storeEdits(session)).code !== 200) {
    DoneMessage.error(`${failure}：还有修改没有保存`)
    return false
  }
  const noteId = resolveNoteIdAlias(session.noteId)
  const { code, msg } = await request(noteId, page, session.revision).catch(asAnswer)
  if (code === STALE_REVISION) {
    reloadStaleNote(noteId, failure)
    return false
  }
  if (code !== 200) {
    shell.logger.error(`[mixture_note] ${failure} noteId=${noteId} code=${code}`, msg)
    DoneMessage.error(fallback ? msg || fallback : `${failure}，请重试`)
  }
  // also after a failure: an answer may be lost although the change was made
  const { data } = await coreApi.getNoteDetail(resolveNoteIdAlias(noteId)).catch(asAnswer)
  const open = PageInfoModule.session
  if (!open || !isSameNoteIdentity(open.noteId, noteId)) return false
  if (!data?.prop || !data.note) {
    PageInfoModule.failure = 'pages'
    return false
  }
  const { currentPageIndex } = PageInfoModule
  const currentId = noteContent.value.pages[currentPageIndex]?.id
  open.edits.clear()
  showStored(noteId, {}, { content: data.note.content, unsavedEdits: undefined })
  const { pages } = noteContent.value
  const stayed = pages.findIndex((one) => one.id === currentId && isShown(one))
  const wanted = code === 200 && opensNewPage ? page.index + 1 : stayed
  PageInfoModule.currentPageIndex = shownFrom(pages, wanted < 0 ? currentPageIndex : wanted)
  drawPage()
  captureMissingThumbnails(open)
  return code === 200
}

function reloadStaleNote(noteId: string, failure: string): void {
  DoneMessage.error(`${failure}：笔记已在别处修改，请查看后重试`)
  if (!isSameNoteIdentity(noteId, noteListState.noteId)) return
  // not awaited: the reading waits for this operation's end
  refreshCurrentNote(noteId).catch((error: unknown) => shell.logger.error('[mixture_note] reload failed', error))
}
