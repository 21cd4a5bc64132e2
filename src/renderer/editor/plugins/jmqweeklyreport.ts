import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import type { AiAccess } from './ai_service.ts'
import { aiWriterOf } from './ai_writer.ts'
import { hostOf } from './host.ts'

interface ReportRequest extends AiAccess {
  readonly type: string
  readonly data: unknown
}

/** Daily and weekly reports. Their lines lead to the minutes of meetings. */
export function weeklyReportPlugin(editor: NoteEditor, profile: EditorProfile): void {
  const writer = aiWriterOf(editor)
  editor.addCommand('JmqStartWeeklyReport', (_ui, request: ReportRequest) => {
    const { type, data } = request
    writer.write('weeklyreport', { ...request, command: 'JmqStartWeeklyReport', params: { type, data } }, (result) =>
      hostOf(profile).weeklyreportGenerateCallback?.(result),
    )
  })
  editor.addCommand('JmqCancelWeeklyReport', () => writer.cancel())
  const followMinutes = (event: MouseEvent) => {
    const ids = editor.dom.getParent(event.target as Node, 'a[data-rep-id]')?.getAttribute('data-rep-id')
    if (!ids) return
    event.preventDefault()
    event.stopImmediatePropagation()
    hostOf(profile).weeklyReportNotifyIds?.(ids)
  }
  // before the host, which opens other links
  editor.on('click', followMinutes, true)
}
