import { shallowReactive } from 'vue'
import { fieldsOf } from '../../../base/is_record.ts'
import type { NoteHistoryPreview, NoteHistoryVersionSummary } from '../../../base/model/note_history_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'

export const CURRENT = '__current__'
const DAMAGED = '该版本已损坏，无法预览或恢复'

export interface VersionPreview {
  readonly selectedPayload: unknown
  readonly baselinePayload?: unknown
  readonly comparisonStatus: NoteHistoryPreview['comparisonStatus']
  readonly isCurrent: boolean
}

/** A note's versions and the one that is looked at, for one opening of the dialog. The last choice wins. */
export function createVersionSelection(noteId: string, noteType: string, currentPayload: unknown) {
  const state = shallowReactive({
    versions: undefined as readonly NoteHistoryVersionSummary[] | undefined,
    /** Why the list is empty, if it could not be read. */
    listFailure: '',
    selectedId: CURRENT,
    loading: true,
    /** Or what is said in its place. */
    preview: '' as VersionPreview | string,
  })
  let selections = 0

  const list = () => coreApi.listNoteHistory(resolveNoteIdAlias(noteId), noteType).catch(() => undefined)
  const read = (versionId: string) =>
    coreApi.readNoteHistory(resolveNoteIdAlias(noteId), noteType, versionId).catch(() => undefined)
  const find = (versionId: string) => state.versions?.find((one) => one.versionId === versionId)

  async function load(): Promise<void> {
    const answer = await list()
    state.versions = (answer?.code === 200 && answer.data) || []
    if (answer?.code !== 200) state.listFailure = answer?.msg || '历史版本加载失败'
    await select(CURRENT)
  }

  async function select(id: string): Promise<void> {
    const own = (selections += 1)
    Object.assign(state, { selectedId: id, loading: true })
    const preview = await (id === CURRENT ? previewCurrent() : previewVersion(id))
    if (own === selections) Object.assign(state, { preview, loading: false })
  }

  async function previewCurrent(): Promise<VersionPreview> {
    const current = { selectedPayload: currentPayload, isCurrent: true }
    const newest = state.versions?.find(({ readable }) => readable)
    if (!newest) return { ...current, comparisonStatus: 'initial' }
    const answer = await read(newest.versionId)
    if (answer?.code !== 200) return { ...current, comparisonStatus: 'baseline-corrupted' }
    return { ...current, baselinePayload: answer.data?.payload, comparisonStatus: 'compared' }
  }

  async function previewVersion(versionId: string): Promise<VersionPreview | string> {
    if (!find(versionId)?.readable) return DAMAGED
    let answer = await read(versionId)
    if (answer?.code !== 200 && fieldsOf(answer?.data).errorCode === 'HISTORY_NOT_FOUND') {
      const listed = await list()
      if (listed?.code !== 200) return '历史版本列表已更新，请重新选择版本'
      state.versions = listed.data ?? []
      const version = find(versionId)
      if (!version?.readable) return version ? DAMAGED : '该版本已被整理，请选择其他版本'
      answer = await read(versionId)
    }
    if (answer?.code !== 200 || !answer.data) return answer?.msg || '版本读取失败'
    const { payload, baseline, comparisonStatus } = answer.data
    return { selectedPayload: payload, baselinePayload: baseline, comparisonStatus, isCurrent: false }
  }

  return { state, load, select }
}
