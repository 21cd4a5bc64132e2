import { ref } from 'vue'
import { appEvent } from '../../../base/event/app_event.ts'
import type { ComplexBlockView } from '../../../base/format-complex-note.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { isSameTree } from '../../mind/data/snapshots.ts'
import { isViewData } from '../../mind/engine/view.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import type { ShownMind } from '../mind_host/mind_canvas.ts'
import { parseMindData } from '../mind_host/mind_file.ts'
import { isReplaced } from '../open/conflict_copy.ts'
import { openNote } from '../open/detail_views.ts'
import type { ComplexSession } from './complex_session.ts'

/** The mind map of an image block on the window's canvas. */

interface ComplexMindEditContext {
  readonly session: ComplexSession
  readonly blockId: number
  readonly filename: string
  readonly shown: ShownMind
  /** What is stored or queued. */
  content: ReturnType<ShownMind['readMindData']>
  /** `content` has a text that was still being typed: the picture follows when its node is closed. */
  isUnfinished: boolean
}

export const isMindShown = ref(false)

let context: ComplexMindEditContext | undefined
let opening = 0
/** Edits wait for their picture, and must reach the queue in their order. */
let queued: Promise<void> = Promise.resolve()
/** By note and block; newer than `openNote.mindPosition`. */
const lastPositions = new Map<string, unknown>()

export async function openMind(session: ComplexSession, block: ComplexBlockView): Promise<void> {
  const own = (opening += 1)
  const [blockId, filename] = [Number(block.id), block._image?.mind ?? '']
  try {
    await queued
    const [json, canvas] = await Promise.all([session.readBlock(block), import('../mind_host/mind_canvas.ts')])
    const tree = parseMindData(json ?? '')
    if (!tree) throw new Error('the file is missing or empty')
    await canvas.prepareMindCanvas()
    if (own !== opening) return
    appEvent.emit('show-mind')
    const shown = canvas.showMindData({ change: () => void saveMind(false) }, tree, storedPosition(session, blockId))
    // Read back, since nodes may have got uids: opening a map changes nothing.
    context = { session, blockId, filename, shown, content: shown.readMindData(false), isUnfinished: false }
    isMindShown.value = true
  } catch (error) {
    shell.logger.error(`[complex_note] the map was not read noteId=${session.noteId} block=${blockId}`, error)
    if (own === opening) DoneMessage.error('思维导图没有读出来')
  }
}

/** Fulfilled when every change so far is in the save queue. */
export function saveMind(flushTextEdit: boolean): Promise<void> {
  const tree = context?.shown.readMindData(flushTextEdit)
  if (!context || !tree) return queued
  const { session, blockId, filename, shown, content, isUnfinished } = context
  const isTyping = shown.isTyping()
  const isComplete = isTyping || !isUnfinished || isReplaced(session.noteId)
  if (isComplete && content && isSameTree(tree, content)) return queued
  context.isUnfinished = isTyping
  context.content = tree
  const mindData = JSON.stringify(tree)
  const thumbnail = isTyping ? undefined : shown.getMindThumbnail()
  queued = queued.then(async () => {
    void session.saveBlock({ kind: 'mind', blockId, filename, mindData, png: (await thumbnail) ?? '' }, isTyping)
  })
  return queued
}

/** Saves the map and its view, and goes back to the pages. */
export function closeMind(): Promise<void> {
  opening += 1
  const saved = saveMind(true)
  const closed = context
  if (!closed) return saved
  context = undefined
  savePosition(closed).catch((error: unknown) => shell.logger.error('saveMindNotePos error', error))
  closed.shown.release()
  isMindShown.value = false
  appEvent.emit('hide-mind')
  return saved
}

async function savePosition({ session: { noteId }, blockId, shown }: ComplexMindEditContext): Promise<void> {
  const position = shown.getMindTransform()
  if (!position) return
  lastPositions.set(`${noteId}/${blockId}`, position)
  const { code, msg } = await coreApi.saveMindNotePos(noteId, JSON.stringify(position), blockId)
  if (code !== 200) throw new Error(msg)
}

function storedPosition({ noteId }: ComplexSession, blockId: number) {
  const entries: unknown[] = Array.isArray(openNote.mindPosition) ? openNote.mindPosition : []
  const stored = entries.map((entry) => fieldsOf(entry)).find((entry) => Number(entry['blockId']) === blockId)
  const position = parseJsonOrObject(lastPositions.get(`${noteId}/${blockId}`) ?? stored?.['data'])
  return isViewData(position) ? position : undefined
}
