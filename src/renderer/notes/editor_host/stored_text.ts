import { isBareName } from '../../../base/outside_names.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { notePicturePath } from '../note_resources.ts'

/** Stored pictures have only the name of their file. Here they get an address to load. */
export function pointPicturesAtFiles(html: string, noteId: string): string {
  return html.replace(/<img\b[^>]*>/gi, (tag) => {
    const name = /\sdata-mce-jmq-id="([^"]+)"/.exec(tag)?.[1]
    if (!name || !isBareName(name)) return tag
    const source = ` src="${fileAddress(notePicturePath(noteId, name))}"`
    return tag.replace(/\ssrc="[^"]*"/, source).replace(/\sdata-mce-src="[^"]*"/, '')
  })
}

/** The editor fails on the whole text when one data URL is empty or has a broken "%" escape. */
export function readableDataAddress(address: string): string {
  const [head] = /^data:[^,]*,?/.exec(address) ?? []
  if (!head) return address
  const data = address.slice(head.length)
  if (/^data:[^;]*;base64,?$/.test(head)) return /[a-z\d+/]/i.test(data) ? address : 'data:,'
  try {
    decodeURIComponent(data)
    return address
  } catch {
    return head + data.replaceAll('%', '%25')
  }
}
