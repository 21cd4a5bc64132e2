import { delay as wait } from '../../../base/async.ts'
import { STALE_REVISION } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { core } from './testing.ts'

interface StoredText {
  html: string
  extContent?: string | undefined
  /** Of a text that a sync has brought. */
  revision?: string | undefined
}

let cloudIds = 0

/** A core for page tests that keeps text notes, and on request is slow, refuses, dies in the middle and comes back. */
export class UnreliableCore {
  readonly texts = new Map<string, StoredText>()
  /** Former ids, as the core keeps them. */
  readonly realIds = new Map<string, string>()
  /** What goes wrong; each is asked once for every request. */
  delayMs = () => 0
  /** With a message, or with an 'error' that says nothing. */
  refuses: () => boolean | 'error' = () => false
  private generation = 0

  constructor(notes: StoredNote[], html: (note: StoredNote) => string) {
    for (const note of notes) this.texts.set(note.noteId, { html: html(note) })
    fakeBridge.onCore('/list/getById', async ({ noteId }) => this.lasting(() => this.record(noteId)))
    fakeBridge.onCore('/note/getDetail', async ({ noteId }) =>
      this.lasting(() => {
        const prop = this.record(noteId)
        const text = this.texts.get(this.real(noteId))
        const note = text ? { type: '10', noteVersion: '2', ...text } : null
        return { ...(prop && { prop }), note, mindPos: [], revision: text?.revision }
      }),
    )
    fakeBridge.onCore('/note/saveRichNote', async ({ noteId, html, extContent, revision: given, noteName }) =>
      this.lasting(() => {
        if (!this.record(noteId)) return { code: 500, msg: '笔记不存在' }
        const { revision } = this.texts.get(this.real(noteId)) ?? {}
        if (revision && given !== undefined && given !== revision) return { code: STALE_REVISION, msg: '笔记内容冲突' }
        this.texts.set(this.real(noteId), { html, extContent, revision })
        return this.touch(noteId, { localActionV2: 4, ...(noteName !== undefined && { noteName }) })
      }),
    )
    fakeBridge.onCore('/note/saveRichNoteName', async ({ noteId, noteName }) =>
      this.lasting(() => this.touch(noteId, { noteName })),
    )
    fakeBridge.onCore('/list/renameNote', async ({ noteId, noteName }) =>
      this.lasting(() => this.touch(noteId, { noteName })),
    )
    const make = (noteName: string | undefined, html = '', noteId = `local-made${(cloudIds += 1)}`) => {
      const known = this.record(noteId)
      if (known) return known
      const made: StoredNote = {
        noteId,
        noteName: noteName || '无标题',
        type: '10',
        dir: '0',
        isDel: 0,
        appDel: 0,
      }
      core.notes = [...core.notes, made]
      this.texts.set(made.noteId, { html })
      return made
    }
    fakeBridge.onCore('/note/createNote', async ({ noteName, html, noteId }) =>
      this.lasting(() => make(noteName, html, noteId) as never),
    )
    fakeBridge.onCore('/note/copyForDraft', async ({ noteId, noteName }) =>
      this.lasting(() => make(noteName, this.texts.get(this.real(noteId))?.html)),
    )
    fakeBridge.onCore('/note/getTextNoteId', () => undefined)
    fakeBridge.onCore('/sync/pushOneNote', async ({ noteId }) => this.lasting(() => this.push(this.real(noteId))))
  }

  /** Dies with everything that is under way, and is back some time later. */
  restart(backAfterMs: number): void {
    this.generation += 1
    fakeBridge.isCoreDown = true
    setTimeout(() => {
      fakeBridge.isCoreDown = false
      fakeBridge.raise('bridge:changed', { port: 46588 })
    }, backAfterMs)
  }

  real(noteId: string): string {
    return this.realIds.get(noteId) ?? noteId
  }

  /** A request that the core may refuse, or not live to answer; what it has done by then is done. */
  private async lasting<T>(act: () => T) {
    const { generation } = this
    const isLate = Math.random() < 0.5
    const delay = this.delayMs()
    const refused = this.refuses()
    await wait(isLate ? 0 : delay)
    if (generation !== this.generation) throw new TypeError('Failed to fetch')
    const data = refused ? undefined : act()
    await wait(isLate ? delay : 0)
    if (generation !== this.generation) throw new TypeError('Failed to fetch')
    if (refused === 'error') return new Response('', { status: 500 }) as never
    return refused ? { code: 500, msg: '保存失败' } : (data as never)
  }

  private record(noteId: string): StoredNote | undefined {
    return core.notes.find((note) => note.noteId === this.real(noteId))
  }

  private touch(noteId: string, change: Partial<StoredNote>): number {
    const updateTime = Date.now()
    const id = this.real(noteId)
    core.notes = core.notes.map((note) => (note.noteId === id ? { ...note, ...change, updateTime } : note))
    const record = this.record(id)
    if (record)
      fakeBridge.raiseCore('note-changed', { noteId: id, kind: 'content-saved', source: 'local-save', record })
    return updateTime
  }

  /** The first push gives a note its cloud id. */
  private push(oldId: string) {
    if (!oldId.startsWith('local')) return { code: 0, data: {} }
    cloudIds += 1
    const newId = `cloud${cloudIds}`
    this.realIds.set(oldId, newId)
    const text = this.texts.get(oldId)
    this.texts.delete(oldId)
    if (text) this.texts.set(newId, text)
    core.notes = core.notes.map((note) => (note.noteId === oldId ? { ...note, noteId: newId } : note))
    const record = this.record(newId)
    fakeBridge.raiseCore('note-changed', {
      noteId: newId,
      previousNoteId: oldId,
      kind: 'id-changed',
      source: 'sync',
      ...(record && { record }),
    })
    return { code: 0, data: { isNew: true, oldId, newId } }
  }
}
