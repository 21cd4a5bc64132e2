import { AlignmentType, type ILevelsOptions, LevelFormat, type NumberingDefinition } from 'docx'
import type { ListKind } from './word_json.ts'

const LEVELS = 8
const COLOR = '4169E1'

/** The lists of one document. Each numbered item shows the number it has in the note, wherever its list is broken off. */
export class ListNumbering {
  readonly definitions: NumberingDefinition[] = [
    { reference: 'bullet', levels: levels((level) => BULLETS[level % BULLETS.length] ?? {}) },
    { reference: 'undoTask', levels: levels(() => ({ format: LevelFormat.BULLET, text: '▢' })) },
    { reference: 'doTask', levels: levels(() => ({ format: LevelFormat.BULLET, text: '▣' })) },
  ]
  /** The last number of each level in the latest definition. */
  private counts: number[] = []

  /** `level` counts from 1; what lies deeper than the format allows is drawn at the last level. */
  place(list: ListKind, level: number, number = 1): { reference: string; level: number } {
    const place = Math.min(Math.max(level - 1, 0), LEVELS - 1)
    if (list !== 'number') return { reference: list, level: place }
    const isFirst = this.definitions.length === FIXED
    if (isFirst || number !== (this.counts[place] ?? 0) + 1) {
      const start = (at: number) => (at === place ? { start: number } : {})
      this.definitions.push({
        reference: `numbering-${this.definitions.length - FIXED + 1}`,
        levels: levels((at) => ({ ...NUMBERS[at % NUMBERS.length], text: `%${at + 1}.`, ...start(at) })),
      })
      this.counts = []
    }
    // the word processor starts deeper levels anew after each item
    this.counts = [...this.counts.slice(0, place), number]
    return { reference: `numbering-${this.definitions.length - FIXED}`, level: place }
  }
}

const FIXED = 3

type Level = Pick<ILevelsOptions, 'format' | 'text' | 'start'> & { readonly size?: number }

/** Sizes in half points. */
const BULLETS: readonly Level[] = [
  { format: LevelFormat.BULLET, text: '●', size: 15 },
  { format: LevelFormat.BULLET, text: '○', size: 10 },
  { format: LevelFormat.BULLET, text: '▪', size: 24 },
]
const NUMBERS: readonly Level[] = [
  { format: LevelFormat.DECIMAL, size: 22 },
  { format: LevelFormat.LOWER_LETTER, size: 22 },
  { format: LevelFormat.LOWER_ROMAN, size: 22 },
]

const levels = (levelAt: (level: number) => Level): ILevelsOptions[] =>
  Array.from({ length: LEVELS }, (_, level) => {
    const { size, ...options } = levelAt(level)
    return {
      level,
      alignment: AlignmentType.LEFT,
      ...options,
      style: {
        run: { color: COLOR, font: '黑体', ...(size && { size }) },
        paragraph: { indent: { left: `${level + 0.5}cm`, hanging: '0.5cm' } },
      },
    }
  })
