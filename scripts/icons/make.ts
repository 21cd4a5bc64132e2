/**
 * Draws the icon table of the pages: `npm i --no-save @tabler/icons@3.57.0`, then `npx node scripts/icons/make.ts`.
 * The open set is needed for this only, so it is no dependency of the project.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { DRAWINGS, GLYPHS, PICTURES } from './drawings.ts'
import { type Drawing, OPEN_SET } from './pen.ts'

const folder = resolve(import.meta.dirname, '../../src/renderer/icons')
const head = `/*!
 * Many of these drawings come from Tabler Icons, Copyright (c) 2020-2026 Paweł Kuna, MIT License: see
 * LICENSE-tabler-icons.
 */

// Drawn by scripts/icons/make.ts; change the drawings there.

`

const GLYPH_RULES = `/* Drawn by scripts/icons/make.ts; change the drawings there. */

.iconfont {
  display: inline-flex;
  font-style: normal;
  line-height: 1;
}
.iconfont::before {
  width: 1em;
  height: 1em;
  background: currentColor;
  mask: var(--glyph) center / contain no-repeat;
  content: '';
}
`

if (!existsSync(OPEN_SET)) throw new Error('The open icon set is missing: npm i --no-save @tabler/icons@3.57.0')

const rows = Object.entries(DRAWINGS).map(([name, drawing]) => `  ${name}:\n    '${markup(drawing)}',\n`)
write('icon_table.ts', `${head}export const ICON_TABLE = {\n${rows.join('')}} as const\n`)

const glyphs = Object.entries(GLYPHS).map(
  ([name, drawing]) => `.${name} {\n  --glyph: url("${dataUri(drawing)}");\n}\n`,
)
write('glyphs.css', `${GLYPH_RULES}\n${glyphs.join('')}`)

const symbols = Object.entries(GLYPHS).map(
  ([name, { viewBox, shapes }]) =>
    `  '<symbol id="${name}" viewBox="${viewBox}" fill="none">${shapes.replaceAll('"black"', '"currentColor"')}</symbol>',\n`,
)
write('glyph_symbols.ts', `${head}export const GLYPH_SYMBOLS = [\n${symbols.join('')}].join('')\n`)

for (const [name, drawing] of Object.entries(PICTURES)) write(`pictures/${name}.svg`, `${markup(drawing)}\n`)

write('LICENSE-tabler-icons', readFileSync(join(OPEN_SET, 'LICENSE'), 'utf8'))

function markup({ width, height, viewBox, shapes }: Drawing): string {
  return `<svg width="${width}" height="${height}" viewBox="${viewBox}" fill="none" xmlns="http://www.w3.org/2000/svg">${shapes}</svg>`
}

function dataUri(drawing: Drawing): string {
  const text = markup(drawing).replaceAll('"', "'")
  return `data:image/svg+xml,${text.replaceAll('#', '%23').replaceAll('<', '%3C').replaceAll('>', '%3E')}`
}

function write(name: string, text: string): void {
  const file = join(folder, name)
  mkdirSync(resolve(file, '..'), { recursive: true })
  writeFileSync(file, text)
}
