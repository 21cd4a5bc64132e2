import { isMac } from '../../../base/env.ts'
import type { TranscriptEditor } from '../../transcript/transcript_editor.ts'

/** For a right click in a transcript. One on a speaker has opened the replace box instead. */
export function showTranscriptMenu(event: MouseEvent, editor: TranscriptEditor): void {
  if (event.defaultPrevented) return
  event.preventDefault()
  main.contextMenu([
    { label: '撤销', accelerator: 'CommandOrControl+Z', click: () => editor.undoManager.undo() },
    {
      label: '重做',
      accelerator: isMac ? 'Shift+Command+Z' : 'CommandOrControl+Y',
      click: () => editor.undoManager.redo(),
    },
    { type: 'separator' },
    { label: '复制', role: 'copy', accelerator: 'CommandOrControl+C' },
    { label: '粘贴', role: 'paste', accelerator: 'CommandOrControl+V' },
    { label: '剪切', role: 'cut', accelerator: 'CommandOrControl+X' },
    { label: '全选', accelerator: 'CommandOrControl+A', click: () => editor.selectAll() },
  ])
}
