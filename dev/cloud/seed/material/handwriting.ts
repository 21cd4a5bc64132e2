/*
 * Holds the handwritten pictures as plain data: for each PNG its size, where the lines start, the
 * letter size, the text, and sometimes strokes or a paper colour. Entries spread a layout preset
 * first and then override single fields, so the order of the properties matters. The pictures for
 * the mind maps take text, file name and size from `HANDWRITTEN_NODES`. `drawHandwriting` writes
 * one file per entry, so two entries with the same `file` would overwrite each other.
 */
import { HANDWRITTEN_NODES } from './mind_maps.ts'

/** What stands on the sample notes' handwritten pages; `pictures.ts` draws them. */
export interface HandwrittenPage {
  readonly file: string
  readonly width: number
  readonly height: number
  /** Where the writing begins, and the height of a row. */
  readonly left: number
  /**
   * The first baseline lies one `size` below `top`, and each further one a `row` lower: with top
   * 18, size 62 and row 110 they are at 80, 190, 300.
   */
  readonly top: number
  readonly row: number
  readonly size: number
  readonly lines: readonly string[]
  /** What is drawn beside the words, as an SVG path. */
  readonly sketch?: string
  /** Paper behind the ink; the notebook's own layers are transparent. */
  readonly paper?: string
}

/** The typed half of the mixture notes' pages, in the dialect of their text layer. */
export const PAGE_TEXTS = {
  paper: `# 封面纸样对比

印厂寄来四种，编号甲乙丙丁，都是 90 克。
先看颜色，再看**能不能落铅笔**。

- 第二种偏黄，印出来像旧的
- 第四种最白，可是太滑，留不住铅笔`,
  proof: `# 三校记录

三校比二校多出十一处，大半在图注里。

- [x] 图注里的“左”“右”对一遍
- [ ] 目录页码重排`,
} as const

/** Four sheets of paper with pencil strokes; the second one is chosen. */
const sheets = [9, 9, 6, 3].map((strokes, place) => {
  // Sheets begin at 480, 890, 1300 and 1710. Each is about 285 wide, and its outline ends a few
  // pixels off its start, like one drawn by hand.
  const left = 480 + place * 410
  // Strokes stand 21 apart, so nine of them end at 50 + 168 + 52 = 270, still inside the sheet.
  const hatching = Array.from({ length: strokes }, (_, at) => `M${left + 50 + at * 21} ${960 + (at % 3) * 5}l52 -168`)
  return `M${left} 652l285 ${place % 2 ? 9 : -7}l-4 386l-287 ${place % 2 ? -4 : 6}l9 -396${hatching.join('')}`
})
/**
 * These are absolute coordinates around the sheet that begins at 890, so moving `sheets` means
 * moving this loop and its arrow too.
 */
const choice =
  'M1030 610c-190 20 -230 190 -205 330c30 170 380 190 440 20c50 -170 -20 -350 -260 -352M1040 1082c10 60 40 90 96 112m-34 -38l36 40l-48 8'

/**
 * `block` has no height: an entry takes it from `lines()` or states its own.
 */
const block = { width: 1404, left: 110, top: 18, row: 110, size: 62 }
const title = { width: 1404, height: 170, left: 110, top: 26, row: 110, size: 84 }
const tile = { width: 2560, height: 2560, left: 470, top: 300, row: 150, size: 98 }
const sheet = { width: 1404, height: 1872, left: 120, top: 130, row: 110, size: 60, paper: '#fffefa' }
/**
 * The 110 repeats the row of `block`, so an entry with another row must give its own height. Ten
 * lines make 1130, which leaves 60 pixels below the last baseline at 1070.
 */
const lines = (...text: string[]) => ({ lines: text, height: text.length * 110 + 30 })

/**
 * An empty string still counts as a row and so leaves a gap. The node pictures have a single line,
 * which is why their row can be 0.
 */
export const HANDWRITTEN_PAGES: readonly HandwrittenPage[] = [
  ...HANDWRITTEN_NODES.map(({ text, ...picture }) => ({
    ...picture,
    left: 8,
    top: 0,
    row: 0,
    size: 94,
    lines: [text],
  })),
  { ...title, file: 'kaogong_title.png', lines: ['读《考工记》札记'] },
  {
    ...block,
    file: 'kaogong_1.png',
    ...lines(
      '天有时，地有气，材有美，工有巧。',
      '合此四者，然后可以为良。',
      '',
      '四样缺了一样都不行。做书也是：',
      '时候不到，稿子硬催出来是生的；',
      '纸不对，字再好也显不出来。',
      '',
      '“审曲面势，以饬五材”——先看木头',
      '自己往哪边弯，再决定拿它做什么。',
      '老木匠也说过差不多的话。',
    ),
  },
  {
    ...block,
    file: 'kaogong_2.png',
    ...lines(
      '轮人为轮，斩三材必以其时。',
      '三材：毂、辐、牙。',
      '',
      '桥上的编木没有轮子那么讲究，',
      '可是“以其时”这三个字一样要紧：',
      '秋分以后砍的杉木，三十年不蛀。',
      '',
      '→ 问老木匠：今年哪天上山？',
    ),
  },
  { ...title, file: 'bridge_title.png', lines: ['桥屋的样子'] },
  {
    ...block,
    file: 'bridge_1.png',
    ...lines(
      '九开间，中间起一重檐。',
      '两边是通长的板凳，磨得发亮。',
      '雨天桥上比桥下热闹：卖豆腐的、',
      '躲雨的、下棋的，都不急着走。',
      '神龛朝上游，供的是谁没人说得清。',
    ),
  },
  {
    ...block,
    file: 'bridge_ink.png',
    width: 1600,
    height: 1000,
    left: 720,
    top: 70,
    size: 70,
    lines: ['↓ 重檐，底下是神龛'],
  },
  {
    ...block,
    file: 'minutes_ink.png',
    width: 1600,
    height: 200,
    left: 720,
    top: 70,
    size: 70,
    lines: ['← 发给小满看一遍'],
  },
  { ...title, file: 'books_title.png', lines: ['五月想读的书'] },
  {
    ...block,
    file: 'books_1.png',
    ...lines(
      '先把案头这三本读完，再开新的。',
      '',
      '1  陶庵梦忆  （重读，只读写灯的几篇）',
      '2  徐霞客游记  浙游日记',
      '3  茶经',
      '',
      '想买没买：木拱桥测绘图集，太贵，',
      '先去图书馆看看有没有。',
    ),
  },
  {
    ...tile,
    file: 'paper_hw_0.png',
    top: 1100,
    row: 135,
    size: 92,
    lines: [
      '太黄          就要这种旧  太滑',
      '',
      '铅笔 2B，同一个人，同样的力气。',
      '乙落笔沙沙的，橡皮擦过也不起毛。',
      '问印厂：乙有没有 80 克的？',
    ],
    sketch: [...sheets, choice].join(''),
  },
  {
    ...tile,
    file: 'proof_hw_0.png',
    top: 700,
    lines: ['第 3 章  “拱”错成“供”，两处', '第 5 章  图 12 和图 13 对调', '页码从 97 起全错一页！'],
  },
  {
    ...block,
    file: 'book_page.png',
    height: 1989,
    left: 660,
    top: 225,
    size: 56,
    lines: ['这里怎么卡住的？'],
    sketch:
      'M690 560c-60 -20 -100 30 -70 75c30 40 110 20 105 -35c-3 -25 -25 -38 -45 -40M720 550c30 -60 50 -150 70 -240',
  },
  {
    ...block,
    file: 'book_extract.png',
    width: 720,
    height: 210,
    left: 12,
    top: 12,
    row: 98,
    lines: ['和老木匠说的一样，', '可以放进第三章。'],
  },
  {
    ...sheet,
    file: 'meeting_sheet.png',
    lines: [
      '周三编前会',
      '',
      '· 四月：两本下厂，一本等纸',
      '· 封面推后两天 —— 告诉发行',
      '· 廊桥：第一章周五前',
      '',
      '摄影师：十六号进山',
      '    带雨衣！',
      '',
      '小满的书名再放两周',
      '？谁去谈图集的授权',
    ],
  },
  {
    ...sheet,
    file: 'carpenter_sheet.png',
    lines: [
      '木拱，不用钉子',
      '',
      '一根压住另一根',
      '再被第三根压住',
      '',
      '三节苗  五节苗',
      '牛头 —— 横着的那根',
      '',
      '“拆桥比搭桥难。”',
    ],
  },
]
