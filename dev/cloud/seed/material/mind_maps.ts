/** A node with its children: only the text, or the text and what hangs on it. */
type Branch = string | readonly [string, ...Branch[]]

export interface MindNode {
  readonly data: { readonly text: string; readonly uid: string } & Readonly<Record<string, unknown>>
  readonly children: readonly MindNode[]
}

export const MIND_MAPS = {
  chapter: [
    '第三章 水上的屋子',
    ['水', '发大水那年，桥漂了三里', ['为什么总修在弯里', '水慢', '石头硬']],
    ['石墩', '迎水的一面是尖的', '石匠的记号：一条鱼'],
    ['木拱', '三节苗', '五节苗', ['牛头', '两套拱在这里咬住']],
    ['守桥人', '早上扫地', '晚上点灯', '“桥不怕老，怕没人走。”'],
  ],
  book: [
    '廊桥（书名待定）',
    ['一  扫地的人', '守桥人的一天'],
    ['二  上山', '选木头', '秋分以后才砍'],
    ['三  水上的屋子', '石墩', '木拱'],
    ['四  桥上', '躲雨', '下棋', '卖豆腐'],
    ['五  拆与搭', '老木匠的竹竿'],
    ['六  走过去', '后来的人'],
  ],
} as const satisfies Record<string, Branch>

/** The nodes that were written with the pen; `handwriting.ts` has a picture for each. */
export const HANDWRITTEN_NODES = ['守桥人的一天', '秋分以后才砍', '老木匠的竹竿'].map((text, index) => ({
  text,
  file: `mind_node_${index}.png`,
  width: 600,
  height: 128,
}))

/** The tree as the mind map page stores it. */
export function mindTree(branch: Branch, path = 'n'): MindNode {
  const [text, children] = typeof branch === 'string' ? [branch, []] : [branch[0], branch.slice(1) as Branch[]]
  return {
    data: { text, uid: path, expand: true, isActive: false, image: '', _showType: 1, _oldText: '' },
    children: children.map((child, i) => mindTree(child, `${path}-${i}`)),
  }
}
