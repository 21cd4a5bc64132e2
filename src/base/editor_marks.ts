/** Positions of the editor's preference sliders, each with the text shown and stored. */
type EditorMarks = Readonly<Record<number, string>>

export const MceStyleWidth = [
  { value: '窄', label: '窄' },
  { value: '宽', label: '宽' },
] as const

export const MceStyleList = [
  {
    value: '2',
    label: '雅致风格',
    icon: 'icon-yazhi',
    description: '字体使用霞鹜文楷，文艺留白，适合创意写作',
  },
  {
    value: '1',
    label: '正式风格',
    icon: 'icon-zhengshi',
    description: '使用系统默认字体，简洁商务，适合工作文档',
  },
] as const

const tenths = (position: number) => (position / 10).toFixed(1)

export const TextMarks = marks(12, 30, String)
export const LineHeightMarks = marks(10, 28, tenths)
export const SpaceBetweenMarks = marks(0, 18, (position) => (position === 0 ? '0' : tenths(position)))
export const PLineWidthWidthMarks: EditorMarks = { 0: '窄', 1: '宽' }
export const PIndentMarks: EditorMarks = { 0: '无', 2: '有' }

/** The number that a position stands for; NaN where the slider has no mark. */
export function findEditorValue(marks: EditorMarks, position: number): number {
  return Number.parseFloat(marks[position] ?? '')
}

function marks(first: number, last: number, text: (position: number) => string): EditorMarks {
  const all: Record<number, string> = {}
  for (let position = first; position <= last; position += 2) all[position] = text(position)
  return all
}
