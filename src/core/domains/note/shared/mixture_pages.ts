import type { FilesByRole, MixtureNoteContent, MixturePage } from '../../../../base/model/mixture_note_model.ts'
import { fieldsOfJson, textOrNumberOf } from '../../../../base/read_values.ts'

const NO_MARKS = { recordSignList: [], nimbleInfoList: [] }

export function newContent(time: number, pageText: string | undefined): MixtureNoteContent {
  return {
    bgMode: 1,
    audioSrc: {},
    noteId: 0,
    updateTime: time,
    source: 'K9',
    editWidth: 1920,
    version: 0,
    path: '',
    pages: [newPage(time, pageText ? { 'page.bin': pageText } : {})],
    createTime: time,
    pageIndex: 0,
    sourceWidth: 2560,
    noteSrc: {},
  }
}

const newPage = (time: number, src: FilesByRole): MixturePage => ({
  bgMode: 0,
  hwSrc: {},
  src,
  pageState: 0,
  ocrState: 0,
  index: 0,
  noteId: 0,
  recordSignList: [],
  updateTime: time,
  attachmentSrc: {},
  path: '',
  nimbleInfoList: [],
  createTime: time,
  pwBottomEventY: 0,
  name: String(time),
  id: 0,
  hwCount: 2,
})

/** An empty page that looks like `page`. */
export const blankPageLike = (page: MixturePage, time: number): MixturePage => ({
  ...page,
  hwSrc: {},
  src: {},
  pageState: 0,
  ocrState: 0,
  hwCount: 2,
  attachmentSrc: {},
  ...NO_MARKS,
  createTime: time,
  name: String(time),
})

/** The same page with files of its own; marks belong to the page on which they were made. */
export const copyOfPage = (page: MixturePage, files: Partial<MixturePage>, time: number): MixturePage => ({
  ...page,
  ...files,
  ...NO_MARKS,
  createTime: time,
  name: String(time),
})

/** Puts a page behind `former` and gives it an id of its own. */
export function withPageAfter(pages: readonly MixturePage[], former: MixturePage, page: MixturePage): MixturePage[] {
  const id = Math.max(...pages.map((one) => one.id)) + 1
  return renumbered(pages.flatMap((one) => (one === former ? [one, { ...page, id }] : one)))
}

export const withoutPage = (pages: readonly MixturePage[], id: number): MixturePage[] =>
  renumbered(pages.filter((page) => page.id !== id).toSorted((a, b) => a.index - b.index))

/** Sorts the pages into the order of `ids`. */
export function inOrder(pages: readonly MixturePage[], ids: readonly number[]): MixturePage[] {
  const place = (page: MixturePage) => {
    const listed = ids.indexOf(page.id)
    return listed < 0 ? page.index + 0.5 : listed
  }
  return renumbered(pages.toSorted((a, b) => place(a) - place(b)))
}

/** Pages are looked up by `index`, so it must equal their position in the list. */
export const renumbered = (pages: readonly MixturePage[]): MixturePage[] =>
  pages.map((page, index) => (page.index === index ? page : { ...page, index }))

const PICTURE = /!\[image\]\((\{[\s\S]*?\})\)|@\[[^\]]*\]\([^)]*\)\((\{[\s\S]*?\})\)/gi

/** The stored names of the pictures that a page's text shows, in its order. */
export function picturesInText(text: string, attachmentSrc: FilesByRole): string[] {
  return [...text.replaceAll('\\"', '"').matchAll(PICTURE)].flatMap(([, picture, media]) => {
    // text that only looks like a picture shows none
    const { name, timeName } = fieldsOfJson(picture ?? media)
    const key = picture ? name : `mm_pic_${textOrNumberOf(timeName)}.png`
    return (typeof key === 'string' && Object.hasOwn(attachmentSrc, key) && attachmentSrc[key]) || []
  })
}
