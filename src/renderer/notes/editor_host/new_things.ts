/** To-dos that were made in a text. Their lines stand in the note already, so the core gets each sooner or later. */
import { delay } from '../../../base/async.ts'
import type { ThingChange } from '../../editor/plugins/things.ts'
import { coreApi } from '../../shared/clients/core_api.ts'

const RETRY_MS = [500, 5000, 30_000]

/** What was changed of those that the core may not have yet. */
const changes = new Map<string, Omit<ThingChange, 'id'>>()

export async function storeNewThing(id: string, title: string): Promise<void> {
  changes.set(id, {})
  for (let attempt = 0; ; attempt++) {
    const changed = changes.get(id) ?? {}
    // only an answer may have been lost, and by now the to-do may have a date, or be deleted
    const isThere = (attempt > 0 && (await isStored(id))) || (await add({ id, title, ...changed }))
    const isDone = isThere && (!Object.keys(changed).length || (await update({ id, ...changed })))
    if (isDone && changes.get(id) === changed) return void changes.delete(id)
    await delay(RETRY_MS[Math.min(attempt, RETRY_MS.length - 1)] ?? 0)
  }
}

/** Whether this to-do is still being stored, and takes the change along. */
export function changeNewThing({ id, ...change }: ThingChange): boolean {
  const earlier = changes.get(id)
  if (earlier) changes.set(id, { ...earlier, ...change })
  return earlier !== undefined
}

const add = (thing: ThingChange & { readonly title: string }): Promise<boolean> =>
  isTaken(thing.id, coreApi.addThings({ ...thing, expireTime: 0, localId: '0', fromNote: 1 }))

const update = (change: ThingChange): Promise<boolean> => isTaken(change.id, coreApi.batchUpdateThings([change]))

async function isTaken(id: string, call: Promise<{ readonly code: number; readonly msg: string }>): Promise<boolean> {
  const { code, msg } = await call.catch((error: unknown) => ({ code: 0, msg: String(error) }))
  if (code !== 200) shell.logger.error('[rich_note] a to-do of the note was not stored', id, msg)
  return code === 200
}

async function isStored(id: string): Promise<boolean> {
  const { data } = await coreApi.getThingsAll({}).catch(() => ({ data: undefined }))
  return !!data?.some((thing) => thing.id === id)
}
