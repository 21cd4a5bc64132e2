import { defineNameDrafts, tellRefusal } from '../../notes/open/name_drafts.ts'
import { reloadBookDirList } from '../../shared/bookshelf/files_status.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { pushOneBookDirAction } from '../../shared/sync/push_one.ts'

/** The new names of the shelf's folders, until the core has stored them. */
export const bookFolderNames = defineNameDrafts({
  type: 'book-folder-name',
  syncedWith: 'book',
  async read(id) {
    const { data, ...answer } = await coreApi.getBookDirList()
    const folder = data?.find(({ localId }) => localId === id)
    return { ...answer, ...(folder && { data: decodeName(folder.name) }) }
  },
  async store(localId, newName) {
    const answer = tellRefusal(await coreApi.updateBookDirName({ localId, newName }))
    if (answer.code === 200) await reloadBookDirList()
    if (answer.data) void pushOneBookDirAction(localId)
    return answer
  },
})
