import { decodeCopiedHtml, htmlToPlainText, isEncodedHtml } from './clipboard_html.ts'

/** The lines of a copy out of a note, without the boxes, dots and numbers that its text has for other programs. */
export function copiedLines(clipboard: DataTransfer | null): string[] | undefined {
  const html = clipboard?.getData('text/html') ?? ''
  if (!isEncodedHtml(html)) return undefined
  const words = htmlToPlainText(decodeCopiedHtml(html).replaceAll('</li>', '</p>'))
  return words.split('\n').filter((line) => line.trim())
}
