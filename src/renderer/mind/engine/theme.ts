/**
 * Describes how each level of a map looks, offers two ready themes and turns a theme into CSS
 * rules. The styles build on one another by spreading: a plain base serves the default theme
 * directly and the colour theme through two steps in between. Measuring and the CSS take their
 * font from the same function, so texts are wrapped for the font they are drawn in. TextMeasure
 * caches by style object, so a style must be replaced rather than changed in place.
 */
export interface LevelStyle {
  /** The distance from the parent, and between siblings. */
  readonly marginX: number
  readonly marginY: number
  readonly fillColor: string
  readonly fontFamily: string
  readonly color: string
  readonly fontSize: number
  readonly fontWeight: string
  readonly borderColor: string
  readonly borderWidth: number
  readonly borderRadius: number
  readonly paddingX: number
  readonly imagePaddingX: number
  readonly paddingY: number
}

export type Level = 'root' | 'second' | 'node'

export interface Theme extends Readonly<Record<Level, LevelStyle>> {
  readonly imgMaxWidth: number
  readonly imgMaxHeight: number
  readonly lineWidth: number
  readonly lineColor: string
  readonly backgroundColor: string
  /** What the page shows in place of a colour, so that the map follows day and night. Pictures keep the colour. */
  readonly tokens: Readonly<Record<string, string>>
}

export const LINE_HEIGHT = 1.2

/**
 * The base of both themes: a value changed here reaches every level that does not override it. The
 * font size of 35, for one, holds for all levels of both.
 */
const PLAIN: LevelStyle = {
  marginX: 100,
  marginY: 40,
  fillColor: 'transparent',
  fontFamily: '微软雅黑, Microsoft YaHei',
  color: '#6a6d6c',
  fontSize: 35,
  fontWeight: 'normal',
  borderColor: '#000000',
  borderWidth: 1,
  borderRadius: 5,
  paddingX: 10,
  imagePaddingX: 50,
  paddingY: 10,
}

export const DEFAULT_THEME: Theme = {
  imgMaxWidth: 200,
  imgMaxHeight: 100,
  lineWidth: 2,
  lineColor: '#000000',
  backgroundColor: '#fafafa',
  tokens: {},
  root: { ...PLAIN, fillColor: '#000000', color: '#fff', borderColor: 'transparent', borderWidth: 0 },
  second: { ...PLAIN, marginX: 105, marginY: 60, fillColor: '#fff', color: '#000000' },
  node: PLAIN,
}

/**
 * These strings are also the keys of the tokens below, and the lookup is exact: the same colour in
 * another spelling, such as '#fff' for '#ffffff', would not follow day and night.
 */
const [PAPER, INK_1, INK_2, INK_4] = ['#ffffff', '#1f232a', '#41454d', '#969aa1'] as const
const KAI = { ...PLAIN, fontFamily: "'LXGW WenKai', 'Kaiti SC', KaiTi, sans-serif", imagePaddingX: 18 }
const BOXED = { ...KAI, fontWeight: '600', borderColor: INK_2, borderWidth: 2 }

const COLOR_THEME: Theme = {
  ...DEFAULT_THEME,
  imgMaxWidth: 460,
  imgMaxHeight: 200,
  lineColor: INK_4,
  backgroundColor: PAPER,
  tokens: { [PAPER]: 'var(--paper)', [INK_1]: 'var(--ink-1)', [INK_2]: 'var(--ink-2)', [INK_4]: 'var(--ink-4)' },
  root: { ...BOXED, fillColor: INK_2, color: PAPER, paddingX: 18, paddingY: 21 },
  second: { ...BOXED, marginX: 170, marginY: 68, fillColor: PAPER, color: INK_1, paddingY: 12 },
  node: { ...KAI, marginY: 32, color: INK_2, borderColor: 'transparent', borderWidth: 0, paddingX: 0, paddingY: 7 },
}

/**
 * Any name but 'color', and no name at all, gives the default theme.
 */
export const themeNamed = (name: string | undefined): Theme => (name === 'color' ? COLOR_THEME : DEFAULT_THEME)

export const fontOf = (style: LevelStyle): string => `${style.fontWeight} ${style.fontSize}px ${style.fontFamily}`

/** The rules that give the drawing and the edit box the theme's colours and fonts. */
export function themeCss(theme: Theme): string {
  // A colour without a token, such as 'transparent', is written as it is; the default theme has no
  // tokens, so there this holds for all.
  const shown = (color: string) => theme.tokens[color] ?? color
  const levels = (['root', 'second', 'node'] as const).map((level) => {
    const style = theme[level]
    // The edit box needs an opaque ground, or the drawing beneath would show through. In the
    // colour theme, level 'node' has a transparent fill, so its box takes '#ffffff', written as
    // var(--paper), while the shape itself stays transparent.
    const ground = style.fillColor === 'transparent' ? theme.backgroundColor : style.fillColor
    return `
      .qtx-level-${level} > .qtx-shape {
        fill: ${shown(style.fillColor)}; stroke: ${shown(style.borderColor)}; stroke-width: ${style.borderWidth}
      }
      .qtx-level-${level} .qtx-text { fill: ${shown(style.color)}; font: ${fontOf(style)} }
      .qtx-node-edit-wrap.qtx-level-${level} { color: ${shown(style.color)}; background: ${shown(ground)} }`
  })
  return `${levels.join('')}
    .qtx-lines { stroke: ${shown(theme.lineColor)}; stroke-width: ${theme.lineWidth} }
    .qtx-sketch { fill: ${shown(theme.node.color)} }`
}
