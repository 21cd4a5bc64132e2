import { NOTE_TYPE } from '../../../base/constants.ts'
import type { TranscriptItem } from '../../transcript/transcript_item.ts'
import { createHistoryController } from '../history/history_controller.ts'
import { NoteHistoryCapture } from '../history/note_history_capture.ts'
import type { TranscriptSession } from './transcript_session.ts'

/** The versions of the transcript that `getSession()` edits. */
export function createRecordHistoryBinding(getSession: () => TranscriptSession | undefined) {
  const coordinator = new NoteHistoryCapture({
    noteType: NOTE_TYPE.RECORD,
    // the editor reports each edit at once
    isDirty: () => false,
    getPayload() {
      const session = getSession()
      return session && payloadOf(session.items())
    },
  })
  const controller = createHistoryController({
    capture: coordinator,
    texts: {
      notReady: '当前笔记尚未准备好，无法查看历史版本',
      consequence: '恢复后，仅当前记录的转写内容会替换为所选历史版本；录音、手写和会议总结保持不变。',
      unchanged: '当前转写已与该版本一致',
      restored: '历史转写已恢复',
    },
  })
  const start = (session: TranscriptSession) =>
    coordinator.start(session.noteId, () => payloadOf(session.loadedItems()))
  return { ...controller, coordinator, start }
}

/** A recording without text has one empty word to type into. */
function payloadOf(items: readonly TranscriptItem[]) {
  const isPlaceholder = items.length === 1 && !items[0]?.content && !items[0]?.translate
  return { transcript: isPlaceholder ? [] : items }
}
