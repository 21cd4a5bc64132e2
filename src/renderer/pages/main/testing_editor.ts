import { expect, vi } from 'vitest'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { loadRichEditor } from '../../editor/manager.ts'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { listClick, noteListState } from '../../notes/state/note_list_state.ts'
import { core, folder, openMainWindow } from './testing.ts'
import { UnreliableCore } from './unreliable_core.ts'

/** A text note that begins with its own sign, so that a test sees which one the editor shows. */
export const textNote = (noteId: string, more: Partial<StoredNote> = {}): StoredNote => ({
  noteId,
  noteName: `名${noteId}`,
  summary: '早先的字',
  type: '10',
  dir: '0',
  updateTime: 5,
  isDel: 0,
  appDel: 0,
  localActionV2: 0,
  ...more,
})

export async function openWithNotes(
  notes: StoredNote[],
  html = ({ noteId }: StoredNote) => `<p>〔${noteId}〕</p>`,
): Promise<UnreliableCore> {
  // its sources are translated at their first use, which takes a busy machine longer than any test
  await loadRichEditor()
  await openMainWindow([folder('0', '默认')], notes)
  // nobody can click a note before the list shows it
  if (notes.length) await vi.waitUntil(() => noteListState.noteList.length)
  return new UnreliableCore(notes, html)
}

/** Opens a note as a click in the list does, and waits until it can be written in. */
export async function openText(noteId: string): Promise<void> {
  const record = core.notes.find((note) => note.noteId === noteId)
  if (!record) throw new Error(`no note ${noteId}`)
  await listClick(record, true)
  await expect.poll(shownSign).toBe(noteId)
}

export const shownSign = (): string | undefined => /〔([^〕]+)〕/.exec(theEditor()?.getBody()?.textContent ?? '')?.[1]

/** Writes at the end as the keyboard does, only where the editor lets it; answers the note that took the text. */
export function typeText(text: string): string | undefined {
  const editor = theEditor()
  const body = editor?.getBody()
  const sign = shownSign()
  if (!editor || !body || body.contentEditable !== 'true' || !sign) return undefined
  editor.selection.select(body, true)
  editor.selection.collapse(false)
  return editor.getDoc().execCommand('insertText', false, text) ? sign : undefined
}

export function typeTitle(title: string): string | undefined {
  const field = theEditor()?.getDoc()?.querySelector<HTMLTextAreaElement>('#vizevid-title')
  const sign = shownSign()
  if (!field || field.readOnly || !sign) return undefined
  field.value = title
  field.dispatchEvent(new InputEvent('input'))
  return sign
}

/** The text of stored HTML. */
export const textOf = (html = ''): string =>
  new DOMParser().parseFromString(html, 'text/html').body.textContent.replaceAll('\n', '')
