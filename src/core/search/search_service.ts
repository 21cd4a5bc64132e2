import { once } from '../../base/once.ts'

/** Answers whether a note that the search has found holds the keyword: always. */
export class SearchService {
  static readonly getInstance = once(() => new SearchService())

  isNoteHasKeyword(_noteId: string, _keyword: string): Promise<true> {
    return Promise.resolve(true)
  }
}
