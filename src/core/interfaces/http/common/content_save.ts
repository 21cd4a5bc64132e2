import { STALE_REVISION } from '../../../../base/constants.ts'
import type { ContentSaveRoute } from '../../../../base/core_routes.ts'
import { unlessStale } from '../../../domains/note/shared/content_revisions.ts'
import { type Answer, Answers, type ParamSpec, type RouteHandler } from './required.ts'
import { ResponseUtils } from './response_utils.ts'

export const staleAnswer = () => ResponseUtils.error(STALE_REVISION, '笔记内容冲突，请刷新后继续编辑')

/** `Answers` for the routes that store what an editor has read and changed: a stale save is refused. */
export function ContentSave<R extends ContentSaveRoute>(
  specs: readonly ParamSpec<R>[],
  answer: Answer<R>,
): RouteHandler<R> {
  return Answers<R>(specs, async (sent) => {
    const { noteId, revision } = sent as { noteId: string; revision?: string }
    const saved = await unlessStale(noteId, revision, async () => answer(sent))
    return saved === 'stale' ? staleAnswer() : saved
  })
}
