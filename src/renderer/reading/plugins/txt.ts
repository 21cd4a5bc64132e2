import { decodeText } from '../../../base/text_encoding.ts'
import type { ChapterRenderer } from '../chapter_renderer.ts'
import { nameOf, splitText } from './text_chapters.ts'
import { bookByWords } from './word_progress.ts'

/** Text files. The renderer takes lines as markup, so what looks like it is written out. */
export async function startTxt(renderer: ChapterRenderer): Promise<void> {
  const { options } = renderer
  if (!options.obj) throw new Error('the book has no file')
  const chapters = splitText(decodeText(new Uint8Array(await options.obj.files.read(''))))
  if (!chapters.length) throw new Error('the book has no text')
  const hasHeadings = chapters.some(({ title }) => title)
  const toc = chapters.flatMap((chapter, index) =>
    chapter.isListed || !hasHeadings ? [{ index, title: nameOf(chapter), href: '' }] : [],
  )
  options.total = chapters.length
  options.obj.object = bookByWords(
    chapters.map(({ content }) => content.length),
    false,
  )
  options.getToc = () => toc
  options.getWordCount = (index) => chapters[index]?.content.length ?? 0
  options.getChapter = async (index) => {
    const chapter = chapters[index]
    return chapter && { index, title: chapter.title, content: escapeMarkup(chapter.content) }
  }
  renderer.initTotalSize()
}

const escapeMarkup = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
