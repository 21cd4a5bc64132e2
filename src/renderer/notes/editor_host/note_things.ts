import { appEvent } from '../../../base/event/app_event.ts'
import type { NoteJson } from '../../../base/model/note_model.ts'
import { THING_LINK, thingsOf } from '../../editor/plugins/things.ts'
import type { ThingRecord } from '../../editor/types.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { openNote } from '../open/detail_views.ts'
import { noteListState } from '../state/list_values.ts'
import { theEditor } from './editor_instance.ts'
import { setThingCache } from './editor_content.ts'
import { applyNoteStyle, currentNoteEditorStyle, readExtContent, shownTextDetail } from './note_style.ts'
import { currentRichEditorSession, isRichEditorSessionActive } from './rich_editor_session.ts'

/** The to-dos and the look that a text note carries with it. */

interface Folder {
  dirId?: string
  localId?: string
  name?: string
  dirName?: string
}

/**
 * Gives the editor the note's look and its to-dos as they are now. The answer are those that the note has no line for:
 * the program has ended before the note was left, and nobody was asked about them.
 */
export async function loadRichNoteThings(): Promise<readonly ThingRecord[]> {
  openNote.noteStyleOverride = ''
  applyNoteStyle(currentNoteEditorStyle())
  giveThings(savedThings())
  const lines = [...(theEditor()?.getBody().querySelectorAll(`[${THING_LINK}]`) ?? [])]
  const shown = new Set(lines.map((line) => line.getAttribute(THING_LINK)))
  const listed = await refreshThings()
  return listed.filter(({ id, delFlag }) => !delFlag && !shown.has(id))
}

const savedThings = (): Record<string, ThingRecord> => ({
  ...readExtContent(shownTextDetail()?.extContent).things,
})

/** The to-dos may have been changed in their lists, here or elsewhere. Gives those that still stand in a list. */
export async function refreshThings(): Promise<readonly ThingRecord[]> {
  const session = currentRichEditorSession()
  const things = savedThings()
  if (!Object.keys(things).length) return []
  const [all, dirs] = await Promise.all([loadToDoList(), coreApi.getThingsDirList()]).catch((error: unknown) => {
    shell.logger.error('[rich_note] the to-dos of the note stay as they were saved', error)
    return []
  })
  if (!all || !dirs || !isRichEditorSessionActive(session)) return []
  const known = new Map(all.map((thing) => [String(thing.id), thing]))
  const folders = dirs.code === 200 ? (dirs.data as Folder[]) : []
  const current = Object.fromEntries(
    Object.entries(things).map(([id, thing]) => [id, refreshed(thing, known.get(id), folders)]),
  )
  giveThings(current)
  return Object.values(current).filter(({ id }) => known.has(String(id)))
}

/** As the editor was given them. It answers with whole records, of which others may have changed something since. */
let given = new Map<unknown, ThingRecord>()

function giveThings(things: Record<string, ThingRecord>): void {
  given = new Map(Object.values(things).map((thing) => [thing.id, thing]))
  setThingCache({ things })
}

/** Only what was changed in the editor. */
export function editedFields<T extends ThingRecord>(thing: T): Partial<T> & Pick<T, 'id'> {
  const before: Partial<ThingRecord> = given.get(thing.id) ?? {}
  const changed = Object.entries(thing).filter(([name, value]) => value !== before[name as keyof ThingRecord])
  return { ...(Object.fromEntries(changed) as Partial<T>), id: thing.id }
}

type Stored = ThingRecord & { dirId?: string }

/** All to-dos; undefined when the request fails, since a stale list would uncheck items. */
async function loadToDoList(): Promise<readonly Stored[] | undefined> {
  const { code, data } = await coreApi.getThingsAll({})
  return code === 200 ? (data as Stored[]) : undefined
}

function refreshed(thing: ThingRecord, stored: Stored | undefined, folders: readonly Folder[]): ThingRecord {
  if (!stored) return thing
  const { id, dirId, expireTime = 0, doneFlag = 0, delFlag = 0, title = '' } = stored
  const folder = dirId ? folders.find((one) => one.dirId === dirId || one.localId === dirId) : undefined
  const place = dirId ? folder?.localId : '0'
  const dirName = folder?.name ?? folder?.dirName ?? ''
  return { id, ...(place !== undefined && { dirId: place }), dirName, expireTime, doneFlag, delFlag, title }
}

interface EditedThing extends ThingRecord {
  type?: string
}

/**
 * The extended content to save with the text, with what was done to its to-dos in the editor; nothing when the editor
 * cannot tell, and then the stored one stays. Members that others have written stay too.
 */
export function buildRichNoteExtContent(detail = shownTextDetail()): string | undefined {
  return extContentOf(detail, sendChanges)
}

/** The same for a version: the changes to its to-dos are left for the save to send. */
export const peekRichNoteExtContent = (): string => extContentOf(shownTextDetail()) ?? ''

/** To-dos whose lines were deleted in the editor's note since it was opened. */
export function thingsWithoutLine(): readonly ThingRecord[] {
  const editor = theEditor()
  return (editor && thingsOf(editor)?.gone()) ?? []
}

/** The extended content of a note that no longer speaks of these to-dos. */
export function forgetThings(extContent: string | undefined, gone: readonly ThingRecord[]): string | undefined {
  if (!extContent || !gone.length) return extContent
  const { things, ...others } = readExtContent(extContent)
  const isKept = ([id]: [string, unknown]) => !gone.some((thing) => thing.id === id)
  return JSON.stringify({ ...others, things: Object.fromEntries(Object.entries(things ?? {}).filter(isKept)) })
}

function extContentOf(detail: NoteJson | undefined, send?: typeof sendChanges): string | undefined {
  try {
    const content = readExtContent(detail?.extContent)
    if (openNote.noteStyleOverride) content.mceStyle = openNote.noteStyleOverride
    const edited = decodeURIComponent(window.JSHook?.getAllThing?.() ?? '')
    if (!edited || edited === '{}') return JSON.stringify(content)
    const changes: ReturnType<typeof changeOf>[] = []
    const things = { ...content.things }
    for (const [key, thing] of Object.entries(JSON.parse(edited) as Record<string, EditedThing>)) {
      const type = thing.type?.toLowerCase()
      if (thing.id && (type === 'update' || type === 'delete')) changes.push(changeOf(thing))
      if (type === 'delete') delete things[key]
      else things[key] = thing
    }
    if (changes.length) void send?.(changes, things)
    return JSON.stringify({ ...content, things })
  } catch (error) {
    shell.logger.error('保存文字笔记失败extContet noteId:', noteListState.noteId, error)
    return undefined
  }
}

function changeOf(thing: EditedThing) {
  const { id, dirId: localId, expireTime, doneFlag, delFlag, title } = editedFields(thing)
  return { id, localId, expireTime, doneFlag, delFlag, title }
}

/** Until the core has taken the changes, the editor goes on reporting them. */
async function sendChanges(
  changes: readonly ReturnType<typeof changeOf>[],
  things: Record<string, ThingRecord>,
): Promise<void> {
  const session = currentRichEditorSession()
  try {
    const { code, msg } = await coreApi.batchUpdateThings(changes)
    if (code !== 200) throw new Error(msg)
    shell.logger.info('保存文字笔记成功extContet noteId:', session?.noteId, changes.length)
    // lists and notes on the desktop show them too
    const lists = Object.values(things).map(({ dirId = '0' }) => dirId)
    for (const localId of new Set(lists)) appEvent.emit('sync_one_things', { localId })
    if (isRichEditorSessionActive(session)) giveThings(things)
  } catch (error) {
    shell.logger.error('[rich_note] to-dos of the note were not stored', session?.noteId, error)
  }
}
