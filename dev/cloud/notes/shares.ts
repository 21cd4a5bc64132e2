/*
 * Creates links to notes and renders the page behind them. The share routes store a record with
 * password, end and chosen parts under a new id, and the link carries only that id. `page` looks
 * the record up, checks that it still holds, asks for the password if there is one, and then
 * renders the note as it stands at that moment.
 */
import { timingSafeEqual } from 'node:crypto'
import { numberField, textField, type Call, type Routes } from '../server/call.ts'
import { newId, type Notes } from './notes.ts'
import type { Objects } from './objects.ts'
import { escapeHtml, sharedPage } from './share_page.ts'
import type { Store, Table } from '../server/store.ts'

interface Share {
  readonly userId: string
  readonly noteId: string
  readonly password: string
  /** 0 for a share without end. */
  readonly expires: number
  /** Of a recording; undefined for all. */
  readonly modules?: readonly string[] | undefined
  readonly pages?: readonly number[] | undefined
}

const DAY = 24 * 60 * 60_000
/**
 * From this many days on, a share is stored with 0 as its end.
 */
const FOR_EVER_DAYS = 36_500

/** Notes that others may read by a link. */
export class Shares {
  private readonly notes: Notes
  private readonly objects: Objects
  private readonly shares: Table<Share>

  constructor(store: Store, notes: Notes, objects: Objects) {
    this.objects = objects
    this.notes = notes
    this.shares = store.table('shares')
  }

  routes(): Routes {
    const share = (call: Call) => {
      const noteId = textField(call, 'noteId')
      // Called for its refusal alone: an unknown note stops here, before a share is stored.
      this.notes.get(call.userId, noteId)
      const names = ['code', 'password', 'readPwd', 'pwd', 'accessCode']
      // Takes the first field in this order that is not empty; with none, the share opens without
      // a password.
      const password = names.map((name) => call.fields[name]).find(Boolean) ?? ''
      const days = numberField(call, 'days', 7)
      // The default of 7 days adds 604,800,000 milliseconds to the current time.
      const expires = days >= FOR_EVER_DAYS ? 0 : Date.now() + days * DAY
      const id = newId()
      // Both "0,2" and "[0,2]" give the pages 0 and 2. A field sent empty gives an empty list,
      // which chooses nothing.
      const [modules, pages] = [namesOf(call.fields['modules']), namesOf(call.fields['pages'])?.map(Number)]
      // Stored under no user, because a reader's link does not tell whose note it is; the record
      // itself names the owner.
      this.shares.set('', id, { userId: call.userId, noteId, password, expires, modules, pages })
      const page = `${call.origin}/share/${id}`
      return { restrictedUrl: page, previewUrl: page, password }
    }
    return {
      '/tavik-webserver/shareNoteNewPc': share,
      '/tavik-webserver/shareMindNotePc': share,
      '/tavik-webserver/shareMixNote': share,
      '/tavik-webserver/shareSmallNote': share,
      '/tavik-webserver/shareRecordPcV3.action': share,
      '/tavik-webserver/shareAigc': share,
    }
  }

  /** The page behind a link: title and HTML, or what the reader has to do first. */
  async page(url: URL): Promise<{ title: string; html: string } | undefined> {
    const id = /^\/share\/(\w+)$/.exec(url.pathname)?.[1]
    if (!id) return undefined
    const share = this.shares.get('', id)
    const note = share && this.notes.list.get(share.userId, share.noteId)
    // A missing share, a deleted note and a passed end get the same answer. An end of 0 skips the
    // time check.
    if (!share || !note || note.isDel || (share.expires && share.expires < Date.now()))
      return { title: '分享已失效', html: '<p>这条分享不存在，或者已经过期。</p>' }
    // The form has no action, so it sends `code` back to this same address as a query, where it is
    // compared here again.
    if (share.password && !isSame(share.password, url.searchParams.get('code') ?? ''))
      return { title: '请输入提取码', html: '<form><input name="code" autofocus> <button>打开</button></form>' }
    const { userId, modules, pages } = share
    const content: unknown = JSON.parse(this.notes.contents.get(userId, share.noteId)?.content ?? '{}')
    const file = (name: unknown) => this.readFile(userId, name)
    const html = await sharedPage(note.noteName, { type: note.type, content, modules, pages, file })
    return { title: escapeHtml(note.noteName), html }
  }

  private async readFile(userId: string, name: unknown): Promise<Buffer | undefined> {
    if (typeof name !== 'string') return undefined
    // A name comes without its directory, so the first of these that holds it wins.
    const dir = ['image', 'attachment', 'audio', 'shorthand'].find((one) => this.objects.has(userId, one, name))
    return dir ? this.objects.read(userId, dir, name) : undefined
  }
}

/** Names that came as a JSON list or joined by commas; undefined when the field was not sent. */
const namesOf = (field: string | undefined) => (field === undefined ? undefined : (field.match(/[\w-]+/g) ?? []))

/**
 * `timingSafeEqual` throws on inputs of different length, so the lengths are compared first, in
 * bytes because it compares bytes.
 */
const isSame = (a: string, b: string) =>
  Buffer.byteLength(a) === Buffer.byteLength(b) && timingSafeEqual(Buffer.from(a), Buffer.from(b))
