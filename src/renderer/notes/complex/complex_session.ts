import { computed, shallowReactive, shallowRef } from 'vue'
import { limitConcurrency } from '../../../base/async.ts'
import { type ComplexBlockView, formatComplexNote } from '../../../base/format-complex-note.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { parseJsonOrObject } from '../../../base/read_values.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { fetchNoteFile, readNoteText } from '../note_files.ts'
import { notePicturePath } from '../note_resources.ts'
import { isSaveOverdue } from '../open/drafts.ts'
import { type NameAndLock, nameAndLockOf } from '../open/name_and_lock.ts'
import { reportNoteEvent } from '../open/note_kinds.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { blockNodes, findWords } from './block_text.ts'
import { type BlockEdit, type ComplexDetail, complexDrafts } from './complex_drafts.ts'

const TITLES_AT_ONCE = 2

/** Where somebody writes in a text block. */
export interface Caret {
  readonly block: ComplexBlockView
  /** The block's top edge in the window. */
  readonly top: number
  readonly text: string
  /** How many letters of the text stand before it. */
  readonly letters: number
  /** The last of these letters, when they are selected. */
  readonly selected: string
}

interface FoundText {
  readonly pageIndex: number
  readonly id: unknown
  readonly words: readonly string[]
}

/**
 * One reading of a handwritten note. Its pages come and go as they are scrolled; what they have read, measured and
 * edited stays here. Whatever is saved through it goes to this note, whichever is open by then.
 */
export class ComplexSession {
  /** Of the content, once it is shown. */
  revision = ''
  readonly content = shallowRef<unknown>()
  readonly view = computed(() => formatComplexNote(this.content.value))
  /** The `bgMode` behind handwriting; 0 for none. Pictures of version 1 hold their paper. */
  readonly ruling = computed(() => {
    const { version, bgMode } = fieldsOf(this.content.value)
    return version === 1 ? 0 : Number(bgMode) || 0
  })
  /** By the object name of a title's text. */
  readonly titleTexts = shallowRef<ReadonlyMap<string, string>>(new Map())
  /** By object name, so that a picture has its place before it is loaded again. */
  readonly pictureSizes = shallowReactive(new Map<string, { width: number; height: number }>())
  /** Each text area on screen saves what was typed into it. */
  readonly textAreas = new Set<() => void>()
  pageIndex = 0
  /** The block takes the keyboard once it is drawn. */
  caret: Caret | undefined
  isEnded = false
  private firstNoteId: string
  private readonly nameAndLock: NameAndLock
  private readonly edits = new Map<number, BlockEdit>()
  private readonly texts = new Map<string, string>()

  constructor(noteId: string, { content, unsavedEdits = [] }: ComplexDetail) {
    this.firstNoteId = noteId
    this.nameAndLock = nameAndLockOf(noteId) ?? { noteName: '', isEncrypt: false }
    this.content.value = parseJsonOrObject(content)
    for (const edit of unsavedEdits) this.edits.set(edit.blockId, edit)
  }

  get noteId(): string {
    return resolveNoteIdAlias(this.firstNoteId)
  }

  set noteId(noteId: string) {
    this.firstNoteId = noteId
  }

  pathOf(objectName: string): string {
    return notePicturePath(this.noteId, objectName)
  }

  fetchPicture(objectName: string): Promise<string | undefined> {
    return fetchNoteFile(this.noteId, 'image', objectName)
  }

  /** Nothing when the file cannot be had. */
  async readText(objectName: string, isWanted = () => true): Promise<string | undefined> {
    const text =
      this.texts.get(objectName) ?? (await readNoteText(this.noteId, objectName, () => !this.isEnded && isWanted()))
    if (text !== undefined) this.texts.set(objectName, text)
    return text
  }

  /** A text or mind block's file as it was last edited. */
  async readBlock({ id, _text, _image }: ComplexBlockView, isWanted?: () => boolean): Promise<string | undefined> {
    const edit = this.edits.get(Number(id))
    if (edit) return edit.kind === 'text' ? edit.html : edit.mindData
    return this.readText(_text?.text ?? _image?.mind ?? '', isWanted)
  }

  /** After a refusal the draft is retried, and the line above the note says so. */
  async saveBlock(edit: BlockEdit, isByTimer = false): Promise<void> {
    this.edits.set(edit.blockId, edit)
    const { noteId, revision } = this
    const wasOverdue = isSaveOverdue(noteId)
    const draft = {
      revision,
      edits: [edit],
      content: this.content.value,
      ...(nameAndLockOf(noteId) ?? this.nameAndLock),
    }
    const { code, msg } = await complexDrafts.save(noteId, draft)
    if (code !== 200 && !wasOverdue && !this.isEnded) DoneMessage.error(msg)
    if (code === 200 && !isByTimer) reportNoteEvent('note_edit', { note_type: 'write_note' }, 'note_detail')
  }

  /** Reads the titles that are on this computer; the core fetches the others with the note's files. */
  async loadTitleTexts(): Promise<void> {
    const titles = new Map(this.titleTexts.value)
    const names = this.view.value.pages.flatMap(({ blocks }) => blocks.flatMap(({ _title }) => _title?.text || []))
    await limitConcurrency(names, TITLES_AT_ONCE, async (name) => {
      const path = this.pathOf(name)
      if (path && !this.isEnded && !titles.get(name)) titles.set(name, await shell.readFile(path).catch(() => ''))
    })
    this.titleTexts.value = new Map([...this.titleTexts.value, ...[...titles].filter(([, text]) => text)])
  }

  /** The first text block that holds the keyword, or else the most of its words; with what is to be marked. */
  async findText(keyword: string, isWanted: () => boolean): Promise<FoundText | undefined> {
    const words = keyword.split(/\s+/)
    let best: (FoundText & { readonly count: number }) | undefined
    for (const [pageIndex, { blocks }] of this.view.value.pages.entries()) {
      for (const block of blocks.filter(({ _text }) => _text?.text)) {
        const text = await this.readBlock(block, isWanted)
        if (!isWanted()) return undefined
        if (!text) continue
        const nodes = blockNodes(text)
        if (findWords(nodes, [keyword]).length > 0) return { pageIndex, id: block.id, words: [keyword] }
        const count = findWords(nodes, words).length
        if (count > (best?.count ?? 0)) best = { pageIndex, id: block.id, words, count }
      }
    }
    return best
  }
}
