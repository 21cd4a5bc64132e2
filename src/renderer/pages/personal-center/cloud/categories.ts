/** What the document space holds. The cloud sends each amount as a text under `key`, and as a number under `<key>Val`. */
export const CATEGORIES = [
  { key: 'bookshelf', name: '书架', icon: 'icon-bookshelf' },
  { key: 'office', name: 'office中心', icon: 'icon-office' },
  { key: 'postStation', name: '文件驿站', icon: 'icon-fileport' },
  { key: 'other', name: '云盘', icon: 'icon-drive' },
] as const
