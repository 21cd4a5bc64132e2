/** Answers whether a note that the search has found holds the keyword: always. */
export class SearchService {
  private static instance?: SearchService

  static getInstance(): SearchService {
    return (this.instance ??= new SearchService())
  }

  isNoteHasKeyword(_noteId: string, _keyword: string): Promise<true> {
    return Promise.resolve(true)
  }
}
