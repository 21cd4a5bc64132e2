import { createHash } from 'node:crypto'
import { READER_SECRET } from '../../../src/base/settings.ts'
import { decodeReaderPhone } from '../../../src/base/utils/reader_phone.ts'
import { textField, type Call, type Routes } from '../server/call.ts'
import type { Store } from '../server/store.ts'

/** The e-book store's service: its own signature, its own envelope. */
export function readingServiceRoutes(store: Store): Routes {
  const readers = store.table<{ userId: string }>('readers')
  const chapters = store.table<{ bookId: string; chapterId: string; content: string }>('chapters')
  const route = (handle: (call: Call) => unknown) => ({
    open: true,
    bare: true,
    handle: (call: Call) => {
      if (!isSignedForReader(call)) return { returnCode: '1001', returnMsg: '签名错误' }
      const data = handle(call)
      return data === undefined ? { returnCode: '1002', returnMsg: '没有找到' } : { returnCode: '0000', data }
    },
  })
  return {
    '/user/userId': route((call) => {
      const phone = phoneOf(call)
      const known = readers.get('', phone)
      return known ?? readers.set('', phone, { userId: String(700_000_000_000 + readers.all('').length + 1) })
    }),
    '/user/login': route((call) => {
      const reader = readers.get('', phoneOf(call))
      return reader && { ...reader, loginName: textField(call, 'loginName') }
    }),
    '/book/chapter/address': route((call) =>
      chapters.get('', `${textField(call, 'bookId')}/${textField(call, 'chapterId')}`),
    ),
    '/book/catalog/address': route((call) => {
      const list = chapters.all('').filter(({ bookId }) => bookId === textField(call, 'bookId'))
      return list.length ? list.map(({ content: _content, ...chapter }) => chapter) : undefined
    }),
  }
}

/** The phone number; the first call of a sign-in puts the time and "_" before it. */
const phoneOf = (call: Call): string => decodeReaderPhone(textField(call, 'phoneString')).split('_').at(-1) ?? ''

function isSignedForReader({ fields, method }: Call): boolean {
  const encode = method === 'GET' ? encodeURIComponent : String
  const names = Object.keys(fields).filter((name) => name !== 'sign')
  const pairs = names
    .toSorted((a, b) => (a < b ? -1 : 1))
    .map((name) => `${encode(name)}=${encode(fields[name] ?? '')}`)
  return (
    createHash('md5')
      .update([...pairs, READER_SECRET].join('&'))
      .digest('hex') === fields.sign
  )
}
