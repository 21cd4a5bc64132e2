/** Handwritten notes as the notebook writes them, turned into one typed entry per block. */

type Fields = Record<string, unknown>

export interface ComplexNoteView {
  pages: ComplexPageView[]
  isSelfOcr?: unknown
  version?: unknown
  mThumbnailPath?: unknown
  nimbles?: Fields[]
}

export interface ComplexPageView {
  id: unknown
  src: unknown
  nimbleStarInfoList: unknown
  blocks: ComplexBlockView[]
  name: unknown
}

/** One block; the member with the underscore says which kind it is. */
export interface ComplexBlockView extends Fields {
  id?: unknown
  type?: unknown
  _write?: { image: string; text: string }
  _audio?: { opus: string; text: string }
  _text?: { text: string }
  _image?: { image: string; writeImage: string; text: string; mind: string; extendType: unknown; specialType: unknown }
  _title?: { image: string; text: string }
}

const BLOCK = { WRITING: 0, AUDIO: 1, TEXT: 2, IMAGE: 3, TITLE: 4 } as const
/** Handwriting without a picture; views only. */
const WRITING_WITHOUT_PICTURE = 10
const JOINED_WRITING = 'join_pen_writing.png'
const MIND_MAP_IMAGE = 2

/** Never throws: damaged content gives what stands before the damage. */
export function formatComplexNote(content: unknown, withNimbles = false): ComplexNoteView {
  const view: ComplexNoteView = { pages: [] }
  const nimbles: Fields[] = []
  try {
    if (content) {
      const note = content as Fields
      view.isSelfOcr = note['isSelfOcr']
      view.version = note['version']
      for (const page of note['pages'] as Fields[]) {
        if (withNimbles) nimbles.push(...starItems(page['nimbleStarInfoList'], 'deleteFlag'))
        view.pages.push({
          id: page['id'],
          src: page['src'],
          nimbleStarInfoList: page['nimbleStarInfoList'],
          blocks: blockViews((page['blocks'] ?? []) as Fields[], note['version']),
          name: page['name'],
        })
        if (page['mThumbnailPath']) view.mThumbnailPath ??= page['mThumbnailPath']
      }
    }
  } catch (error) {
    console.error('[format_complex_note]', error)
  }
  if (withNimbles) view.nimbles = nimbles
  return view
}

/** Marks that the user sees: stars, and items without a numeric type that are not deleted. */
export function starItems(items: unknown, deletedField: string): Fields[] {
  if (!Array.isArray(items)) return []
  return (items as Fields[]).filter((item) =>
    typeof item['type'] === 'number' ? item['type'] === 0 : !item[deletedField],
  )
}

function blockViews(blocks: Fields[], version: unknown): ComplexBlockView[] {
  const views: ComplexBlockView[] = []
  for (let place = 0; place < blocks.length; place++) {
    const block = blocks[place]
    if (!block?.['src']) continue
    if (block['type'] === BLOCK.WRITING) {
      place = joinedWritingFrom(blocks, place)
      views.push(writingView(blocks[place] ?? block, version))
    } else {
      const view = otherView(block, block['src'] as Fields)
      if (view) views.push(view)
    }
  }
  return views
}

/** Strokes that follow each other are drawn together in the last one's picture. */
function joinedWritingFrom(blocks: Fields[], start: number): number {
  for (let place = start + 1; ; place++) {
    const next = blocks[place]
    if (next?.['type'] !== BLOCK.WRITING) return start
    if ((next['src'] as Fields | undefined)?.[JOINED_WRITING]) return place
  }
}

function writingView(block: Fields, version: unknown): ComplexBlockView {
  const src = block['src'] as Fields
  const image =
    version === 1
      ? first(src, 'bg_join_pen_writing.jpg', 'bg_image.jpg')
      : first(src, JOINED_WRITING, 'image.png', 'handImgSrc')
  const _write = { image, text: first(src, 'words.json') }
  return image ? { ...block, _write } : { id: block['id'], type: WRITING_WITHOUT_PICTURE, _write }
}

function otherView(block: Fields, src: Fields): ComplexBlockView | undefined {
  const head = { id: block['id'], type: block['type'] }
  switch (block['type']) {
    case BLOCK.AUDIO:
      return {
        ...head,
        _audio: {
          opus: first(src, 'audio.opus', 'audioSrc'),
          text: first(src, 'transfer.txt', 'transfer.json', 'txtContent'),
        },
      }
    case BLOCK.TEXT:
      return { ...head, _text: { text: first(src, 'transfer.txt', 'txtContent') } }
    case BLOCK.IMAGE:
      return {
        ...head,
        _image: {
          image: first(
            src,
            'background_image.png',
            'background_image.jpeg',
            'background_image.jpg',
            'background_image.webp',
            'backImgSrc',
          ),
          writeImage: first(src, 'image.png'),
          text: first(src, 'words.json'),
          mind: block['specialType'] === MIND_MAP_IMAGE ? first(src, 'mind_map.json') : '',
          extendType: block['extendType'],
          specialType: block['specialType'],
        },
      }
    case BLOCK.TITLE:
      return { ...head, _title: { image: first(src, 'image.png', 'titleSrc'), text: first(src, 'transfer.txt') } }
    default:
      return undefined
  }
}

function first(src: Fields, ...names: string[]): string {
  const name = names.find((one) => src[one])
  return name ? (src[name] as string) : ''
}
