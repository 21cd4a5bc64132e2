import config, { BASE_API_URL, BASE_API_URL6 } from '../../../base/config.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { isFieldInUse } from '../../shared/field_focus.ts'
import { editorHost } from '../hosts.ts'
import { isEditorReady, runEditorCommand, theEditor } from './editor_instance.ts'
import { isRichEditorSessionActive, type RichEditorSession } from './rich_editor_session.ts'

/** The editor's panels that write with the help of the maker's services. */

const access = () => ({
  userId: storag.getUserId(),
  apiKey: config.WS.API_KEY,
  apiSecret: config.WS.API_SECRET,
  baseApiUrl: BASE_API_URL,
  baseWsUrl: BASE_API_URL6,
})

export const showMeetingSummary = (objectName: string, noteType = '20', remoteType = '1'): void =>
  runEditorCommand('JmqShowMeetingSummary', { ...access(), objectName, noteType, remoteType })

export function cancelMeetingSummary(): void {
  try {
    runEditorCommand('JmqCancelMeetingSummary', '')
  } catch (error) {
    shell.logger.error('JmqCancelMeetingSummary error', error)
  } finally {
    editorHost.meetingSummaryRunning = false
  }
}

export function meetingSummaryRoot(): Element | undefined {
  const plugin = theEditor()?.plugins['jmqmeetingstyle'] as { getMeetingSummaryRootDom?(): Element } | undefined
  return plugin?.getMeetingSummaryRootDom?.()
}

export const showCustomAiChat = (
  type: string,
  content: unknown,
  noteName: string,
  pages: unknown,
  noteType: string,
): void =>
  runEditorCommand('JmqShowCustomAiChat', { ...access(), params: { type, content, noteName, pages, noteType } })

export function showCustomAiChatV2(type: string, note: object): void {
  const keys = access()
  const params = { type, noteV2: { userId: keys.userId, ...note } }
  runEditorCommand('JmqShowCustomAiChat', { ...keys, apiVersion: 'v2', params })
}

type Tasks = readonly unknown[]

export const startWeeklyReport = (
  type: string,
  current: Tasks = [],
  next: Tasks = [],
  currentTask: Tasks = [],
  nextTask: Tasks = [],
): void =>
  runEditorCommand('JmqStartWeeklyReport', { ...access(), type, data: { current, next, currentTask, nextTask } })

export const cancelWeeklyReport = (): void => runEditorCommand('JmqCancelWeeklyReport')
export const enterMiniMode = (): void => runEditorCommand('JmqEnterMiniMode', '')
export const leaveMiniMode = (): void => runEditorCommand('JmqLeaveMiniMode', '')

interface MdRenderEvents {
  start: string
  middle: string
  end: string
  complete: string
}

export function mdRenderEventNames(): MdRenderEvents {
  const plugin = theEditor()?.plugins['jmqmdrender'] as { getEventNames?(): MdRenderEvents } | undefined
  return (
    plugin?.getEventNames?.() ?? {
      start: 'JmqMdRenderStartEvent',
      middle: 'JmqMdRenderMiddleEvent',
      end: 'JmqMdRenderEndEvent',
      complete: 'JmqMdRenderCompleteEvent',
    }
  )
}

type Session = RichEditorSession | undefined

export const mdRenderStart = (session: Session, markdown = ''): boolean =>
  renderPiece('JmqMdRenderStart', session, markdown)
export const mdRenderMiddle = (session: Session, markdown = ''): boolean =>
  renderPiece('JmqMdRenderMiddle', session, markdown)
export const mdRenderEnd = (session: Session, markdown = ''): boolean =>
  renderPiece('JmqMdRenderEnd', session, markdown)

/** Answers whether the editor still belongs to the session, so that whoever streams stops in time. */
function renderPiece(command: string, session: Session, md: string): boolean {
  if (!isRichEditorSessionActive(session) || !isEditorReady()) return false
  // who types beside the note, say the next question, must not end up in it
  const skip_focus = isFieldInUse()
  theEditor()?.execCommand(command, false, { md }, { skip_focus })
  return isRichEditorSessionActive(session)
}

/** The first words of the text that is asked for next are there. */
export function onceTextArrives(listener: () => void): void {
  theEditor()?.once(mdRenderEventNames().middle, listener)
}

/** Calls the listener each time a text from Markdown stands whole in the note, until the returned function is called. */
export function onMdRenderComplete(listener: () => void): () => void {
  const editor = theEditor()
  const { complete } = mdRenderEventNames()
  editor?.on(complete, listener)
  return () => void editor?.off(complete, listener)
}
