/** The user's current model. Page storage shares it between the windows. */
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { firstText } from '../history_store/loose_values.ts'

const SOURCES = ['remote-sidebar', 'model-switch', 'runtime'] as const
/** The cloud's selection, a choice of the user, or what the model switch settled on. */
type ModelSource = (typeof SOURCES)[number]

export interface CurrentModelState {
  readonly userId: string
  /** As the core names the model; empty when none is known. */
  readonly modelCode: string
  readonly source: ModelSource | ''
}

const CURRENT_MODEL = 'mentra:vidi:current-model-state:v1'

declare global {
  /** Stands in when storage fails. */
  var __mentraVidiCurrentModelState__: CurrentModelState | undefined
}

const signedInUser = (): string => firstText(storag.getUserId())

export function readCurrentModelState(userId = signedInUser()): CurrentModelState {
  const held = globalThis.__mentraVidiCurrentModelState__
  const own = held?.userId === userId && held.modelCode ? held : undefined
  const stored = readStored(userId)
  const state =
    stored && stored.modelCode !== own?.modelCode ? stored : (own ?? { userId, modelCode: '', source: '' as const })
  return (globalThis.__mentraVidiCurrentModelState__ = state)
}

export const getCurrentMentraModelCode = (userId?: string): string => readCurrentModelState(userId).modelCode

/** The model that is current afterwards: what the user chose himself, the cloud's selection does not replace. */
export function setCurrentMentraModel(
  code: string,
  { source = 'runtime', userId = signedInUser() }: { source?: ModelSource; userId?: string } = {},
): string {
  const modelCode = code.trim()
  const current = readCurrentModelState(userId)
  if (!modelCode || (source === 'remote-sidebar' && current.source === 'model-switch')) return current.modelCode
  writeCurrentModelState({ userId, modelCode, source })
  return modelCode
}

export const clearCurrentModelState = (userId: string): void =>
  writeCurrentModelState({ userId, modelCode: '', source: '' })

/** Also puts an earlier state back. */
export function writeCurrentModelState(state: CurrentModelState): void {
  globalThis.__mentraVidiCurrentModelState__ = state
  try {
    if (state.userId && state.modelCode) pageStorage.setJson(CURRENT_MODEL, { ...state, updateTime: Date.now() })
    else pageStorage.remove(CURRENT_MODEL)
  } catch (error) {
    shell.logger.warn('[mentra][model-sync] the current model is not stored', error)
  }
}

function readStored(user: string): CurrentModelState | undefined {
  const { userId, modelCode, source } = fieldsOf(pageStorage.getJson(CURRENT_MODEL))
  const code = firstText(modelCode)
  if (!user || userId !== user || !code) return undefined
  return { userId: user, modelCode: code, source: SOURCES.find((one) => one === source) ?? '' }
}
