interface TextChapter {
  readonly title: string
  readonly content: string
  /** False where a long chapter goes on. */
  readonly isListed: boolean
}

const HEADING =
  /^[\s\u3000]*(?:(?:正文\s*)?第\s*[0-9０-９零〇一二三四五六七八九十百千两廿卅]+\s*[章节回卷部篇集折幕](?![^\s\u3000:：、.．（(《【].{25})|(?:序章?|序言|自序|前言|引言|楔子|引子|后记|尾声|附录|番外)(?=[\s\u3000:：]|$)|(?:chapter|part|book)\s+(?:[0-9]+|[ivxlc]+)\b)/i
const MAX_HEADING = 50
/** What a page lays out in an instant. */
const MAX_CHAPTER = 20_000
const MAX_NAME = 20

/** Cuts a text at its headings, and long stretches between two lines. */
export function splitText(text: string): TextChapter[] {
  const chapters: TextChapter[] = []
  let title = ''
  let lines: string[] = []
  let length = 0
  let isListed = true
  const close = () => {
    const content = trimLines(lines)
    if (title || content) chapters.push({ title, content, isListed })
    lines = []
    length = 0
  }
  for (const line of text.split(/\r\n|\n|\r/)) {
    const isHeading = line.length <= MAX_HEADING && HEADING.test(line)
    if (isHeading || length > MAX_CHAPTER) {
      close()
      title = isHeading ? line.trim() : ''
      isListed = isHeading
      if (isHeading) continue
    }
    lines.push(line)
    length += line.length
  }
  close()
  return chapters
}

/** What the catalogue calls the chapter: without a heading, its first words. */
export const nameOf = ({ title, content }: TextChapter): string =>
  title || content.trim().slice(0, MAX_NAME).split('\n')[0] || '…'

function trimLines(lines: readonly string[]): string {
  return lines
    .join('\n')
    .replace(/^(?:[^\S\n]*\n)+/, '')
    .trimEnd()
}
