import { appEvent } from '../../../base/event/app_event.ts'
import { coreApi } from '../clients/core_api.ts'
import { endSync } from './sync_action.ts'

/** Sends single to-dos, books and their folders to the cloud. A failure is logged; the next sync sends them again. */

export async function syncAllThingsAction(): Promise<void> {
  await push('syncThings', coreApi.syncThings())
}

export async function pushOneThingsAction(id: string): Promise<void> {
  const data = await push('pushOneThings', coreApi.pushOneThings(id))
  // it is stored here in any case, and other views show it
  appEvent.emit('sync_one_things', { localId: (data as { localId?: string } | undefined)?.localId })
}

export async function pushOneThingsDirAction(id: string): Promise<void> {
  if (await push('pushOneThingsDir', coreApi.pushOneThingsDir(id))) appEvent.emit('sync_one_things', { localId: id })
  else endSync()
}

export async function pushOneBookAction(localId: string): Promise<void> {
  await push('pushOneBook', coreApi.pushOneBook(localId))
}

export async function syncBookAction(): Promise<void> {
  await push('syncBook', coreApi.syncBook())
}

export async function pushOneBookDirAction(localId: string): Promise<void> {
  if (!(await push('pushOneBookDir', coreApi.pushOneBookDir(localId)))) endSync()
}

/** The answer's data, or true without any; nothing when it failed. */
async function push(name: string, call: Promise<{ code: number; msg: string; data?: unknown }>): Promise<unknown> {
  try {
    const { code, msg, data } = await call
    if (code === 200) return data ?? true
    shell.logger.error(`[sync_action] ${name} failed`, msg)
  } catch (error) {
    shell.logger.error(`[sync_action] ${name} failed`, error)
  }
  return undefined
}
