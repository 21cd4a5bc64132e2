import { unescapeStoredHtml } from '../../../base/stored_html.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { removeHtml } from '../../../note_format/text/html_text.ts'
import type { ThingRecord } from '../../editor/types.ts'
import {
  isEditorReady,
  lockEditor,
  runEditorCommand,
  theEditor,
  whenEditorStarts,
  whileOpen,
} from './editor_instance.ts'
import { currentRichEditorSession, isRichEditorSessionActive, type RichEditorSession } from './rich_editor_session.ts'
import { drawAll, drawGradually } from './gradual_display.ts'
import { hideWebPictures } from './web_pictures.ts'

/** What the editor holds, and how it gets there. */

interface EditorSnapshot {
  readonly session: RichEditorSession
  readonly html: string
  readonly text: string
}

/** The content as HTML; empty only when it could not be read. */
export function readEditorHtml(): string {
  const editor = theEditor()
  try {
    const html = (editor?.getContent() ?? '').replace(/<!--.*?-->/g, '')
    if (!html.trim() && !editor?.getBody()) return ''
    return html || '<p></p>'
  } catch (error) {
    shell.logger.error('[rich_note] the editor could not be read', error)
    return ''
  }
}

/** The session whose text stands in the editor; before its first write the text is still the last owner's. */
let filledBy = ''

export function takeEditorSnapshot(session: RichEditorSession | undefined): EditorSnapshot | undefined {
  if (!session || session.sessionId !== filledBy || !isRichEditorSessionActive(session)) return undefined
  const html = readEditorHtml()
  return { session, html, text: removeHtml(html) }
}

export const readEditorMarkdown = (): string => window.JSHook?.getContentMd?.() ?? ''

export const markdownToHtml = (markdown: string): string =>
  window.JSHook?.md2Html?.(encodeURIComponent(markdown)) || markdown

/** Puts content into the editor for the owner of the session, and for nobody else. */
export function writeEditorContent(given: RichEditorSession | undefined, html: unknown): boolean {
  const session = given ?? currentRichEditorSession()
  if (!session) {
    shell.logger.info('拒绝没有 MCE session 的 setContent')
    return false
  }
  const { sessionId, source } = session
  if (!isEditorReady()) {
    whenEditorStarts(() => {
      if (isRichEditorSessionActive(session)) writeEditorContent(session, html)
      else shell.logger.info('丢弃已失效 MCE session 的延迟 setContent', sessionId, source)
    })
    return false
  }
  if (!isRichEditorSessionActive(session)) {
    shell.logger.info('丢弃非活跃 MCE session 的 setContent', sessionId, source)
    return false
  }
  try {
    const content = typeof html === 'string' ? hideWebPictures(unescapeStoredHtml(html), session.noteId) : ''
    filledBy = ''
    drawGradually(content)
    // unlocked first, since unlocking forces a layout of the editor's content
    lockEditor('loading', false)
    whileOpen(() => theEditor()?.setContent(content, { isNoteInit: true }))
    window.JSHook?.setIsChanged?.(false)
    filledBy = sessionId
    return true
  } catch (error) {
    lockEditor('loading', true)
    shell.logger.error('[rich_note] the content could not be shown', sessionId, error)
    return false
  }
}

interface WordCount {
  body: { getWordCount(): number; getCharacterCount(): number }
}

export function editorWordCount(): { wordCount: number; characterCount: number } {
  const count = theEditor()?.plugins['wordcount'] as WordCount | undefined
  return { wordCount: count?.body.getWordCount() ?? 0, characterCount: count?.body.getCharacterCount() ?? 0 }
}

export function insertEditorImage(objectName: string, path: string): void {
  const src = path.startsWith('file://') ? path : fileAddress(path)
  runEditorCommand('jmqUpdateImage', { objectName, src })
  shell.logger.info('addImage jmqUpdateImage', objectName, src)
}

export const setEditorNoteId = (noteId: string): void => runEditorCommand('SetNoteId', noteId)

export const updateSingleThing = (thing: ThingRecord): void => runEditorCommand('updateSingleThing', thing)

export const setThingCache = (extContent: { things?: Record<string, ThingRecord> }): void =>
  runEditorCommand('SetThingCacheData', extContent.things)

export function resetEditorUndo(): void {
  theEditor()?.undoManager.reset()
}

// --- typed since the note was opened

let isTyped = false

export const setEditorTyped = (value: boolean): void => void (isTyped = value)
export const wasEditorTyped = (): boolean => isTyped
export const markStyleTouched = (): void => setEditorTyped(true)

// --- where the text is scrolled to

const SCROLL_MS = 10
let scrollTarget = 0

export const currentScrollTop = (): number => Math.floor(theEditor()?.getWin()?.scrollY ?? 0)

export function restoreScrollTop(top: unknown): void {
  scrollTarget = Number.parseInt(String((top as number | undefined) ?? 0), 10) || 0
  if (!scrollTarget || scrollTarget === currentScrollTop()) return
  drawAll()
  // at once, since a click may be waiting; later again, since a hidden editor does not scroll
  scrollToTarget()
  setTimeout(scrollToTarget, SCROLL_MS)
}

function scrollToTarget(): void {
  if (scrollTarget && scrollTarget !== currentScrollTop()) theEditor()?.getWin()?.scrollTo(0, scrollTarget)
}

export function scrollEditorToTop(): void {
  theEditor()?.dispatch('ScrollContent')
  if (currentScrollTop() > 0) theEditor()?.getWin().scrollTo(0, 0)
}
