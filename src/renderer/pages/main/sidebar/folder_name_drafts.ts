import { appEvent } from '../../../../base/event/app_event.ts'
import { defineNameDrafts, tellRefusal } from '../../../notes/open/name_drafts.ts'
import { coreApi } from '../../../shared/clients/core_api.ts'
import { decodeName } from '../../../../base/note_name.ts'
import { findFolder } from './folder_rows.ts'

/** The new names of folders, until the core has stored them. */
export const folderNames = defineNameDrafts({
  type: 'folder-name',
  syncedWith: 'notes',
  async read(id) {
    const { data, ...answer } = await coreApi.getDirList()
    const folder = findFolder(data ?? [], id)
    return { ...answer, ...(folder && { data: decodeName(folder.dirName) }) }
  },
  async store(id, name) {
    const answer = tellRefusal(await coreApi.renameDir(id, name))
    // its row may show the old name, if the core was away
    if (answer.data) appEvent.emit('update_list')
    return answer
  },
})
