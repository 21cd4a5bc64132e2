import { v1 as timeUuid } from 'uuid'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { addTodo, updateTodo } from '../../things/things_state.ts'

/** To-dos that are written or changed, until the core has answered. A core that hangs may be killed with the program. */

type TodoFields = Readonly<Record<string, unknown>> & { readonly id: string }

interface TodoDraft {
  readonly fields: TodoFields
  readonly isNew: boolean
  readonly time: number
}

const drafts = defineOtherDrafts<TodoDraft>({
  type: 'todo',
  async store(_key, { fields, isNew, time }, isRestored) {
    if (isRestored) {
      const { code, msg, data } = await coreApi.getThingsAll({})
      if (code !== 200) return { code, msg }
      const known = data?.find(({ id }) => id === fields.id)
      // it was stored after all, or changed or deleted since
      if (isNew ? known : !known || known.updateTime > time) return { code: 200, msg: '' }
    }
    const refusal = await (isNew ? addTodo({ title: '', ...fields }) : updateTodo(fields))
    return refusal === undefined ? { code: 200, msg: '' } : { code: 500, msg: refusal }
  },
})

/** Both answer why the core has refused it; then it is the caller's again. */

export const saveNewTodo = (fields: Partial<ThingsRecord>): Promise<string | undefined> =>
  save({ ...fields, id: fields.id || timeUuid() }, true)

export const saveTodo = (fields: TodoFields): Promise<string | undefined> => save(fields, false)

async function save(fields: TodoFields, isNew: boolean): Promise<string | undefined> {
  const key = `todo:${fields.id}`
  const waiting = drafts.unsaved(key)
  const { code, msg } = await drafts.save(key, {
    fields: { ...waiting?.fields, ...fields },
    isNew: waiting?.isNew ?? isNew,
    time: Date.now(),
  })
  if (code === 200) return undefined
  drafts.drop(key)
  return msg
}
