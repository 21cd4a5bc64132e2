/** What a page gives as a file: a picture of it, or its print. */
import type { Protocol } from 'devtools-protocol'
import type { Session } from './cdp.ts'
import type { Bounds } from './desktop.ts'

/** Larger ones hold up all other messages, and take longer altogether: 37 MB came in 10 s by pieces of 1 MB, in 1.4 by these. */
const PIECE_BYTES = 64 * 1024

/** A PNG of the page or a part of it, whether its window is shown or not. With a scale also of what is scrolled away. */
export async function capturePage(session: Session, clip?: Bounds, scale?: number): Promise<Buffer> {
  const { data } = await session.send('Page.captureScreenshot', {
    format: 'png',
    ...(clip && { clip: { ...clip, scale: scale ?? 1 } }),
    captureBeyondViewport: scale !== undefined,
    // the browser packs a picture where it also carries the messages of all pages; one of many is packed again anyway
    optimizeForSpeed: scale !== undefined,
  })
  return Buffer.from(data, 'base64')
}

/** Comes piece by piece: as one text it would hold up what all other pages ask for. */
export async function* printPage(
  session: Session,
  options: Protocol.Page.PrintToPDFRequest = {},
): AsyncGenerator<Buffer, void> {
  const { stream: handle = '' } = await session.send('Page.printToPDF', {
    printBackground: true,
    preferCSSPageSize: true,
    ...options,
    transferMode: 'ReturnAsStream',
  })
  try {
    for (let isOpen = true; isOpen;) {
      const { data, eof } = await session.send('IO.read', { handle, size: PIECE_BYTES })
      if (data) yield Buffer.from(data, 'base64')
      isOpen = !eof
    }
  } finally {
    session.tell('IO.close', { handle })
  }
}
