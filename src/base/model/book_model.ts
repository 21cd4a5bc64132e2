/** The root that a book folder belongs to; `Start` is the pseudo-folder of pinned books. */
export const FolderSourceFrom = { Book: 0, Office: 1, Start: 99 } as const
export type FolderSourceFrom = (typeof FolderSourceFrom)[keyof typeof FolderSourceFrom]

export const FolderSourceFromUtils = {
  isBookOrOffice: (value: unknown): boolean => value === FolderSourceFrom.Book || value === FolderSourceFrom.Office,
  isRootId: (id: unknown): boolean => id === '0' || id === '1',
}

/** How far a book's transfer is. */
export const BookStatus = { Wait: 0, Start: 1, Ongoing: 2, Success: 3, Fail: 4 } as const
export type BookStatus = (typeof BookStatus)[keyof typeof BookStatus]

/** The filter of the bookshelf. */
export const ClassifyType = { All: 'all', Book: 'book', Document: 'document', Start: 'start' } as const
export type ClassifyType = (typeof ClassifyType)[keyof typeof ClassifyType]

/** Where a book comes from: a file of the user, one of three stores, or an office document. */
export const BookType = { Local: 1, Zevavuz: 2, Dangdang: 3, Office: 4, Dj: 5 } as const
export type BookType = (typeof BookType)[keyof typeof BookType]

export const BookTypeUtils = {
  isStore: (value: unknown): boolean =>
    value === BookType.Zevavuz || value === BookType.Dangdang || value === BookType.Dj,
}

export const FileMode = { Upload: 0, Download: 1 } as const
export type FileMode = (typeof FileMode)[keyof typeof FileMode]
