/**
 * Pictures of earlier versions, and of the note that they are compared with. Pages that show a version may load
 * pictures from these addresses and from nowhere else, so what a version's text names never reaches disk or network.
 */
import { readFile, realpath } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { errorMessage } from '../../base/error_message.ts'
import { logger } from '../../base/node/logger.ts'
import { detectSafeHistoryImageMime } from '../../base/node/note_history/image_format.ts'
import { NoteHistoryPaths } from '../../base/node/note_history/paths.ts'
import { NoteHistoryRemoteImageLoader } from '../../base/node/note_history/remote_image_loader.ts'
import { isSameOrInsidePath } from '../../base/node/path_inside.ts'
import { bareName } from '../../base/outside_names.ts'
import type { MainService } from '../main_context.ts'
import { NoteServer } from '../child_processes/note_server.ts'
import { outsideFetch } from '../network/outside_fetch.ts'
import type { Served } from '../shell/served.ts'
import type { Shell } from '../shell/shell.ts'

export const HISTORY_REMOTE_SCHEME = 'strivo-history-remote'
export const HISTORY_RESOURCE_SCHEME = 'strivo-history-resource'
export const CURRENT_NOTE_RESOURCE_SCHEME = 'strivo-current-note-resource'

interface HistoryPictures {
  /** Whose notes are open, and where; undefined while nobody's are. */
  readonly getStorageContext: () => { readonly userId: string; readonly cacheRoot: string } | undefined
}

export const historyPictures: MainService = {
  register({ shell }) {
    const getStorageContext = () => NoteServer.getInstance().getHistoryStorageContext()
    installNoteHistoryProtocolHandlers(shell, { getStorageContext })
  },
}

export function installNoteHistoryProtocolHandlers(
  shell: Pick<Shell, 'serve' | 'proxy'>,
  { getStorageContext }: HistoryPictures,
): void {
  /** A page shows a small notice in the place of a picture that cannot be had, for whatever reason. */
  const serve = (scheme: string, notice: string, find: (url: URL) => Promise<Served>) =>
    shell.serve(`${scheme}:`, async ({ url }) => {
      try {
        return await find(new URL(url))
      } catch (error) {
        logger.warn(`[note-history] ${notice}`, errorMessage(error))
        return createImagePlaceholder(notice)
      }
    })
  const account = () => {
    const context = getStorageContext()
    if (!context) throw new Error('nobody is signed in')
    return { userId: context.userId, dataRoot: resolve(context.cacheRoot, 'data', context.userId) }
  }
  const loader = new NoteHistoryRemoteImageLoader({ fetch: outsideFetch(shell) })

  serve(HISTORY_REMOTE_SCHEME, '远程图片加载失败', async ({ searchParams }) => {
    const { bytes, contentType } = await loader.load(searchParams.get('url') ?? '')
    return { type: contentType, body: bytes, headers: { ...NOT_KEPT, 'referrer-policy': 'no-referrer' } }
  })
  serve(HISTORY_RESOURCE_SCHEME, '本地历史图片缺失', async ({ pathname }) => {
    const { dataRoot, userId } = account()
    const blobName = decodeURIComponent(pathname.replace(/^\//, ''))
    return picture(await readFile(new NoteHistoryPaths(dataRoot, userId).blobPath(blobName)))
  })
  serve(CURRENT_NOTE_RESOURCE_SCHEME, '当前本地图片缺失', async ({ searchParams }) => {
    const { dataRoot } = account()
    const [noteId, objectName] = ['noteId', 'objectName'].map((name) => bareName(searchParams.get(name)))
    const target = await realpath(join(dataRoot, String(noteId), 'res', String(objectName)))
    // A link among the note's files must not lead out of the account's data.
    if (!isSameOrInsidePath(target, await realpath(dataRoot))) throw new Error('outside the account')
    return picture(await readFile(target))
  })
}

export function createImagePlaceholder(message: string): Served {
  const text = `<text x="120" y="36" fill="#909399" font-size="14" text-anchor="middle" dominant-baseline="central">${message}</text>`
  const body = `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="72"><rect width="100%" height="100%" fill="#f4f4f5"/>${text}</svg>`
  return { type: 'image/svg+xml', body, headers: NOT_KEPT }
}

const NOT_KEPT = { 'cache-control': 'no-store' }

function picture(bytes: Buffer): Served {
  const type = detectSafeHistoryImageMime(bytes)
  if (!type) throw new Error('not a picture that versions may hold')
  return { type, body: bytes, headers: NOT_KEPT }
}
