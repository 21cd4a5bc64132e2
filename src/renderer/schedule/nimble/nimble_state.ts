/** The marks that the user follows, as every view of this window shows them, and the changes to them. */
import { shallowReactive } from 'vue'
import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import { defineNameDrafts, tellRefusal } from '../../notes/open/name_drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'

const FILTERS = [
  { title: '全部', days: 0, icon: 'followStar', activeIcon: 'followStars' },
  { title: '最近七天', days: 7, icon: 'followStar7', activeIcon: 'followStar7s' },
  { title: '最近一个月', days: 30, icon: 'followStar30', activeIcon: 'followStar30s' },
  { title: '最近三个月', days: 90, icon: 'followStar60', activeIcon: 'followStar60s' },
] as const
type NimbleFilter = (typeof FILTERS)[number]

/** Values are replaced, never changed in place. */
export const nimbleDataStatus = shallowReactive({
  nimbleFilters: FILTERS,
  nimbleFilter: FILTERS[0] as NimbleFilter,
  nimbleList: [] as readonly NimbleRecord[],
  /** How many there were in all when all were last read. */
  length: 0,
  hasLoaded: false,
})
const state = nimbleDataStatus

export async function selectNimbleFilter(filter: NimbleFilter): Promise<void> {
  state.nimbleFilter = filter
  await loadNimbles()
}

/** Loads by their number: an answer may arrive after that of a later one. */
let lastLoad = 0

/** Reads the marks of the chosen filter again; what cannot be read stays as it was. */
export async function loadNimbles(): Promise<void> {
  const own = (lastLoad += 1)
  const { days } = state.nimbleFilter
  const { code, data } = await coreApi.getNumbles(days)
  if (own !== lastLoad || code !== 200 || !data) return
  state.nimbleList = data.filter(({ content }) => content)
  if (!days) state.length = state.nimbleList.length
  state.hasLoaded = true
}

/** Each change goes to the cloud with its note. The calls below answer why the core has refused it. */

export const setNimbleTop = ({ localId, noteId }: NimbleRecord, isTop: boolean): Promise<string | undefined> =>
  changed(noteId, coreApi.setTopNumble({ localId, isTop }))

export const deleteNimble = ({ localId, noteId }: NimbleRecord): Promise<string | undefined> =>
  changed(noteId, coreApi.delNumble(localId))

/** The words of stars, until the core has stored them. */
export const nimbleWords = defineNameDrafts({
  type: 'star-words',
  syncedWith: 'notes',
  async read(id) {
    const { data, ...answer } = await coreApi.getNumbles(0)
    return { ...answer, data: data?.find(({ localId }) => localId === id)?.content }
  },
  async store(localId, content) {
    const answer = tellRefusal(await coreApi.updateNumble(localId, content))
    await loadNimbles()
    return answer
  },
})

/** Shows the new words at once. False when the core has refused them, undefined while they wait for it. */
export async function updateNimble(star: NimbleRecord, content: string): Promise<boolean | undefined> {
  state.nimbleList = state.nimbleList.map((one) => (one.localId === star.localId ? { ...one, content } : one))
  const { code, data } = await nimbleWords.save(star.localId, content, star.content)
  if (code !== 200) return undefined
  if (data && star.noteId) void pushNote(star.noteId)
  return data === true
}

async function changed(noteId: string, call: Promise<{ code: number; msg: string }>): Promise<string | undefined> {
  const { code, msg } = await call
  if (code === 200 && noteId) void pushNote(noteId)
  await loadNimbles()
  return code === 200 ? undefined : msg || '保存失败'
}

/** What fails here waits for the next sync. */
async function pushNote(noteId: string): Promise<void> {
  try {
    const { code, msg } = await coreApi.pushOneNote(noteId, true)
    if (code !== 200) throw new Error(msg)
  } catch (error) {
    shell.logger.error('[nimble] push failed', noteId, error)
  }
}
