/*
 * Builds the contents of sample notes of four types: recordings, mixtures, complex notes and mind
 * maps. A builder returns a `PageNote` whose `content` runs later, with a `NoteFiles` and a time.
 * Only then are the note's files added, and their stored names go into the returned object. That
 * object and the list in `NoteFiles` therefore belong together and must come from the same call.
 * The blocks of complex notes work alike: they are functions that wait for the files and an id.
 */
import { NOTE_TYPE } from '../../../src/base/constants.ts'
import { keyPointsFile, type Stretch } from './key_points.ts'
import { asset, handwriting, transcripts, type Boxes, type Transcript } from './assets.ts'
import { HANDWRITTEN_NODES, MIND_MAPS, type MindNode, mindTree } from './material/mind_maps.ts'
import { oggPieces } from './ogg.ts'

/** A file that a note's content names, with its place in the object store. */
export interface NoteFile {
  readonly dir: 'image' | 'attachment' | 'audio' | 'shorthand'
  readonly name: string
  /** More than one piece for a recording that the notebook sent while it grew. */
  readonly pieces: readonly (Buffer | string)[]
}

/** Gathers a note's files and gives them their stored names. */
export class NoteFiles {
  readonly files: NoteFile[] = []
  private readonly prefix: string

  constructor(prefix: string) {
    this.prefix = prefix
  }

  /**
   * Returns the name under which the file is stored: with the prefix `n1`, `trans.txt` becomes
   * `n1_trans.txt`. A name that was added before keeps its first folder and pieces, and the new
   * ones are dropped. Different contents in one note thus need different names, which is why
   * callers put an id or page index into them.
   */
  add(dir: NoteFile['dir'], name: string, ...pieces: (Buffer | string)[]): string {
    const stored = `${this.prefix}_${name}`
    if (!this.files.some((file) => file.name === stored)) this.files.push({ dir, name: stored, pieces })
    return stored
  }

  /**
   * One picture may serve several times in a note, say on two pages; it is stored once and both
   * places get the same name.
   */
  image = (file: string): string => this.add('image', file, asset(file))
  json = (name: string, value: unknown): string => this.add('attachment', name, JSON.stringify(value))
}

/**
 * `wavTime` is in milliseconds. `content` has to be called for the files to be gathered; `type`
 * and `summary` can be read without it.
 */
export interface PageNote {
  readonly type: string
  readonly summary: string
  readonly wavTime?: number
  readonly content: (files: NoteFiles, time: number) => object
}

/** A star on the notebook, with `isKept` one that is followed on; `place` is its height on the page, as parts of a tile. */
const mark = (content: string, pageId: number, updateTime: number, isKept: boolean, place = [0, 0.1]) => ({
  id: pageId * 100 + 1,
  temporaryId: `${updateTime}${pageId}`,
  type: 0,
  content,
  pageId,
  index: 0,
  isSelect: isKept,
  isDelete: false,
  attention: isKept,
  delete: false,
  updateTime,
  influence: JSON.stringify({ top: place[0], bottom: place[1] }),
})

/** The notebook counts recognised words in tenths of a pixel across and 9.2ths down. */
const wordsFile = (boxes: Boxes = []) => ({
  regions: boxes.map(([, left, top, right, bottom]) => ({
    top: top / 9.2,
    left: left / 10,
    right: right / 10,
    bottom: bottom / 9.2,
  })),
  words: boxes.map(([character]) => character),
})

/**
 * The first two are single bits, 2^30 and 2^29, so they combine with `CHINESE` into one number: a
 * word gets 1073741825, a speaker's name 1610612737.
 */
const SPEAKERS = 1073741824
const SPEAKER_NAME = 536870912
const CHINESE = 1

/** The words of a recording in time order; each change of speaker stands before the words. */
export function transcriptItems(
  { sentences }: Transcript,
  times: [string, string],
  from = 0,
): Record<string, unknown>[] {
  // `times` gives the names of the two time fields, since the note types differ in them. `from`
  // shifts all items, for a transcript that doesn't begin at 0.
  const item = (content: string, begin: number, end: number, type: number, p: number) => ({
    [times[0]]: from + begin,
    [times[1]]: from + end,
    type: SPEAKERS | CHINESE | type,
    content,
    p,
  })
  return sentences.flatMap(({ speaker, begin, words }, i) => {
    // The first sentence has none before it, so it counts as a change of speaker and gets a name.
    const isSame = sentences[i - 1]?.speaker === speaker
    // The name takes no time: it begins and ends where the sentence begins.
    const name = isSame ? [] : [item(speaker, begin, begin, SPEAKER_NAME, 0)]
    // `p` is 1 just for the first word after a change of speaker.
    return [...name, ...words.map(([word, start, end], n) => item(word, start, end, 0, n || isSame ? 0 : 1))]
  })
}

export const RECORD_TIMES: [string, string] = ['beginTimeMills', 'endTimeMills']
export const MIXTURE_TIMES: [string, string] = ['bg', 'ed']

/**
 * The recording is looked up at once, so an unknown name throws while the note is being described
 * and not when its content is made.
 */
export function recordNote(
  name: string,
  sheet: string,
  summary: string,
  minutes: string,
  keyPoints: readonly Stretch[] = [],
): PageNote {
  const transcript = transcripts()[name]
  if (!transcript) throw new Error(`no recording named ${name}`)
  return {
    type: NOTE_TYPE.RECORD,
    summary,
    wavTime: transcript.duration,
    // The marks are whole seconds, while the durations are milliseconds: a recording of 60000 ms
    // gets 12, 33 and 48. The star carries the summary up to its first full stop. The tab for key
    // points appears only if there are some.
    content: (files, time) => ({
      version: 2,
      text: {
        onlineTransferTextPath: files.add(
          'attachment',
          'trans.txt',
          JSON.stringify(transcriptItems(transcript, RECORD_TIMES)),
        ),
      },
      audio: {
        audioPath: files.add('shorthand', `${name}.opus`, ...oggPieces(asset(`${name}.opus`), 3)),
        audioDuration: transcript.duration,
        marks: [0.2, 0.55, 0.8].map((share) => Math.round((share * transcript.duration) / 1000)),
      },
      record: {
        pageList: [
          {
            pngPath: files.image(sheet),
            imageList: [],
            nimbleItems: [mark(summary.split('。')[0] ?? '', 1, time, false)],
          },
        ],
      },
      summaryContent: {
        aiMapData: [
          ...(keyPoints.length
            ? [aiResult('2', '实时要点', files.add('attachment', 'key_points.txt', keyPointsFile(keyPoints)))]
            : []),
          aiResult('3', '纪要', files.add('attachment', 'minutes.txt', minutes)),
        ],
      },
    }),
  }
}

/**
 * Here `content` is the stored name of a file, not the text itself.
 */
const aiResult = (tabId: string, title: string, content: string) => ({
  tabId,
  title,
  content,
  aideContent: '',
  promptId: tabId,
  sysFlag: 1,
  sid: '',
})

/**
 * The page's text follows directly after the closing dashes and their line break.
 */
const PAGE_HEAD = (time: number) => `---\nversion:0\nupdateSN:notebook\nbg_layer:初版使用\nupdateTime:${time}\n---\n`

interface MixturePageSource {
  readonly text: string
  /** Tiles of handwriting from the top. */
  readonly tiles: readonly string[]
  readonly thumbnail: string
  readonly follow?: string
  /** The ruling of the paper; 0 for none. */
  readonly bgMode?: number
}

/**
 * Without a recording, or with a name that has no transcript, the note gets duration 0 and an
 * empty `audioSrc`; unlike `recordNote`, this doesn't throw.
 */
export function mixtureNote(summary: string, pages: readonly MixturePageSource[], recording?: string): PageNote {
  const transcript = recording ? transcripts()[recording] : undefined
  return {
    type: NOTE_TYPE.MIXTURE,
    summary,
    wavTime: transcript?.duration ?? 0,
    content: (files, time) => ({
      bgMode: 1,
      audioSrc: transcript
        ? {
            'audio.opus': files.add('shorthand', `${recording}.opus`, ...oggPieces(asset(`${recording}.opus`), 2)),
            'audio.json': files.json('audio.json', {
              recordFragmentList: transcriptItems(transcript, MIXTURE_TIMES),
              html: '',
              duration: transcript.duration,
            }),
            'contextId.txt': files.add('attachment', 'contextId.txt', `context-${time}`),
          }
        : {},
      noteId: 0,
      updateTime: time,
      source: 'K9',
      editWidth: 1920,
      version: 0,
      path: '',
      pages: pages.map((page, index) => mixturePage(page, index, files, time)),
      createTime: time,
      pageIndex: 0,
      sourceWidth: 2560,
      noteSrc: {},
    }),
  }
}

function mixturePage(
  { text, tiles, thumbnail, follow, bgMode = 0 }: MixturePageSource,
  index: number,
  files: NoteFiles,
  time: number,
) {
  const boxes = handwriting()
  // Finds the name in the first image link of the text. That name is both the file to load and the
  // key in `attachmentSrc`, which leads from the name in the text to the stored one. A page
  // without such a link gets an empty `attachmentSrc`.
  const picture = /!\[image\]\((\{"name":"([^"]+)".*?\})\)/.exec(text)?.[2]
  // Boxes are measured within their tile, but the page counts from its top, and a tile is 2560
  // high: a top of 700 in the second tile becomes 3260. A tile without boxes adds no words.
  const words = tiles.flatMap((tile, i) =>
    (boxes[tile] ?? []).map(([content, left, top, right, bottom]) => ({
      content,
      rectF: { left, top: top + i * 2560, right, bottom: bottom + i * 2560 },
    })),
  )
  // The key carries the tile's place from the top, so the order of `tiles` matters.
  const hw = tiles.map((tile, i): [string, string] => [`${i}_hw.png`, files.image(tile)])
  return {
    bgMode,
    hwSrc: {
      ...Object.fromEntries(hw),
      ...(words.length ? { 'hw_total_trans.json': files.json(`${index}_hw_trans.json`, { words }) } : {}),
    },
    src: {
      'page.bin': files.add('attachment', `${index}_page.bin`, PAGE_HEAD(time) + text.trim()),
      'thumbnail.jpeg': files.image(thumbnail),
    },
    pageState: 0,
    ocrState: 0,
    index,
    noteId: 0,
    recordSignList: [],
    updateTime: time,
    attachmentSrc: picture ? { [picture]: files.image(picture) } : {},
    path: '',
    nimbleInfoList: follow ? [mark(follow, index + 1, time, false, [0.585, 0.64])] : [],
    createTime: time,
    pwBottomEventY: 0,
    name: String(time + index),
    id: index + 1,
    hwCount: 2,
  }
}

/**
 * Describing a block adds no files yet; that happens when `complexNote` calls it with the note's
 * files and an id. Blocks use this id in the names of their text and JSON files, so it must be
 * unique within the note.
 */
type Block = (files: NoteFiles, id: number) => object

export const titleBlock =
  (image: string, text: string): Block =>
  (files, id) => ({
    id,
    type: 4,
    src: { 'image.png': files.image(image), 'transfer.txt': files.add('attachment', `${id}_title.txt`, text) },
  })
/**
 * A picture without recorded boxes gets empty lists of regions and words.
 */
export const writingBlock =
  (image: string): Block =>
  (files, id) => ({
    id,
    type: 0,
    src: {
      'image.png': files.image(image),
      'words.json': files.json(`${id}_words.json`, wordsFile(handwriting()[image])),
    },
  })
export const textBlock =
  (text: string): Block =>
  (files, id) => ({
    id,
    type: 2,
    src: {
      'transfer.txt': files.add('attachment', `${id}_text.txt`, `<font>${text.replaceAll('\n', '<br/>')}</font>`),
    },
  })
/** `ink` is written over the picture. */
export const pictureBlock =
  (image: string, ink?: string): Block =>
  (files, id) => ({
    id,
    type: 3,
    extendType: 0,
    specialType: 0,
    src: { 'background_image.png': files.image(image), ...(ink && { 'image.png': files.image(ink) }) },
  })
/**
 * The tree goes in as typed text here; `mindNote` is where nodes get their handwriting.
 */
export const mindBlock =
  (map: keyof typeof MIND_MAPS, image: string): Block =>
  (files, id) => ({
    id,
    type: 3,
    extendType: 0,
    specialType: 2,
    src: {
      'background_image.png': files.image(image),
      'mind_map.json': files.json(`${id}_mind.json`, mindTree(MIND_MAPS[map])),
    },
  })
/**
 * The words are joined again into one text per sentence, without speakers or times. The sound goes
 * into `audio`, whereas the other builders put theirs into `shorthand`.
 */
export const audioBlock =
  (recording: string): Block =>
  (files, id) => ({
    id,
    type: 1,
    src: {
      'audio.opus': files.add('audio', `${recording}.opus`, ...oggPieces(asset(`${recording}.opus`), 2)),
      'transfer.txt': files.json(
        `${id}_trans.txt`,
        transcripts()[recording]?.sentences.map(({ words }) => ({ content: words.map(([word]) => word).join('') })),
      ),
    },
  })

export function complexNote(
  summary: string,
  thumbnails: readonly string[],
  pages: readonly (readonly Block[])[],
  follow?: string,
): PageNote {
  return {
    type: NOTE_TYPE.COMPLEX,
    summary,
    // Page `page` gives its blocks the ids from page * 100 + 1, so the second block of the second
    // page is 102. Ids stay unique up to 100 blocks a page. A block's own fields are spread last
    // and so replace the zeros for `extendType` and `specialType`. A star from `follow` goes on
    // the first page alone.
    content: (files, time) => ({
      version: 2,
      isSelfOcr: false,
      bgMode: 0,
      pages: pages.map((blocks, page) => {
        // Thumbnails belong to pages by position, so `thumbnails` needs an entry for each page.
        const picture = files.image(thumbnails[page] ?? '')
        return {
          id: page + 1,
          name: String(time + page),
          mThumbnailPath: picture,
          src: { 'thumbnail.jpeg': picture },
          nimbleStarInfoList: follow && !page ? [mark(follow, 1, time, true)] : [],
          blocks: blocks.map((block, i) => ({
            name: `block${page}${i}`,
            extendType: 0,
            specialType: 0,
            ...block(files, page * 100 + i + 1),
          })),
        }
      }),
    }),
  }
}

/**
 * Returns a new tree in which each node whose text equals a handwritten one shows the picture
 * instead. The match is on the exact text, so changing it in the map alone would leave the node
 * typed.
 */
function withHandwriting({ data, children }: MindNode): MindNode {
  const written = HANDWRITTEN_NODES.find(({ text }) => text === data.text)
  const bitmap = written && asset(written.file).toString('base64')
  // The text moves to `_oldText`, as `text` must be empty beside the ink. The picture is shown at
  // half its pixels: 600 by 128 becomes 300 by 64. For other nodes this is undefined, and
  // spreading it adds nothing.
  const ink = written && {
    text: '',
    _showType: 0,
    _oldText: data.text,
    _bmpBase64: bitmap,
    image: `data:image/png;base64,${bitmap}`,
    imageSize: { width: written.width / 2, height: written.height / 2, custom: false },
  }
  return { data: { ...data, ...ink }, children: children.map(withHandwriting) }
}

/**
 * The summary joins the branches next to the root: the `chapter` map gives 水、石墩、木拱、守桥人.
 */
export const mindNote = (map: keyof typeof MIND_MAPS, image: string): PageNote => ({
  type: NOTE_TYPE.MIND,
  summary: mindTree(MIND_MAPS[map])
    .children.map(({ data }) => data.text)
    .join('、'),
  content: (files) => ({
    source: 'jmq_pc',
    version: 1,
    src: {
      'mind_map.json': files.json('mind_map.json', withHandwriting(mindTree(MIND_MAPS[map]))),
      'thumbnail.jpeg': files.image(image),
    },
  }),
})
