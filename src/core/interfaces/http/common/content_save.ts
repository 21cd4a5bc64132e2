import { STALE_REVISION } from '../../../../base/constants.ts'
import type { ContentSaveRoute } from '../../../../base/core_routes.ts'
import { unlessStale } from '../../../domains/note/shared/content_revisions.ts'
import { params, type ParamSpec, Required, type RouteHandler } from './required.ts'
import { ResponseUtils } from './response_utils.ts'

export const staleAnswer = () => ResponseUtils.error(STALE_REVISION, '笔记内容冲突，请刷新后继续编辑')

/** `Required` for the routes that store what an editor has read and changed: a stale save is refused. */
export function ContentSave<R extends ContentSaveRoute>(
  specs: readonly ParamSpec<R>[],
  handler: RouteHandler<R>,
): RouteHandler<R> {
  return Required<R>(specs, async (request, response) => {
    const { noteId, revision } = params(request) as { noteId: string; revision?: string }
    if ((await unlessStale(noteId, revision, () => handler(request, response))) === 'stale')
      response.send(staleAnswer())
  })
}
