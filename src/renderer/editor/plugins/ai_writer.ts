import type { AiResult } from '../../../base/event/tables/editor_events.ts'
import type { NoteEditor } from '../types.ts'
import { AI_CODE, type AiRequest, requestAiText } from './ai_service.ts'

interface Run {
  readonly kind: string
  readonly cancel: () => void
  readonly report: (result: AiResult) => void
}

/**
 * Streams one text at a time into the note. Each run is reported once, except one that another of its `kind` replaces:
 * their host waits for one result.
 */
export class AiWriter {
  private readonly editor: NoteEditor
  private readonly request: typeof requestAiText
  private run: Run | undefined

  constructor(editor: NoteEditor, request = requestAiText) {
    this.editor = editor
    this.request = request
    editor.on('SetContent', (event) => {
      // the text belonged to the note before
      if ((event as { isNoteInit?: boolean }).isNoteInit) this.stop(AI_CODE.CANCELLED, false)
    })
    editor.on('remove', () => this.stop(AI_CODE.CANCELLED, false))
  }

  write(kind: string, request: AiRequest, report: (result: AiResult) => void): void {
    this.stop(AI_CODE.CANCELLED, true, kind)
    this.render('Start')
    const toNote = withoutBlankLines()
    const run: Run = {
      kind,
      report,
      cancel: this.request(request, {
        onText: (markdown) => this.render('Middle', toNote(markdown)),
        onEnd: (result) => {
          this.run = undefined
          this.render('End')
          report(result)
        },
      }),
    }
    this.run = run
  }

  /** Ends a running text; what has come of it stays. */
  cancel(): void {
    this.stop(AI_CODE.CANCELLED, true)
  }

  private stop(code: number, isInNote: boolean, nextKind?: string): void {
    const { run } = this
    if (!run) return
    this.run = undefined
    run.cancel()
    if (isInNote) this.render('End')
    if (run.kind !== nextKind) run.report({ code, sid: '', msg: '' })
  }

  private render(step: 'Start' | 'Middle' | 'End', md = ''): void {
    this.editor.execCommand(`JmqMdRender${step}`, false, { md }, { skip_focus: true })
  }
}

/** Blank lines separate the blocks of Markdown; in a note each would be a line of its own. */
function withoutBlankLines(): (piece: string) => string {
  let line = ''
  let hasBegun = false
  let isCode = false
  const take = (part: string) => {
    const isBlank = !line.trim()
    if (part === '\n') {
      const isBlankCode = isCode && isBlank
      if (line.trimStart().startsWith('```')) isCode = !isCode
      line = ''
      return isBlankCode ? '\n' : ''
    }
    line += part
    if (!line.trim()) return ''
    const begin = hasBegun ? '\n' : ''
    hasBegun = true
    return isBlank ? begin + line : part
  }
  return (piece) => piece.split(/(\n)/).map(take).join('')
}

const writers = new WeakMap<NoteEditor, AiWriter>()

/** All plug-ins of an editor share its writer. */
export function aiWriterOf(editor: NoteEditor): AiWriter {
  const writer = writers.get(editor) ?? new AiWriter(editor)
  writers.set(editor, writer)
  return writer
}
