/** How text notes look, on the screen and on paper: the properties that their style sheet reads. */

/** What the user has chosen; the editor has a command for each. */
export interface EditorStyleMap {
  JmqH1FontSize: number | string
  JmqH2FontSize: number | string
  JmqH3FontSize: number | string
  JmqLineheight: number | string
  JmqLinewidth: '窄' | '宽' | (string & {})
  JmqMarginNum: number | string
  JmqPFontSize: number | string
  JmqSetFontFamily: string
  JmqTextindent: number | string
  JmqHeaderColor: string
}

const pixels = (value: string) => `${Number.parseFloat(value) || 0}px`
const COLUMN: Readonly<Record<string, string>> = { 窄: '560px', 宽: '684px' }
/** The name by which the settings know the font LXGW WenKai. */
export const WENKAI = '霞婺文楷'

export const EDITOR_STYLE_PROPERTIES: Readonly<
  Record<keyof EditorStyleMap, readonly [property: string, read: (value: string) => string]>
> = {
  JmqH1FontSize: ['--h1-fontsize', pixels],
  JmqH2FontSize: ['--h2-fontsize', pixels],
  JmqH3FontSize: ['--h3-fontsize', pixels],
  JmqPFontSize: ['--custom-font-size', pixels],
  JmqLineheight: ['--custom-line-height', String],
  JmqLinewidth: ['--max-width', (value) => COLUMN[value] ?? value],
  JmqMarginNum: ['--margin-num', String],
  JmqTextindent: ['--p-indent', (value) => `${Number.parseFloat(value) || 0}em`],
  // the ink of the day, which has a colour of its own by night
  JmqHeaderColor: ['--header-color', (value) => (value === '#1f232a' ? 'var(--ink-1)' : value)],
  // not every system has the fonts that a style names
  JmqSetFontFamily: ['--font-family', (value) => `${value.replace(WENKAI, 'LXGW WenKai')}, var(--sans)`],
}

/** The two styles as the user has changed them, and the one of notes that name none. Pages write it for the core. */
export interface EditorConfig {
  readonly official: Partial<EditorStyleMap>
  readonly elegant: Partial<EditorStyleMap>
  readonly chosen: 'official' | 'elegant'
}

export type Declarations = Readonly<Record<string, string>>

/** For texts that do not follow the user's styles. */
export const FIXED_SIZES: Declarations = {
  'line-height': '1.8',
  '--p-indent': '0em',
  '--h1-fontsize': '26px',
  '--h2-fontsize': '22px',
  '--h3-fontsize': '20px',
  '--custom-line-height': '1.8',
  '--custom-font-size': '16px',
  '--header-color': 'var(--ink-1)',
}

export const REPORT_STYLE: Declarations = {
  ...FIXED_SIZES,
  'font-size': '15px',
  '--list-line-height': '1.5',
  '--common-row-margin-top': '0',
  '--common-row-margin-bottom': '0',
  'font-family': `苹方-简, 微软雅黑, "PingFang SC", "Microsoft YaHei", SourceHanSansCN, var(--sans)`,
}

export const declarationsText = (style: Declarations, ending = ''): string =>
  Object.entries(style)
    .map(([property, value]) => `${property}: ${value}${ending};`)
    .join(' ')
