import type { NoteEditor } from '../types.ts'

const CLASS = 'mce-meeting-summary-dialog'

/** A place below the text for what belongs to minutes but not into the note, such as their tool bar. */
export function meetingStylePlugin(editor: NoteEditor) {
  return {
    getMeetingSummaryRootDom(): Element | undefined {
      if (!editor.initialized || editor.removed) return undefined
      const { documentElement } = editor.getDoc()
      const existing = documentElement.querySelector(`:scope > .${CLASS}`)
      if (existing) return existing
      const root = editor.getDoc().createElement('div')
      root.className = CLASS
      documentElement.append(root)
      return root
    },
  }
}
