import type { CoreEvents } from '../../../base/core_events.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { GenRichParams } from '../../../base/note_generation.ts'
import { getEditorStyle } from '../state/editor_styles.ts'

/** What became of a request; `args` is the core's message as it came. */
export interface AiGenerationEvent {
  readonly event: 'success' | 'failure' | 'cancel' | 'gen_start_task'
  readonly args: {
    readonly noteId?: string | undefined
    readonly originalNoteId?: string | undefined
    readonly msg?: string
    readonly data?: { readonly updateTime?: number | undefined; readonly filepath?: string }
    readonly [more: string]: unknown
  }
}

const OUTCOMES = {
  gen_rich_success: 'success',
  gen_mixture_success: 'success',
  gen_ocr_success: 'success',
  mixture_ocr_success: 'success',
  gen_failure: 'failure',
  mixture_ocr_failure: 'failure',
  mixture_ocr_cancel: 'cancel',
  gen_start_task: 'gen_start_task',
} as const satisfies Partial<Record<keyof CoreEvents, AiGenerationEvent['event']>>

/** The latest request's. It also hears what earlier requests come to, and tells them apart by their ids. */
let onReply: ((reply: AiGenerationEvent) => void) | undefined
/** Id of the note that waits for an answer. */
let asked = ''

for (const [message, event] of Object.entries(OUTCOMES) as [keyof typeof OUTCOMES, AiGenerationEvent['event']][])
  ipcClient.only(message, (args) => {
    if (event !== 'gen_start_task') asked = ''
    onReply?.({ event, args: args as AiGenerationEvent['args'] })
    if (event === 'success') main.emitEvent('REFRESH_BAR')
  })

// a restarted core does not know what its predecessor was asked
shell.on('bridge:changed', (_record, { port }) => {
  if (port === undefined || !asked) return
  onReply?.({ event: 'failure', args: { noteId: asked, originalNoteId: asked, msg: '本地服务已重新启动，请重试' } })
  asked = ''
})

/** Has the core make a text out of a note. `noteKind` is the note's `NOTE_TYPE`; the options say which text. */
export function requestAiGeneration(
  noteId: string,
  noteKind: string,
  options: GenRichParams & { readonly img?: boolean },
  onEvent: (reply: AiGenerationEvent) => void,
): void {
  onReply = onEvent
  asked = noteId
  const { img, text } = options
  ipcClient.send('gen_rich', { noteId, type: noteKind, img, text, params: options, mceStyle: getEditorStyle() })
}
