import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { DirDao } from './repo/dir_dao.ts'
import { MIndPostionDao } from './repo/mind_postion_dao.ts'
import { NimbleDao } from './repo/nimble_dao.ts'
import { NoteListDao } from './repo/note_list_dao.ts'
import { NoteRelationsDao } from './repo/note_relations_dao.ts'
import { SyncTimeDao } from './repo/sync_time_dao.ts'
import { TagDao } from './repo/tag_dao.ts'

/** Opens the user's notes. Comes before everything that reads them; fails when a store exists and cannot be read. */
export async function openNoteStores(): Promise<void> {
  const times = SyncTimeDao.getInstance()
  await times.open()
  const [notes, folders, relations, tags, positions] = await Promise.all([
    NoteListDao.getInstance().open(),
    DirDao.getInstance().open(),
    NoteRelationsDao.getInstance().open(),
    TagDao.getInstance().open(),
    MIndPostionDao.getInstance().open(),
    NimbleDao.getInstance().open(),
  ])
  const { userId } = times
  if (folders === 'damaged') LOG_ERR('文件夹列表初始化失败', userId)
  if (relations === 'damaged') LOG_ERR('笔记关系初始化失败', userId)
  if (tags === 'damaged') LOG_ERR('标签列表初始化失败', userId)
  if (positions === 'damaged') LOG_ERR('思维导图位置初始化失败', userId)
  // A store that had to start over gets the cloud's records back only when the next pull asks for all of them.
  if (notes !== 'records' && times.getTime('note')) await times.setTime('note', 0)
  if (folders !== 'records' && times.getTime('noteDir')) await times.setTime('noteDir', 0)
  if (relations !== 'records' && times.getTime('relations')) await times.setTime('relations', 0)
}
