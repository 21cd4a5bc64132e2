import { v1 as timeUuid } from 'uuid'
import { Constants, NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'

/** The list's record of a note that begins on this computer. */
export function newRecord(
  fields: Partial<StoredNote> & Pick<StoredNote, 'type'>,
): StoredNote & { readonly createTime: number } {
  const now = Date.now()
  return {
    noteId: `local${timeUuid()}`,
    noteName: '无标题',
    summary: '',
    createTime: now,
    updateTime: now,
    syntime: 0,
    protime: 0,
    userId: UserContext.getInstance().userId,
    version: Constants.APP_KEY,
    tagIds: '',
    dirName: '默认',
    dir: '0',
    isTop: 0,
    topTime: fields.isTop ? now : 0,
    isDel: 0,
    appDel: 0,
    localActionV2: NOTE_ACTION_V2.CREATE,
    ...fields,
  }
}
