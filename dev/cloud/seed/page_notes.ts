/*
 * Builds the list of sample page notes: names, folders and ages are given here, and the rest is
 * spread in from the builders of note_contents.ts. `seedSampleAccount` walks the list, calls
 * `content` with a `NoteFiles` and the creation time, stores the files and then creates the note.
 * Other seeding steps find some of these notes by name, so names and folders are shared keys and
 * not just display text.
 */
import { PAGE_TEXTS } from './material/handwriting.ts'
import {
  audioBlock,
  complexNote,
  mindBlock,
  mindNote,
  mixtureNote,
  pictureBlock,
  recordNote,
  textBlock,
  titleBlock,
  writingBlock,
  type PageNote,
} from './note_contents.ts'

/**
 * Both are in minutes, the unit of `ago`, while the `DAY` of sample_account.ts is in milliseconds.
 * `3 * DAY + HOUR` is 4,380 minutes.
 */
const [HOUR, DAY] = [60, 24 * 60]

/** The sample notes of every kind that the notebook writes, and the mind maps. */
export const samplePageNotes = (): readonly (PageNote & {
  /**
   * `linkReadingNotes`, `seedCalendar` and `seedSampleChats` look up some notes by their exact
   * names; after a rename made here alone they leave out the link without an error.
   */
  name: string
  /**
   * Has to be a folder name from `FOLDERS` in sample_account.ts: with another one the note lands
   * in directory '0' but still carries this name.
   */
  folder: string
  /**
   * Minutes between the last change of the note and the time of seeding, before `inDaytime`
   * adjusts it: `4 * HOUR + 20` is 260, so four hours and twenty minutes.
   */
  ago: number
  isTop?: boolean
})[] => [
  {
    name: '周三编前会',
    folder: '会议',
    ago: 4 * HOUR + 20,
    ...recordNote(
      'meeting',
      'meeting_sheet.png',
      '先过四月的进度。印厂那边的纸还没到，封面要往后推两天。',
      '<h2>结论</h2><ol data-mce-type="orderList" start="1"><li>封面推后两天，老周今天通知发行。</li><li>廊桥第一章从守桥人扫地写起，周五前再看一稿。</li><li>书名放两个星期，下周三再定。</li></ol><h2>谁做什么</h2><p>老周：打电话给发行，跟印厂要纸。小满：重写开头。摄影师十六号进山。</p>',
      [
        [
          0,
          '编辑会',
          {
            四月的进度: '- 两本已经下厂，第三本还在等纸\n- 印厂的纸没到，**封面推后两天**',
            要做的事: '- [ ] 老周散会后打电话给发行',
          },
        ],
        [
          20,
          '编辑会',
          {
            廊桥第一章: '不从年代写起，从人写起：守桥人每天早上先扫桥上的地。',
            拍照: '1. 摄影师十六号进山\n2. 有雨正好，雨天的木头颜色深',
          },
        ],
      ],
    ),
  },
  {
    name: '老木匠谈木拱',
    folder: '廊桥',
    ago: 3 * DAY + HOUR,
    ...recordNote(
      'carpenter',
      'carpenter_sheet.png',
      '编木的时候不用一根钉子，全靠一根压住另一根。',
      '<h2>要点</h2><p>钉子会锈，木头就烂；编木靠互相压住。坏了一根，先顶起桥屋再换。</p><p>尺寸都刻在一根竹竿上，师傅传下来的。</p><p data-mce-type="quoteList" data-level="0" style="--quote-level: 0;">桥不怕老，怕没人走。</p>',
    ),
  },
  {
    name: '读《考工记》札记',
    folder: '古籍',
    ago: DAY - 2 * HOUR,
    isTop: true,
    ...complexNote(
      '天有时，地有气，材有美，工有巧。四样缺了一样都不行。',
      ['kaogong_thumb.jpg', 'kaogong_2_thumb.jpg'],
      [
        [titleBlock('kaogong_title.png', '读《考工记》札记'), writingBlock('kaogong_1.png')],
        [writingBlock('kaogong_2.png'), textBlock('轮人为轮，斩三材必以其时。三材既具，巧者和之。\n——《考工记·轮人》')],
      ],
      '四样缺了一样都不行',
    ),
  },
  {
    name: '桥屋的样子',
    folder: '廊桥',
    ago: 8 * DAY,
    ...complexNote(
      '九开间，中间起一重檐。雨天桥上比桥下热闹。',
      ['bridge_thumb.jpg', 'bridge_2_thumb.jpg'],
      [
        [
          titleBlock('bridge_title.png', '桥屋的样子'),
          pictureBlock('covered_bridge.jpg', 'bridge_ink.png'),
          writingBlock('bridge_1.png'),
        ],
        [mindBlock('chapter', 'mind_chapter.png'), audioBlock('carpenter')],
      ],
    ),
  },
  {
    name: '五月想读的书',
    folder: '读书',
    ago: 11 * DAY,
    ...complexNote(
      '先把案头这三本读完，再开新的。',
      ['books_thumb.jpg'],
      [[titleBlock('books_title.png', '五月想读的书'), writingBlock('books_1.png')]],
    ),
  },
  {
    name: '封面纸样对比',
    folder: '廊桥',
    ago: DAY + 90,
    ...mixtureNote(
      '第二种偏黄，印出来像旧的；第四种最白，可是太滑，留不住铅笔。',
      [
        {
          text: PAGE_TEXTS.paper,
          tiles: ['paper_hw_0.png'],
          thumbnail: 'paper_thumb.jpg',
          follow: '乙落笔沙沙的',
        },
        {
          text: `
![image]({"name":"paper_samples.jpg","width":1240,"height":480})
同一支 2B 铅笔，同一个人画的。`,
          tiles: [],
          thumbnail: 'paper_samples.jpg',
        },
      ],
      'paper',
    ),
  },
  {
    name: '三校记录',
    folder: '审稿',
    ago: 5 * DAY + 3 * HOUR,
    ...mixtureNote('三校比二校多出十一处，大半在图注里。', [
      {
        text: PAGE_TEXTS.proof,
        tiles: ['proof_hw_0.png'],
        bgMode: 4,
        thumbnail: 'proof_thumb.jpg',
      },
    ]),
  },
  { name: '第三章结构', folder: '廊桥', ago: 2 * DAY + 5 * HOUR, ...mindNote('chapter', 'mind_chapter.png') },
  { name: '全书六章', folder: '选题', ago: 10 * DAY, ...mindNote('book', 'mind_book.png') },
]
