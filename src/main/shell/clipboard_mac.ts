import type { ClipboardKind, ClipboardStore } from './clipboard.ts'
import { runOsascript } from './interpreters.ts'

/** Texts go over as they are, pictures in base64. An address list has one entry for each file. */
const READ = `
const board = $.NSPasteboard.generalPasteboard
switch (input) {
  case 'text': return ObjC.unwrap(board.stringForType('public.utf8-plain-text')) || ''
  case 'files': {
    const items = ObjC.unwrap(board.pasteboardItems) || []
    const addresses = items.map((item) => ObjC.unwrap(item.stringForType('public.file-url'))).filter(Boolean)
    // the file manager names files by number, which nothing else can read
    const urls = addresses.map((address) => $.NSURL.URLWithString(address).filePathURL)
    return urls.map((url) => ObjC.unwrap(url.absoluteString) || '').join('\\n')
  }
  case 'image': {
    const png = board.dataForType('public.png')
    if (!png.isNil()) return png.base64EncodedStringWithOptions(0).js
    const tiff = board.dataForType('public.tiff')
    if (tiff.isNil()) return ''
    const picture = $.NSBitmapImageRep.imageRepWithData(tiff)
    const pngType = 4
    return picture.representationUsingTypeProperties(pngType, $({})).base64EncodedStringWithOptions(0).js
  }
}`

const WRITE = `
const board = $.NSPasteboard.generalPasteboard
const { kind, content } = JSON.parse(input)
board.clearContents
switch (kind) {
  case 'text': board.setStringForType(content, 'public.utf8-plain-text'); break
  case 'files': {
    const urls = content.split(/[\\r\\n]+/).filter(Boolean).map((line) => $.NSURL.URLWithString(line))
    board.writeObjects($(urls))
    break
  }
  case 'image': {
    board.setDataForType($.NSData.alloc.initWithBase64EncodedStringOptions(content, 0), 'public.png')
  }
}
return ''`

/** The clipboard of macOS. */
export class MacStore implements ClipboardStore {
  async read(kind: ClipboardKind): Promise<Buffer> {
    return Buffer.from(await runOsascript(READ, kind), kind === 'image' ? 'base64' : 'utf8')
  }

  async write(kind: ClipboardKind, data: string | Uint8Array): Promise<void> {
    const content = typeof data === 'string' ? data : Buffer.from(data).toString('base64')
    await runOsascript(WRITE, JSON.stringify({ kind, content }))
  }
}
