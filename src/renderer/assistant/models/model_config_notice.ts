/** Tells the assistant's pages, in this window and in the others, that models or providers have changed. */
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'

interface ModelConfigNotice {
  readonly reason: 'chat-input-switch' | 'model-selected' | 'provider-saved' | 'provider-deleted'
  readonly selectedModel?: string
  /** The page that sent it. */
  readonly originId?: string
}

const UPDATED = 'mentra:model-config-updated'
/** Storage tells only the other windows, and only of a changed value: hence its time. */
const MIRROR = 'mentra:vidi:model-config-updated:v1'

const modelConfigOriginId = `mentra-model-config-${Date.now()}-${Math.random().toString(36).slice(2)}`

export function notifyModelConfigUpdated(notice: ModelConfigNotice): void {
  const detail = { originId: modelConfigOriginId, ...notice }
  dispatchEvent(new CustomEvent(UPDATED, { detail }))
  try {
    pageStorage.setJson(MIRROR, { updateTime: Date.now(), detail })
  } catch (error) {
    shell.logger.warn('[mentra][model-sync] the other windows are not told', error)
  }
}

/** Gives the way to stop. */
export function watchModelConfigUpdated(hear: (notice: ModelConfigNotice) => void): () => void {
  const hearOwn = ({ detail }: CustomEventInit<ModelConfigNotice>) => detail && hear(detail)
  const hearOthers = ({ key }: StorageEvent) => {
    if (key !== MIRROR) return
    const { detail } = fieldsOf(pageStorage.getJson(MIRROR))
    if (fieldsOf(detail).reason) hear(detail as ModelConfigNotice)
  }
  addEventListener(UPDATED, hearOwn)
  addEventListener('storage', hearOthers)
  return () => {
    removeEventListener(UPDATED, hearOwn)
    removeEventListener('storage', hearOthers)
  }
}

export const isChatInputSwitchEvent = ({ reason }: ModelConfigNotice): boolean => reason === 'chat-input-switch'
export const isOwnModelConfigEvent = ({ originId }: ModelConfigNotice): boolean => originId === modelConfigOriginId
