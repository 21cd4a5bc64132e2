import type { AiModule } from '../../../base/event/tables/editor_events.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import type { AiAccess } from './ai_service.ts'
import { aiWriterOf } from './ai_writer.ts'
import { hostOf } from './host.ts'

/** What names the recording whose minutes are written. */
interface MinutesRequest extends AiAccess {
  readonly objectName: string
  readonly noteType?: string
  readonly remoteType?: string
}

interface CustomRequest extends AiAccess {
  /** `type` is also the name under which the result is reported. */
  readonly params: { readonly type: AiModule; readonly [more: string]: unknown }
}

/** Minutes of a recording, and texts that hosts ask for; one cancel ends either. */
export function meetingSummaryPlugin(editor: NoteEditor, profile: EditorProfile): void {
  const writer = aiWriterOf(editor)
  const write = (type: AiModule | 'meetingsummary', command: string, access: AiAccess, params: object) =>
    writer.write(type, { ...access, command, params }, (result) =>
      hostOf(profile).aiModuleGenerateCallback?.({ type, ...result }),
    )
  editor.addCommand('JmqShowMeetingSummary', (_ui, request: MinutesRequest) => {
    const { objectName, noteType = '20', remoteType = '1' } = request
    write('meetingsummary', 'JmqShowMeetingSummary', request, { objectName, noteType, remoteType })
  })
  editor.addCommand('JmqShowCustomAiChat', (_ui, request: CustomRequest) =>
    write(request.params.type, 'JmqShowCustomAiChat', request, request.params),
  )
  editor.addCommand('JmqCancelMeetingSummary', () => writer.cancel())
}
