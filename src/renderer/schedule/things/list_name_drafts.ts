import { defineNameDrafts, tellRefusal } from '../../notes/open/name_drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { pushOneThingsDirAction } from '../../shared/sync/push_one.ts'
import { reloadTodoLists } from '../../things/things_state.ts'

/** The new names of to-do lists, until the core has stored them. */
export const listNames = defineNameDrafts({
  type: 'todo-list-name',
  syncedWith: 'things',
  async read(id) {
    const { data, ...answer } = await coreApi.getThingsDirList()
    const list = data?.find(({ localId }) => localId === id)
    return { ...answer, ...(list && { data: decodeName(list.name) }) }
  },
  async store(localId, newName) {
    const answer = tellRefusal(await coreApi.updateThingsDir({ localId, newName }))
    if (answer.code === 200) await reloadTodoLists()
    if (answer.data) void pushOneThingsDirAction(localId)
    return answer
  },
})
