import { v1 as timeUuid } from 'uuid'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { addTodo, updateTodo } from '../../things/things_state.ts'

/** To-dos that are written or changed, until the core has answered. A core that hangs may be killed with the program. */

type TodoFields = Readonly<Record<string, unknown>> & { readonly id: string }

interface TodoDraft {
  readonly fields: TodoFields
  readonly isNew: boolean
  /** The to-do as it was before each change that waits. */
  readonly former?: readonly Partial<ThingsRecord>[]
}

const drafts = defineOtherDrafts<TodoDraft>({
  type: 'todo',
  // nobody else knows a new one
  syncedWith: ({ isNew }) => (isNew ? undefined : 'things'),
  async store(_key, draft, isRestored) {
    const { fields, isNew } = draft
    if (!isRestored) return send(fields, isNew)
    const { code, msg, data } = await coreApi.getThingsAll({})
    if (code !== 200) return { code, msg }
    const known = data?.find(({ id }) => id === fields.id)
    const late = known ? lateFields(draft, known) : fields
    const isOver = known ? known.delFlag || !Object.keys(late).length : !isNew
    const answer = isOver ? DONE : await send({ ...late, id: fields.id }, !known)
    // lists show the draft until now, and the cloud may take its time
    appEvent.emit('sync_one_things', { localId: known?.localId })
    return answer
  },
})

const DONE = { code: 200, msg: '' }

async function send(fields: TodoFields, isNew: boolean): Promise<CoreAnswer<unknown>> {
  const refusal = await (isNew ? addTodo({ title: '', ...fields }) : updateTodo(fields))
  return refusal === undefined ? DONE : { code: 500, msg: refusal }
}

/** What nobody has changed since. */
function lateFields({ fields, former }: TodoDraft, known: ThingsRecord): Partial<ThingsRecord> {
  const isAsBefore = (name: string) => former?.some((before) => valueIn(before, name) === valueIn(known, name)) ?? true
  return Object.fromEntries(Object.entries(fields).filter(([name]) => name !== 'id' && isAsBefore(name)))
}

/** What is empty may be missing. */
const valueIn = (todo: object, name: string): unknown => (todo as Readonly<Record<string, unknown>>)[name] || undefined

/** The to-do with what an earlier run has left of it. */
export function withLeftChange(todo: ThingsRecord): ThingsRecord {
  const left = drafts.left(keyOf(todo.id))
  return left ? { ...todo, ...lateFields(left, todo) } : todo
}

/** Both answer why the core has refused it; then it is the caller's again. */

export const saveNewTodo = (fields: Partial<ThingsRecord>): Promise<string | undefined> =>
  save(draftOf({ ...fields, id: fields.id || timeUuid() }))

/** `before` is the to-do without the change. */
export const saveTodo = (fields: TodoFields, before: Partial<ThingsRecord>): Promise<string | undefined> =>
  save(draftOf(fields, before))

/** What stands in the open row of a to-do; without fields it is as it was. */
export const keepTypedTodo = (fields: Partial<ThingsRecord>, before: ThingsRecord): void =>
  drafts.keepTyped(
    keyOf(before.id),
    Object.keys(fields).length ? draftOf({ ...fields, id: before.id }, before) : undefined,
  )

const keyOf = (id: string): string => `todo:${id}`

function draftOf(fields: TodoFields, before?: Partial<ThingsRecord>): TodoDraft {
  const waiting = drafts.unsaved(keyOf(fields.id))
  const earlier = waiting ?? drafts.left(keyOf(fields.id))
  return {
    fields: { ...waiting?.fields, ...fields },
    isNew: waiting?.isNew ?? !before,
    former: [...(earlier?.former ?? []), ...(before ? [before, { ...before, ...earlier?.fields }] : [])],
  }
}

async function save(draft: TodoDraft): Promise<string | undefined> {
  const key = keyOf(draft.fields.id)
  const { code, msg } = await drafts.save(key, draft)
  if (code === 200) return undefined
  drafts.drop(key)
  return msg
}
