import { type Ref, shallowRef, watch } from 'vue'
import { fieldsOf } from '../../../base/is_record.ts'
import { coreApi } from '../../shared/clients/core_api.ts'

export const MAX_LINKED_NOTES = 5

export interface LinkedNoteRef {
  readonly noteId: string
  readonly noteName?: string | undefined
  readonly noteType?: number | undefined
}

interface ShownLink {
  readonly link: LinkedNoteRef
  readonly isRecycled: boolean
}

export function linkedNotesOf(extInfo: string | undefined): LinkedNoteRef[] {
  try {
    const links: unknown = JSON.parse(extInfo || '[]')
    return Array.isArray(links) ? links.filter((link): link is LinkedNoteRef => !!fieldsOf(link)['noteId']) : []
  } catch {
    return [] // other clients may keep something else there
  }
}

/** The stored links at once, then as their notes are now. */
export function useShownLinks(links: () => readonly LinkedNoteRef[]): Readonly<Ref<readonly ShownLink[]>> {
  const shown = shallowRef<readonly ShownLink[]>([])
  watch(
    links,
    async (stored) => {
      const first = (shown.value = stored.map((link) => ({ link, isRecycled: false })))
      const current = await refreshLinkedNotes(stored)
      if (shown.value === first) shown.value = current
    },
    { immediate: true },
  )
  return shown
}

/** Notes that are deleted for good drop out; one that cannot be asked for stays as it is. */
async function refreshLinkedNotes(links: readonly LinkedNoteRef[]): Promise<ShownLink[]> {
  const refreshed = links.map(async (link) => {
    const { code, data } = await coreApi.getNoteDetail(link.noteId)
    if (code !== 200) return [{ link, isRecycled: false }]
    const note = data?.prop
    if (!note?.noteId || note.isDel === 1) return []
    return [{ link: { ...link, noteName: note.noteName }, isRecycled: note.appDel === 1 }]
  })
  return (await Promise.all(refreshed)).flat()
}
