import { timingSafeEqual } from 'node:crypto'
import { numberField, textField, type Call, type Routes } from '../server/call.ts'
import { newId, type Notes } from './notes.ts'
import type { Store, Table } from '../server/store.ts'

interface Share {
  readonly userId: string
  readonly noteId: string
  readonly password: string
  /** 0 for a share without end. */
  readonly expires: number
}

const DAY = 24 * 60 * 60_000
const FOR_EVER_DAYS = 36_500

/** Notes that others may read by a link. */
export class Shares {
  private readonly notes: Notes
  private readonly shares: Table<Share>

  constructor(store: Store, notes: Notes) {
    this.notes = notes
    this.shares = store.table('shares')
  }

  routes(): Routes {
    const share = (call: Call) => {
      const noteId = textField(call, 'noteId')
      this.notes.get(call.userId, noteId)
      const names = ['code', 'password', 'readPwd', 'pwd', 'accessCode']
      const password = names.map((name) => call.fields[name]).find(Boolean) ?? ''
      const days = numberField(call, 'days', 7)
      const expires = days >= FOR_EVER_DAYS ? 0 : Date.now() + days * DAY
      const id = newId()
      this.shares.set('', id, { userId: call.userId, noteId, password, expires })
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
  page(url: URL): { title: string; html: string } | undefined {
    const id = /^\/share\/(\w+)$/.exec(url.pathname)?.[1]
    if (!id) return undefined
    const share = this.shares.get('', id)
    const note = share && this.notes.list.get(share.userId, share.noteId)
    if (!share || !note || note.isDel || (share.expires && share.expires < Date.now()))
      return { title: '分享已失效', html: '<p>这条分享不存在，或者已经过期。</p>' }
    if (share.password && !isSame(share.password, url.searchParams.get('code') ?? ''))
      return { title: '请输入提取码', html: '<form><input name="code" autofocus> <button>打开</button></form>' }
    const content = JSON.parse(this.notes.contents.get(share.userId, share.noteId)?.content ?? '{}') as {
      html?: unknown
    }
    const html = typeof content.html === 'string' ? content.html : `<p>${escapeHtml(note.summary)}</p>`
    return { title: escapeHtml(note.noteName), html }
  }
}

const isSame = (a: string, b: string) =>
  Buffer.byteLength(a) === Buffer.byteLength(b) && timingSafeEqual(Buffer.from(a), Buffer.from(b))

const escapeHtml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
