import { isRecord } from '../../../base/is_record.ts'
import { bookByWords } from '../../reading/plugins/word_progress.ts'
import type { RendererOptions } from '../../reading/types.ts'
import { reader_api } from '../../shared/clients/reader_api.ts'

/** A text of the store. It has no file: each chapter comes from the reading service when it is shown. */
export async function readStoreText(bookId: string): Promise<Partial<RendererOptions>> {
  const { data } = (await reader_api.getTxtCatalog(bookId)).data
  const chapters: readonly unknown[] = Array.isArray(data) ? data : []
  if (!chapters.length) throw new Error('the store has no catalogue of this text')
  const toc = chapters.map((chapter, index) => ({ index, title: titleOf(chapter) || `${index + 1}`, href: '' }))
  const files = { read: () => Promise.reject(new Error('a text of the store has no file')), address: () => '' }
  return {
    total: chapters.length,
    // how long they are is not known before they are read
    obj: { root_path: '', files, object: bookByWords(Array(chapters.length).fill(1), false) },
    getToc: () => toc,
    async getChapter(index) {
      const { content } = (await reader_api.getTxtChapter(bookId, index)).data.data ?? {}
      if (typeof content !== 'string') throw new Error('the store does not give this chapter')
      return { index, title: titleOf(chapters[index]), content }
    },
  }
}

const titleOf = (chapter: unknown): string =>
  isRecord(chapter) && typeof chapter['title'] === 'string' ? chapter['title'] : ''
