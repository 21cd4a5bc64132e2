export const STEP_RANGES = {
  字号: { min: 12, max: 30, step: 1 },
  行高: { min: 1, max: 2.5, step: 0.1 },
  段落间距: { min: 0, max: 2, step: 0.1 },
  首行缩进: { min: 0, max: 2, step: 1 },
} as const

export type StepCategory = keyof typeof STEP_RANGES

/** The value that a typed text stands for, within its range; nothing for a text that is no number. */
export function typedValue(category: StepCategory, text: string): number | undefined {
  // an input method may write full-width figures
  const figures = text.normalize('NFKC').replace('。', '.').trim()
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(figures) ? inRange(category, Number(figures)) : undefined
}

/** One step up or down, without the errors of binary fractions. */
export function steppedValue(category: StepCategory, value: number, direction: 1 | -1): number {
  const { step } = STEP_RANGES[category]
  const scale = 10 ** Math.max(decimals(value), decimals(step))
  return inRange(category, (Math.round(value * scale) + direction * Math.round(step * scale)) / scale)
}

function inRange(category: StepCategory, value: number): number {
  const { min, max } = STEP_RANGES[category]
  return Math.min(max, Math.max(min, category === '首行缩进' ? Math.trunc(value) : value))
}

const decimals = (value: number): number => String(value).split('.')[1]?.length ?? 0
