import type { ReaderStyle, ReaderTheme } from './types.ts'

/** The variables of the renderer's style sheet. */
export const STYLE_VARIABLES = {
  fontFamily: '--renderer-font-family',
  fontSize: '--renderer-font-size',
  fontSpace: '--renderer-font-space',
  paragraphSpace: '--renderer-paragraph-space',
  lineHeight: '--renderer-content-line-height',
  pageSpace: '--renderer-page-space',
} as const

const PAPER_COLOUR = 'color-mix(in srgb, var(--marker) 35%, var(--paper))'

/** All colours are the program's own, which follow the colour scheme. */
export function applyTheme({ style }: HTMLElement, theme: ReaderTheme): void {
  style.colorScheme = theme === 'dark' ? 'dark' : 'light'
  const values = {
    theme,
    background: theme === 'paper' ? PAPER_COLOUR : 'var(--paper)',
    color: 'var(--ink-1)',
    progress: 'var(--press)',
    'progress-bar': 'var(--accent)',
    'progress-handle': 'var(--accent)',
  }
  for (const [name, value] of Object.entries(values)) style.setProperty(`--renderer-${name}`, value)
}

/** Takes back what themes and settings have set; other inline styles of the page stay. */
export function clearStyle({ style }: HTMLElement): void {
  for (const name of [...style].filter((one) => one.startsWith('--renderer-'))) style.removeProperty(name)
  style.removeProperty('color-scheme')
}

const MARGINS: Readonly<Record<string, string>> = { 0: '0 40px', 1: '0 50px', 2: '0 60px' }

/** The settings as values of the style sheet. Empty ones stay as they are. */
export function toStyleValues(fontSize: string | number, style: ReaderStyle): ReaderStyle {
  const values = { ...style }
  if (style.fontSize) values.fontSize = `${style.fontSize}px`
  for (const name of ['fontSpace', 'paragraphSpace'] as const) {
    const parts = style[name]
    if (parts) values[name] = `${Number((Number(fontSize) * Number(parts)).toFixed(4))}px`
  }
  if (style.pageSpace) values.pageSpace = MARGINS[style.pageSpace] ?? ''
  return values
}
