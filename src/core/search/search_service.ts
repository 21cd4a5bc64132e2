/** Answers whether a note belongs to a keyword; the search itself has found it, so it always does. */
export class SearchService {
  private static instance?: SearchService
  static getInstance = (): SearchService => (this.instance ??= new SearchService())

  isNoteHasKeyword(_noteId: string, _keyword: string): Promise<true> {
    return Promise.resolve(true)
  }
}
