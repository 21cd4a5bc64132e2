import type { EditorStylePreset } from '../state/editor_styles.ts'

export type SliderKey = Exclude<keyof EditorStylePreset, 'JmqSetFontFamily' | 'JmqHeaderColor'>

interface Slider {
  readonly label: string
  readonly key: SliderKey
  readonly min: number
  readonly max: number
  readonly step: number
}

const SIZE = { min: 12, max: 30, step: 2 }

/** What can be tuned of a style, in the order of the panel. */
export const STYLE_SLIDERS: readonly Slider[] = [
  { label: '正文', key: 'JmqPFontSize', ...SIZE },
  { label: 'H1', key: 'JmqH1FontSize', ...SIZE },
  { label: 'H2', key: 'JmqH2FontSize', ...SIZE },
  { label: 'H3', key: 'JmqH3FontSize', ...SIZE },
  { label: '行距', key: 'JmqLineheight', min: 10, max: 28, step: 2 },
  { label: '段距', key: 'JmqMarginNum', min: 0, max: 18, step: 2 },
  { label: '行宽', key: 'JmqLinewidth', min: 0, max: 1, step: 1 },
  { label: '缩进', key: 'JmqTextindent', min: 0, max: 2, step: 2 },
]

const isInTenths = (key: SliderKey): boolean => key === 'JmqLineheight' || key === 'JmqMarginNum'

/** Where the handle stands for a stored value. */
export function sliderPosition(key: SliderKey, value: string | number): number {
  if (key === 'JmqLinewidth') return value === '宽' ? 1 : 0
  return isInTenths(key) ? Math.round(Number(value) * 10) : Number(value)
}

/** What is stored for a place of the handle. */
export function sliderValue(key: SliderKey, position: number): string | number {
  if (key === 'JmqLinewidth') return position ? '宽' : '窄'
  return isInTenths(key) ? position / 10 : position
}

/** The slider's label. */
export function sliderText(key: SliderKey, position: number): string {
  if (key === 'JmqLinewidth') return position ? '宽' : '窄'
  if (key === 'JmqTextindent') return position ? '有' : '无'
  return isInTenths(key) && position ? (position / 10).toFixed(1) : String(position)
}
