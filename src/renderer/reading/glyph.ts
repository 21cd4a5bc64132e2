const PATHS = {
  minus: 'M3 8h10',
  plus: 'M8 3v10M3 8h10',
  'chevron-down': 'M4.5 6.5L8 10l3.5-3.5',
  'chevron-left': 'M9.5 4.5L6 8l3.5 3.5',
  'chevron-right': 'M6.5 4.5L10 8l-3.5 3.5',
  'page-single': 'M4 2.5h8v11H4zM6.3 6h3.4M6.3 8.5h3.4',
  'page-double': 'M1.5 3h13v10h-13zM8 3v10M3.7 6h2M10.3 6h2M3.7 8.5h2M10.3 8.5h2',
  'page-scroll': 'M4 1.5v5h8v-5M4 14.5v-5h8v5M6.3 4h3.4M6.3 12h3.4',
} as const

export type GlyphName = keyof typeof PATHS

const SVG = 'http://www.w3.org/2000/svg'

export function glyph(name: GlyphName, size = 16): SVGElement {
  const svg = document.createElementNS(SVG, 'svg')
  const path = document.createElementNS(SVG, 'path')
  const attributes = { width: size, height: size, viewBox: '0 0 16 16', fill: 'none', 'aria-hidden': true }
  for (const [key, value] of Object.entries(attributes)) svg.setAttribute(key, String(value))
  const line = { d: PATHS[name], stroke: 'currentColor', 'stroke-width': 1.25 * Math.min(1, 16 / size) }
  for (const [key, value] of Object.entries(line)) path.setAttribute(key, String(value))
  path.setAttribute('stroke-linecap', 'round')
  path.setAttribute('stroke-linejoin', 'round')
  svg.append(path)
  return svg
}

/** A button that shows only a drawing. */
export function glyphButton(name: GlyphName, label: string, className = ''): HTMLButtonElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.className = `reading-button ${className}`.trim()
  button.ariaLabel = label
  button.append(glyph(name, className.includes('is-large') ? 20 : 14))
  return button
}
