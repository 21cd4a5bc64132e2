/**
 * Which pages exist: views of the main window by the name of their route, other windows by their page's name. An entry
 * that leads to a missing one is not shown, and notes of a kind without its page are not made here. Whoever builds a page sets its line to true.
 */
const BUILT_PAGES = {
  list: true,
  search: true,
  recycle: true,
  mind: true,
  'mind-outline': true,
  mixture: true,
  schedule: true,
  things: true,
  book: true,
  book_fileport: true,
  book_article: true,
  reader: true,
  'pdf-viewer': true,
  mentra: true,
  'mentra-settings': true,
  'third-party-vidi-settings': true,
  'personal-center': true,
  'app-updater': true,
  export: true,
  mirror: true,
  'nimble-star': true,
}

export type PageName = keyof typeof BUILT_PAGES

export function isPageBuilt(name: PageName): boolean {
  return BUILT_PAGES[name]
}
