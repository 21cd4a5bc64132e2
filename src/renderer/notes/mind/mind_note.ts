import { ref } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { isRecord } from '../../../base/is_record.ts'
import { createNodeRecord, type MindMapNode } from '../../mind/data/mind_map_node.ts'
import { getTitle } from '../../mind/data/outlines.ts'
import { isSameTree } from '../../mind/data/snapshots.ts'
import { cutText } from '../../../base/utils/string_utils.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { isViewData, type ViewData } from '../../mind/engine/view.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { createHistoryController } from '../history/history_controller.ts'
import { isMostGone } from '../history/most_gone.ts'
import { NoteHistoryCapture } from '../history/note_history_capture.ts'
import {
  beginTopic,
  drawTopic,
  prepareMindCanvas,
  showMindData,
  type ShownMind,
  startNewMap,
} from '../mind_host/mind_canvas.ts'
import { parseMindData, readMindFile } from '../mind_host/mind_file.ts'
import { isReplaced } from '../open/conflict_copy.ts'
import { type DetailView, openNote } from '../open/detail_views.ts'
import { drawFirstWords, takeFirstWords } from '../open/first_words.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { showSaveResult } from '../open/saved_toast.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { mapFileOf, type MindDetail, mindDrafts, savePosition, thumbnails } from './mind_drafts.ts'

/** The open mind note on the window's canvas: how it comes in, and how its changes get stored. */

const UNTITLED = '中心主题'
const MAX_TITLE_LENGTH = 80
const VIEW_STATE: ReadonlySet<string> = new Set(['isActive', '_showType', 'expand'])

interface Session {
  noteId: string
  revision: string
  readonly shown: ShownMind
  /** What is stored or queued; no tree for a note that was just made. */
  savedData: MindMapNode | undefined
  /** That of `savedData`, since the first save. Kept as a number: with handwriting it has some MB. */
  savedJsonLength: number | undefined
  savedPosition: string
  /** `savedData` has a text that was still being typed: name, picture and view follow when its node is closed. */
  isUnfinished: boolean
  /** The `savedData` of a lone topic that is shown until the note's map comes from another device. */
  readonly standIn: MindMapNode | undefined
}

let session: Session | undefined
let opening = 0
/** By note id. A note may be opened again before the core has its view. */
const lastPositions = new Map<string, string>()

/** The open note's map is missing or damaged; nothing is shown, and nothing is saved over it. */
export const isMapUnreadable = ref(false)

const capture = new NoteHistoryCapture({
  noteType: NOTE_TYPE.MIND,
  // a change is reported when its save starts, and every capture follows a save
  isDirty: () => false,
  getPayload() {
    const tree = session?.shown.readMindData(false)
    return session && tree && payloadOf(session.noteId, tree)
  },
})

export const mindHistory = createHistoryController({
  capture,
  texts: {
    notReady: '当前思维导图尚未准备好',
    consequence: '恢复后，当前思维导图将替换为所选历史版本。',
    unchanged: '当前内容已与该版本一致',
    restored: '历史版本已恢复',
  },
  createNote: coreApi.createMindNoteFromHistory,
})

export const mindNoteView: DetailView = {
  type: NOTE_TYPE.MIND,
  noteId: '',
  save: saveMindNote,
  beforeRefresh: leaveMindNote,
  refresh: showMindNote,
  update: updateMindNote,
  queueEdits() {
    // who writes in a node stays in it
    if (session) void saveMindNoteContent(session, false)
  },
  moveTo(noteId) {
    capture.moveTo(noteId)
    if (session) session.noteId = noteId
  },
  editedRevision: (noteId) => (isSameNoteIdentity(noteId, session?.noteId) ? session?.revision : undefined),
  captureHistory(reason) {
    if (session) void saveMindNoteContent(session, false)
    return capture.capture(reason, true)
  },
}

/** Empties the canvas. Unsaved changes are queued; this does not wait for them. */
export function leaveMindNote(): void {
  opening += 1
  isMapUnreadable.value = false
  const left = session
  if (!left) return
  void saveMindNoteContent(left, true)
  capture.leave()
  left.shown.release()
  session = undefined
}

async function showMindNote(): Promise<void> {
  leaveMindNote()
  const own = opening
  const { activeNoteItem: item, currentNoteDetail: detail, noteId } = noteListState
  if (!item || !detail || !isSameNoteIdentity(item.noteId, noteId)) return
  const [{ revision }, position] = [openNote, storedPosition(noteId)]
  try {
    const [tree] = await Promise.all([readMap(noteId, detail), prepareMindCanvas()])
    if (own !== opening) return
    const change = () => void saveMindNoteContent(opened, false)
    const shown = showMindData({ change }, tree ?? createNodeRecord({ text: UNTITLED }), tree && position)
    // Only who has made a note gives it its first map file: elsewhere that would conflict with the one on its way.
    const isNew = !tree && isSameNoteIdentity(openNote.newNoteId, noteId)
    if (isNew) startNewMap()
    // Read back, since nodes may have got uids: opening a note changes nothing.
    const savedData = isNew ? undefined : shown.readMindData(false)
    const savedPosition = positionOf(shown)
    const saved = { savedData, savedJsonLength: undefined, savedPosition, isUnfinished: false }
    const opened: Session = { noteId, revision, shown, ...saved, standIn: tree ? undefined : savedData }
    session = opened
    if (isNew) change()
    // It may be opened twice while the first words are typed.
    const isOpen = () => own === opening
    drawFirstWords(noteId, drawTopic)
    void takeFirstWords(noteId, isOpen).then((first) => {
      if (!isOpen() || !first) return
      beginTopic(first.words, !first.takesFocus, first.paste?.clipboardData)
    })
    startVersions(opened)
  } catch (error) {
    shell.logger.error(`[mind_note] the map was not read noteId=${noteId}`, error)
    if (own === opening) isMapUnreadable.value = true
  }
}

/** Another device has changed the map on the canvas. */
async function updateMindNote(newer: MindDetail, noteId: string): Promise<(() => void) | undefined> {
  const open = session
  const tree = open && (await readMap(noteId, newer))
  const isFirst = !!open?.standIn && open.standIn === open.savedData
  const show = tree && open.shown.prepareUpdate(tree, isFirst)
  if (!show) return undefined
  return () => {
    capture.leave()
    show()
    const savedData = open.shown.readMindData(false)
    Object.assign(open, { revision: openNote.revision, savedData, savedJsonLength: undefined })
    if (isFirst) open.savedPosition = positionOf(open.shown)
    startVersions(open)
  }
}

/** What is changed from here on counts as changes to the map that was shown. */
function startVersions({ noteId, savedData }: Session): void {
  const loaded = savedData && payloadOf(noteId, savedData)
  capture.start(noteId, loaded && (() => loaded))
}

async function readMap(noteId: string, detail: MindDetail): Promise<MindMapNode | undefined> {
  if (detail.unsavedMindData) return parseMindData(detail.unsavedMindData)
  const name = mapFileOf(detail)
  return name ? readMindFile(noteId, name) : undefined
}

function storedPosition(noteId: string): ViewData | undefined {
  const [first]: unknown[] = Array.isArray(openNote.mindPosition) ? openNote.mindPosition : []
  const position = parseJsonOrObject(lastPositions.get(noteId) ?? (isRecord(first) ? first.data : undefined))
  return isViewData(position) ? position : undefined
}

/** A `manual` save shows its success or failure. */
async function saveMindNote(target = '', manual = false): Promise<void> {
  const saved = session
  if (!saved || (target && !isSameNoteIdentity(target, saved.noteId))) return
  await saveMindNoteContent(saved, false)
  const answer = await mindDrafts.settle(saved.noteId)
  if (!manual) return
  if (session === saved) void capture.capture('manual')
  showSaveResult(answer)
}

/** Takes what has changed before it first waits: the canvas may be another note's by then. */
async function saveMindNoteContent(saved: Session, flushTextEdit: boolean): Promise<void> {
  const { shown, revision, savedData, savedJsonLength, savedPosition, isUnfinished } = saved
  const noteId = resolveNoteIdAlias(saved.noteId)
  const tree = shown.readMindData(flushTextEdit)
  if (!tree) return
  const isTyping = shown.isTyping()
  const isSame = !!savedData && isSameTree(tree, savedData)
  if (isTyping && isSame) return
  saved.isUnfinished = isTyping
  const position = (saved.savedPosition = positionOf(shown))
  if (position !== savedPosition) lastPositions.set(noteId, position)
  // of a map that was replaced elsewhere nothing follows
  if (isSame && (!isUnfinished || isReplaced(noteId))) {
    if (position !== savedPosition && !(await savePosition(noteId, position))) saved.savedPosition = ''
    return
  }
  saved.savedData = tree
  const mindData = JSON.stringify(tree)
  saved.savedJsonLength = mindData.length
  if (savedData && session === saved) {
    const length = savedJsonLength ?? JSON.stringify(savedData).length
    if (isMostGone({ length }, mindData)) void capture.captureFormer(payloadOf(noteId, savedData))
  }
  capture.markContentChanged()
  const record = recordOf(noteId)
  const noteName = decodeName(record?.noteName)
  const isEncrypt = record?.isEncrypt === 1
  const title = noteName === UNTITLED ? titleOf(tree) : undefined
  const draft = { mindData, noteName, isEncrypt, revision, ...(!isTyping && { position, title }) }
  if (!isTyping) thumbnails.set(draft, shown.getMindThumbnail())
  // After a refusal the draft is retried, and the line above the note says so.
  const { code } = await mindDrafts.save(noteId, draft)
  if (code === 200 && !isTyping) reportNoteEvent('note_edit', { note_type: 'mind_map_note' }, 'note_detail')
}

/** In the form in which the core keeps it, so that it can tell when a version equals the map. */
function payloadOf(noteId: string, tree: MindMapNode) {
  const json = JSON.stringify(tree, (key, value: unknown) => (VIEW_STATE.has(key) ? undefined : value))
  const title = String(tree.data.text ?? tree.data._oldText ?? '').trim() || decodeName(recordOf(noteId)?.noteName)
  return { title: title || UNTITLED, mindData: JSON.parse(json) as unknown }
}

function recordOf(noteId: string) {
  const { activeNoteItem, noteList } = noteListState
  return [activeNoteItem, ...noteList].find((note) => isSameNoteIdentity(noteId, note?.noteId))
}

function titleOf(root: MindMapNode): string | undefined {
  const title = cutText(getTitle(root).replaceAll('\n', ' ').trim(), MAX_TITLE_LENGTH)
  return title && title !== UNTITLED ? title : undefined
}

/** Where the last press on the canvas began (`sx`, `sy`) changes with every click, and is no part of the view. */
function positionOf(shown: ShownMind): string {
  const view = shown.getMindTransform()
  return JSON.stringify(view && { ...view, state: { ...view.state, sx: 0, sy: 0 } })
}
