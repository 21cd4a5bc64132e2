import { appEvent } from '../../../base/event/app_event.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { type ThingChange, thingsOf } from '../../editor/plugins/things.ts'
import type { ThingRecord } from '../../editor/types.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { pushOneThingsAction } from '../../shared/sync/push_one.ts'
import { openNote } from '../open/detail_views.ts'
import { noteListState } from '../state/list_values.ts'
import { theEditor } from './editor_instance.ts'
import { changeNewThing } from './new_things.ts'
import { setThingCache } from './editor_content.ts'
import { readExtContent, shownTextDetail, showStoredStyle } from './note_style.ts'
import { currentRichEditorSession, isRichEditorSessionActive } from './rich_editor_session.ts'

/** The to-dos and the look that a text note carries with it. */

interface Folder {
  dirId?: string
  localId?: string
  name?: string
  dirName?: string
}

/** Gives the editor the note's look and its to-dos as they are now. */
export async function loadRichNoteThings(): Promise<void> {
  showStoredStyle()
  setThingCache({ ...readExtContent(shownTextDetail()?.extContent) })
  await refreshThings()
}

/** How often the core has taken changes from here; what is being read then may be older. */
let settled = 0

/**
 * The to-dos may have been changed in their lists, here or elsewhere. True when the editor shows something new of them,
 * and has nothing else to save.
 */
export async function refreshThings(): Promise<boolean> {
  const session = currentRichEditorSession()
  const before = settled
  if (!thingsHere()?.list().length) return false
  const [all, dirs] = await Promise.all([loadToDoList(), coreApi.getThingsDirList()]).catch((error: unknown) => {
    shell.logger.error('[rich_note] the to-dos of the note stay as they were saved', error)
    return []
  })
  if (!all || !dirs || !isRichEditorSessionActive(session) || before !== settled) return false
  const known = new Map(all.map((thing) => [String(thing.id), thing]))
  const folders = dirs.code === 200 ? (dirs.data as Folder[]) : []
  const current = (thingsHere()?.list() ?? []).flatMap(({ id }) => {
    const stored = known.get(String(id))
    return stored ? [[id, refreshed(stored, folders)]] : []
  })
  const hook = window.JSHook
  const [isSaved, shown] = [hook?.getIsChanged?.() !== true, hook?.getAllThing?.()]
  setThingCache({ things: Object.fromEntries(current) as Record<string, ThingRecord> })
  // a typing run has ended with that, which counts as a change
  if (isSaved) hook?.setIsChanged?.(false)
  return isSaved && hook?.getAllThing?.() !== shown
}

const thingsHere = () => {
  const editor = theEditor()
  return editor && thingsOf(editor)
}

type Stored = ThingRecord & { dirId?: string }

/** All to-dos; undefined when the request fails, since a stale list would uncheck items. */
async function loadToDoList(): Promise<readonly Stored[] | undefined> {
  const { code, data } = await coreApi.getThingsAll({})
  return code === 200 ? (data as Stored[]) : undefined
}

function refreshed(stored: Stored, folders: readonly Folder[]): ThingRecord {
  const { id, dirId, expireTime = 0, doneFlag = 0, delFlag = 0, title = '' } = stored
  const folder = dirId ? folders.find((one) => one.dirId === dirId || one.localId === dirId) : undefined
  const place = dirId ? folder?.localId : '0'
  const dirName = folder?.name ?? folder?.dirName ?? ''
  return { id, ...(place !== undefined && { dirId: place }), dirName, expireTime, doneFlag, delFlag, title }
}

/**
 * The extended content to save with the text, with what was done to its to-dos in the editor; nothing when the editor
 * cannot tell, and then the stored one stays. Members that others have written stay too.
 */
export function buildRichNoteExtContent(detail = shownTextDetail()): string | undefined {
  const changes = thingsHere()?.changes() ?? []
  if (changes.length) void sendChanges(changes)
  return extContentOf(detail)
}

/** The same for a version: the changes to its to-dos are left for the save to send. */
export const peekRichNoteExtContent = (): string => extContentOf(shownTextDetail()) ?? ''

/** The ids of to-dos that the note has no line for any more. */
export const thingsWithoutLine = (): string[] => thingsHere()?.withoutLine() ?? []

/** The extended content of a note that no longer speaks of these to-dos. */
export function forgetThings(extContent: string | undefined, gone: readonly string[]): string | undefined {
  if (!extContent || !gone.length) return extContent
  const { things, ...others } = readExtContent(extContent)
  const kept = Object.entries(things ?? {}).filter(([id]) => !gone.includes(id))
  return JSON.stringify({ ...others, things: Object.fromEntries(kept) })
}

function extContentOf(detail: NoteJson | undefined): string | undefined {
  try {
    const content = readExtContent(detail?.extContent)
    if (openNote.noteStyleOverride) content.mceStyle = openNote.noteStyleOverride
    const edited = decodeURIComponent(window.JSHook?.getAllThing?.() ?? '')
    if (!edited || edited === '{}') return JSON.stringify(content)
    return JSON.stringify({ ...content, things: { ...content.things, ...(JSON.parse(edited) as object) } })
  } catch (error) {
    shell.logger.error('保存文字笔记失败extContet noteId:', noteListState.noteId, error)
    return undefined
  }
}

/** Until the core has taken the changes, the editor goes on reporting them. */
async function sendChanges(changes: readonly ThingChange[]): Promise<void> {
  const [session, things] = [currentRichEditorSession(), thingsHere()]
  const lists = new Set(changes.map(({ id }) => things?.get(id)?.dirId ?? '0'))
  try {
    const missing = await store(changes)
    const late = changes.filter(({ id }) => missing.includes(id))
    settle(changes.filter((change) => !late.includes(change)))
    if (!late.length) return
    // The note has come before these to-dos. What the cloud does not have either was deleted long ago.
    const fetched = await Promise.all(late.map(({ id }) => coreApi.pushOneThings(id)))
    if (fetched.some(({ code }) => code !== 200)) return
    await store(late)
    settle(late)
  } catch (error) {
    shell.logger.error('[rich_note] to-dos of the note were not stored', session?.noteId, error)
  }

  function settle(taken: readonly ThingChange[]): void {
    settled += 1
    if (isRichEditorSessionActive(session)) things?.settle(taken)
    shell.logger.info('保存文字笔记成功extContet noteId:', session?.noteId, taken.length)
    // lists and notes on the desktop show them too
    for (const localId of lists) appEvent.emit('sync_one_things', { localId })
  }
}

/** Answers the ids of those that are not here. */
async function store(changes: readonly ThingChange[]): Promise<readonly string[]> {
  const others = changes.filter((change) => !changeNewThing(change))
  if (!others.length) return []
  const { code, msg, data } = await coreApi.batchUpdateThings(others)
  if (code !== 200 && !data) throw new Error(msg)
  const missing = data ?? []
  // Ticks go to the cloud at once, as in a list. A name may still be typed, and goes with its note.
  for (const { id, doneFlag } of others)
    if (doneFlag !== undefined && !missing.includes(id)) void pushOneThingsAction(id)
  return missing
}
