import { wordFinished } from '../../shared/finished_word.ts'
import { hostOf, rememberNote } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor, StoredImage } from '../types.ts'
import { caretRangeAt } from './drop.ts'
import { insertLate, pictureAddress } from './images.ts'
import { awaitPicture } from './pending_pictures.ts'
import { splitTopBlockAtCaret } from './split_block.ts'

/** A picture file dropped onto the note becomes one of its resources; other files are refused. */
export function setupFileDrop(editor: NoteEditor, profile: EditorProfile): void {
  const onFile = (event: DragEvent) => {
    const { dataTransfer: data } = event
    if (event.defaultPrevented || !data || !(data.types.includes('Files') || data.files.length)) return
    event.preventDefault()
    const file = event.type === 'drop' ? data.files[0] : undefined
    if (!file?.type.includes('image')) return
    const isInText = editor.getDoc().contains(event.target as Node)
    awaitPicture(insertFile(editor, profile, file, isInText ? caretRangeAt(editor, event) : undefined))
  }
  editor.on('drop dragover', onFile)
  // Files on the editor's own bars must not make the page show them instead of the program.
  const onPage = (event: DragEvent) => {
    if (editor.getContainer()?.contains(event.target as Node)) onFile(event)
  }
  for (const type of ['drop', 'dragover'] as const) window.document.addEventListener(type, onPage)
  editor.on('remove', () => {
    for (const type of ['drop', 'dragover'] as const) window.document.removeEventListener(type, onPage)
  })
}

async function insertFile(editor: NoteEditor, profile: EditorProfile, file: File, range: Range | undefined) {
  const isSameNote = rememberNote(editor, profile)
  try {
    const stored: StoredImage | undefined =
      window.deviceType === 'electron'
        ? await hostOf(profile).addImageFromFile?.(file)
        : { imagePath: URL.createObjectURL(file), objectName: '444' }
    // The picture would end a word that is composed in the title. One in the text goes on beside it.
    if (!editor.composing) await wordFinished()
    if (!stored?.imagePath || !isSameNote()) return
    const image = { src: pictureAddress(stored.imagePath), alt: '', 'data-mce-jmq-id': stored.objectName }
    const size: Record<string, string> =
      profile.kind === 'pageText' && stored.width ? { width: `${stored.width}`, height: `${stored.height}` } : {}
    const html = editor.dom.createHTML('img', { ...image, ...size })
    const insert = () => {
      if (range?.startContainer.isConnected) editor.selection.setRng(range)
      splitTopBlockAtCaret(editor)
      editor.execCommand('mceInsertContent', false, html, { skip_focus: true })
    }
    insertLate(editor, () => void editor.undoManager.transact(insert))
    if (profile.kind === 'pageText') editor.isChanged = true
  } catch (error) {
    // The host has told the user, where there is something to tell.
    console.info('[editor] a dropped picture was not stored', error)
  }
}
