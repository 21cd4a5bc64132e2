/*
 * Keeps each user's notes as two records under one id, a list entry and a content, and offers the
 * routes that page, read, change and delete them. Writes to notes go through `change` or `save`,
 * which stamp the entry from the shared store and then announce the change through `push`. `save`
 * raises both times and `change` only `protime`; the conflict check on uploads and the incremental
 * listing depend on that difference. Relations between notes live in a table of their own, and new
 * ids come from `newId`.
 */
import { randomUUID } from 'node:crypto'
import {
  listField,
  number,
  numberField,
  Refusal,
  text,
  textField,
  type Call,
  type Json,
  type Routes,
} from '../server/call.ts'
import { PUSH_TYPE, type Push } from '../server/push.ts'
import type { Store, Table } from '../server/store.ts'
import { searchKnowledge } from './knowledge.ts'

/** One note as the note list answers it. */
export interface CloudNote {
  readonly noteId: string
  readonly type: string
  readonly noteName: string
  readonly summary: string
  readonly tagIds: string
  readonly dir: string
  readonly dirName: string
  readonly isTop: number
  readonly topTime: number
  /** Deleted notes stay in the list, so that every device learns of it. */
  readonly isDel: number
  readonly appDel: number
  readonly isEncrypt: number
  readonly createTime: number
  readonly updateTime: number
  /** When its content was last stored. */
  readonly syntime: number
  /** When anything of it last changed. */
  readonly protime: number
  readonly userId: string
  readonly version: string
  readonly wavTime: number
  readonly oldNoteId: string
}

/** What a detail carries beside the list entry. */
export interface NoteContent {
  /** The uploaded file as it came. */
  readonly content: string
  readonly html?: unknown
  readonly extContent?: unknown
}

/**
 * Held once per note and source; `syntime` is the server's stamp, while the create and update
 * times come from the client.
 */
interface Relation {
  readonly relationId: string
  readonly noteId: string
  readonly textNoteId: string
  readonly textNoteSource: number
  readonly noteType: string
  readonly syntime: number
  readonly createTime: number
  readonly updateTime: number
  readonly delFlag: number
  readonly userId: string
}

/**
 * Shared by the page count and the page slices, which must agree on it.
 */
const PAGE_SIZE = 100

export class Notes {
  readonly list: Table<CloudNote>
  readonly contents: Table<NoteContent>
  private readonly store: Store
  private readonly push: Push
  /** Cloud ids by the id that the note had on the device that made it. */
  private readonly localIds: Table<string>
  private readonly relations: Table<Relation>

  constructor(store: Store, push: Push) {
    this.store = store
    this.push = push
    this.list = store.table('notes')
    this.contents = store.table('noteContents')
    this.localIds = store.table('localNoteIds')
    this.relations = store.table('relations')
  }

  /**
   * Refuses an unknown id, so callers can use the result without a check. A note marked deleted is
   * still returned.
   */
  get(userId: string, noteId: string): CloudNote {
    const note = this.list.get(userId, noteId)
    if (!note) throw new Refusal(500, '笔记不存在')
    return note
  }

  /** Changes a note's properties. Its content time stays: only a newer content makes the next upload a conflict. */
  change(userId: string, noteId: string, fields: Partial<CloudNote>, sn = ''): CloudNote {
    // `get` runs first, so an unknown id is refused before anything is written. `protime` comes
    // last in the spread and wins over a value in `fields`.
    const note = this.list.set(userId, noteId, { ...this.get(userId, noteId), ...fields, protime: this.store.stamp() })
    this.push.changed(userId, PUSH_TYPE.NOTES, sn)
    return note
  }

  /** Stores a content with its list entry; both times rise. */
  save(
    userId: string,
    note: Omit<CloudNote, 'syntime' | 'protime' | 'userId'>,
    content: NoteContent,
    sn = '',
  ): CloudNote {
    // One stamp serves both times, so they are equal right after a save and only `protime` moves
    // ahead on later property changes. Placing them after the spread keeps the caller from setting
    // them.
    const stamp = this.store.stamp()
    this.contents.set(userId, note.noteId, content)
    const saved = this.list.set(userId, note.noteId, { ...note, userId, syntime: stamp, protime: stamp })
    this.push.changed(userId, PUSH_TYPE.NOTES, sn)
    return saved
  }

  /** Stores a new note; what is not given gets the value of a fresh one. */
  create(userId: string, note: Partial<CloudNote> & { type: string }, content: NoteContent, sn = ''): CloudNote {
    const time = Date.now()
    // Given fields are spread over these defaults, so a key that is present but undefined would
    // replace its default: leave such keys out. A given `noteId` is used instead of the new one.
    const fresh = {
      noteId: newId(),
      noteName: '无标题',
      summary: '',
      tagIds: '',
      dir: '0',
      dirName: '默认',
      isTop: 0,
      topTime: 0,
      isDel: 0,
      appDel: 0,
      isEncrypt: 0,
      createTime: time,
      updateTime: time,
      version: 'notebook',
      wavTime: 0,
      oldNoteId: '',
    }
    return this.save(userId, { ...fresh, ...note }, content, sn)
  }

  cloudIdOf(userId: string, localId: string): string | undefined {
    return this.localIds.get(userId, localId)
  }

  /** The cloud id for a note made on a device: the same one however often the device asks. */
  giveCloudId(userId: string, localId: string): string {
    // The new id is made and recorded only when none is known. Repeating a first upload therefore
    // lands on the same note instead of making a second one.
    return this.localIds.get(userId, localId) ?? this.localIds.set(userId, localId, newId())
  }

  routes(): Routes {
    // Goes through `change` for each id, so each note gets its own stamp and its own push.
    const changeAll = (call: Call, fields: Partial<CloudNote>) => {
      for (const noteId of idList(call)) this.change(call.userId, noteId, fields, call.login?.sn)
    }
    return {
      '/tavik-api/note/jmq/getAllNotePages': (call) => ({
        pages: Math.ceil(this.changed(call).length / PAGE_SIZE),
      }),
      '/tavik-api/note/jmq/getAllNoteByPage': (call) => {
        // Pages count from 1: page 1 covers entries 0 to 99, page 2 starts at 100. Zero and
        // negative pages are read as page 1, and a page past the end is empty.
        const start = (Math.max(1, numberField(call, 'page', 1)) - 1) * PAGE_SIZE
        return this.changed(call).slice(start, start + PAGE_SIZE)
      },
      '/tavik-api/note/jmq/getNoteDetail': (call) => {
        const noteId = textField(call, 'id')
        // Content fields are laid over the list entry; a note without a stored content answers
        // with its entry alone.
        return { ...this.get(call.userId, noteId), ...this.contents.get(call.userId, noteId) }
      },
      '/tavik-api/note/jmq/getNoteIdByLocalId': (call) => this.cloudIdOf(call.userId, textField(call, 'localId')) ?? '',
      '/tavik-api/note/jmq/v2/updateJmqNote': (call) => {
        // The stored note supplies the fallback for each field below, so a client can send just
        // the properties it wants to change.
        const before = this.get(call.userId, textField(call, 'noteSN'))
        // A tag of "-1" asks for no tags and is stored as an empty text below.
        const tag = textField(call, 'tag', before.tagIds)
        const updateTime = numberField(call, 'updateTime', before.updateTime)
        const { protime } = this.change(
          call.userId,
          before.noteId,
          {
            noteName: textField(call, 'noteName', before.noteName),
            tagIds: tag === '-1' ? '' : tag,
            dir: textField(call, 'dir', before.dir),
            dirName: textField(call, 'dirName', before.dirName),
            isTop: numberField(call, 'isTop', before.isTop),
            topTime: numberField(call, 'topTime', before.topTime),
            appDel: numberField(call, 'appDel', before.appDel),
            isEncrypt: numberField(call, 'isEncrypt', before.isEncrypt),
            updateTime,
          },
          call.login?.sn,
        )
        // Hands back the new `protime`, which is the server's stamp and not a time the client
        // could work out.
        return { updateTime, protime }
      },
      '/tavik-api/note/jmq/deleteNote': (call) => {
        // Only marks the entry; the content stays stored, and the raised `protime` brings the note
        // into the next incremental listing.
        this.change(call.userId, textField(call, 'noteId'), { isDel: 1 }, call.login?.sn)
      },
      '/tavik-api/note/jmq/removeToRecycle': (call) => changeAll(call, { appDel: 1 }),
      '/tavik-api/note/jmq/recoverNoteList': (call) => changeAll(call, { appDel: 0 }),
      '/tavik-api/memu/strivo/searchNew': (call) => {
        call.beside.success = true
        return searchKnowledge(textField(call, 'query'))
      },
      '/tavik-api/note/jmq/getNoteRelations': (call) => ({
        list: this.relations.all(call.userId).filter(({ syntime }) => syntime > numberField(call, 'syntime')),
      }),
      '/tavik-api/note/jmq/saveNoteRelation': (call) =>
        listField(call, 'relationJson').map((sent) => this.saveRelation(call.userId, sent)),
    }
  }

  saveRelation(userId: string, sent: Json): Relation {
    const [noteId, textNoteSource] = [text(sent, 'noteId'), number(sent, 'textNoteSource')]
    // Note and source together identify a relation. Sending the same pair again replaces the
    // record, even when `textNoteId` differs, but keeps its `relationId`. With note "a1" and
    // source 2 the key is "a1/2".
    const key = `${noteId}/${textNoteSource}`
    const before = this.relations.get(userId, key)
    return this.relations.set(userId, key, {
      relationId: before?.relationId ?? newId(),
      noteId,
      textNoteId: text(sent, 'textNoteId'),
      textNoteSource,
      noteType: text(sent, 'noteType'),
      syntime: this.store.stamp(),
      createTime: number(sent, 'createTime'),
      updateTime: number(sent, 'updateTime'),
      delFlag: number(sent, 'delFlag'),
      userId,
    })
  }

  /** Notes changed since `syntime`, in the order in which they came: pages stay put while others write. */
  private changed(call: Call): CloudNote[] {
    // Both paging routes come through here, so a client must send the same `syntime` and
    // `supportType` to both for count and pages to match. With 250 hits the count is 3, and the
    // third page holds 50.
    const since = numberField(call, 'syntime')
    // Types are compared as texts and without trimming: "1,2" admits types "1" and "2", but "1, 2"
    // would miss the second.
    const types = new Set(textField(call, 'supportType', '1,2,10,20,21').split(','))
    return this.list
      .all(call.userId)
      .filter(({ syntime, protime, type }) => (syntime > since || protime > since) && types.has(type))
  }
}

/**
 * 32 hexadecimal digits without hyphens, which also lets the id stand in a share link, where only
 * word characters match.
 */
export const newId = () => randomUUID().replaceAll('-', '')

function idList(call: Call): string[] {
  // The field holds a JSON list, and no field means no notes. Elements are turned into texts, so
  // [12,"a"] gives "12" and "a". Text that is not JSON throws from the parser before the check
  // below.
  const ids: unknown = JSON.parse(textField(call, 'noteIds', '[]'))
  if (!Array.isArray(ids)) throw new Refusal(400, 'noteIds应为列表')
  return ids.map(String)
}
