import type { ChapterRenderer } from '../chapter_renderer.ts'
import type { BookFiles, TocEntry } from '../types.ts'
import { decodeXml } from './book_markup.ts'
import { readChapterDocument } from './chapter_document.ts'
import { hrefOf, pathIn, readPackage } from './epub_package.ts'
import { bookByWords } from './word_progress.ts'

/** Unpacked EPUBs. Each document of the reading order is a chapter. */
export async function startEpub(renderer: ChapterRenderer): Promise<void> {
  const { options } = renderer
  const files = options.obj?.files
  if (!options.obj || !files) throw new Error('the book has no files')
  const { documents, catalogue, cover } = await readPackage(files)
  const texts = await Promise.all(documents.map((path) => readText(files, path)))
  const known = texts.map((text, i) => ({ path: documents[i] ?? '', text: text ?? '', isThere: text !== undefined }))
  const chapters = known.filter(({ isThere }) => isThere)
  if (!chapters.length) throw new Error('the book has no chapters')

  const indexes = new Map(chapters.map(({ path }, index) => [path, index]))
  const indexOf = (href: string) => indexes.get(pathIn(href)) ?? chapters.length
  const toc: readonly TocEntry[] = catalogue.length
    ? catalogue.map((entry) => ({
        ...entry,
        index: indexOf(entry.href),
        isLock: indexOf(entry.href) === chapters.length,
      }))
    : chapters.map(({ path, text }, index) => ({ index, title: titleOf(text) || `${index + 1}`, href: hrefOf(path) }))
  const positions = new Map<string, number>()
  for (const [position, { href }] of toc.entries()) if (!positions.has(href)) positions.set(href, position)

  const words = chapters.map(({ text }) => countWords(text))
  const sheets = new Map<string, Promise<string>>()
  const readSheet = (path: string) => {
    const reading = sheets.get(path) ?? readText(files, path).then((text) => text ?? '')
    sheets.set(path, reading)
    return reading
  }

  options.total = chapters.length
  options.obj.object = bookByWords(
    words,
    toc.some(({ href }) => href.includes('#')),
  )
  options.getToc = () => toc
  options.getWordCount = (index) => words[index] ?? 0
  options.getCover = () => (cover ? `${options.obj?.root_path}/${cover}` : '')
  options.getChapterHrefIndex = (target) => {
    const href = target.replace(/^\//, '')
    return { index: indexOf(href), catalogIndex: positions.get(href) ?? -1 }
  }
  options.getChapter = async (index) => {
    const chapter = chapters[index]
    if (!chapter) return undefined
    const { title, markup, styles } = await readChapterDocument(chapter.path, chapter.text, files, readSheet)
    return { index, title, content: markup, styles }
  }
  renderer.initTotalSize()
}

async function readText(files: BookFiles, path: string): Promise<string | undefined> {
  try {
    return decodeXml(await files.read(path))
  } catch (error) {
    console.warn('[reader] the book names a file that it does not hold', path, error)
    return undefined
  }
}

const titleOf = (text: string): string =>
  /<(h[1-3]|title)\b[^>]*>(.*?)<\/\1>/is
    .exec(text)?.[2]
    ?.replaceAll(/<[^>]*>|\s+/g, ' ')
    .trim() ?? ''

const countWords = (text: string): number => text.replace(/^.*?<body/is, '<').replaceAll(/<[^>]*>|\s+/g, '').length
