/**
 * The hand in which every icon is drawn: one line 1.25 px wide with round ends, on half pixels, without shading.
 * A chosen state is the same shape, filled. Colours stand on the shapes, since the theme gives them their meaning.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { pathBounds, placePath } from './path.ts'

export const OPEN_SET = resolve(import.meta.dirname, '../../node_modules/@tabler/icons')

export interface Drawing {
  readonly width: number
  readonly height: number
  readonly viewBox: string
  readonly shapes: string
}

/** Where a drawing of the open set goes: left, top and side of its square. */
export type Square = readonly [number, number, number]

export function icon(width: number, height: number, ...shapes: readonly string[]): Drawing {
  return { width, height, viewBox: `0 0 ${width} ${height}`, shapes: shapes.join('') }
}

export function scaled(width: number, height: number, viewBox: string, ...shapes: readonly string[]): Drawing {
  return { width, height, viewBox, shapes: shapes.join('') }
}

export function line(colour: string, path: string, opacity = 1, width = 1.25): string {
  const faint = opacity < 1 ? ` stroke-opacity="${opacity}"` : ''
  return `<path d="${path}" stroke="${colour}"${faint} stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
}

export function face(colour: string, path: string, opacity = 1): string {
  const faint = opacity < 1 ? ` fill-opacity="${opacity}"` : ''
  return `<path d="${path}" fill="${colour}"${faint}/>`
}

export function dot(colour: string, x: number, y: number, radius: number, opacity = 1): string {
  const faint = opacity < 1 ? ` fill-opacity="${opacity}"` : ''
  return `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}"${faint}/>`
}

export function group(opacity: number, ...shapes: readonly string[]): string {
  return `<g opacity="${opacity}">${shapes.join('')}</g>`
}

/** A line drawing of the open set, in its square. */
export function set(name: string, colour: string, square: Square, opacity = 1): string {
  return line(colour, fitted('outline', name, square), opacity)
}

/** The filled form of a drawing of the open set. */
export function full(name: string, colour: string, square: Square, opacity = 1): string {
  return face(colour, fitted('filled', name, square), opacity)
}

/** Scales a drawing so that the box around it is a whole number of pixels wide and begins on a half pixel. */
function fitted(form: 'outline' | 'filled', name: string, [left, top, side]: Square): string {
  const path = read(form, name)
  const box = pathBounds(path)
  const natural = side / 24
  const extent = Math.max(box.right - box.left, box.bottom - box.top)
  const scale = Math.max(1, Math.round(extent * natural)) / extent
  const edge = form === 'outline' ? 0.5 : 0
  const shift = (from: number, to: number, start: number) => {
    const middle = start + ((from + to) / 2) * natural
    const first = middle - ((to - from) / 2) * scale
    return Math.round(first - edge) + edge - from * scale
  }
  return placePath(path, scale, shift(box.left, box.right, left), shift(box.top, box.bottom, top))
}

function read(form: 'outline' | 'filled', name: string): string {
  const file = join(OPEN_SET, 'icons', form, `${name}.svg`)
  if (!existsSync(file)) throw new Error(`the open set has no ${form} drawing named ${name}`)
  const paths = [...readFileSync(file, 'utf8').matchAll(/<path d="([^"]+)"/g)].map((match) => match[1] ?? '')
  // Each path of a file begins absolutely, so they join into one.
  return paths.map((path) => path.replace(/^m/, 'M')).join('')
}

/** Capital letters, four units high, as strokes. */
const LETTERS: Readonly<Record<string, readonly [string, number]>> = {
  D: ['M0 0h.9a2 2 0 0 1 0 4H0z', 2.9],
  F: ['M0 4V0h2.3M0 2h2', 2.3],
  O: ['M1.4 0a1.4 2 0 0 1 0 4 1.4 2 0 0 1 0-4z', 2.8],
  P: ['M0 4V0h1.4a1.2 1.2 0 0 1 0 2.4H0', 2.6],
  S: ['M2.3.6C1.9-.1.2-.2.2 1c0 1.2 2.2.8 2.2 2.1C2.4 4.3.4 4.2 0 3.4', 2.4],
  U: ['M0 0v2.7a1.25 1.25 0 0 0 2.5 0V0', 2.5],
}

export function letters(colour: string, text: string, x: number, y: number, height: number, width: number): string {
  const scale = height / 4
  let left = x
  const strokes = text.split('').map((letter) => {
    const [path, advance] = LETTERS[letter] ?? ['', 0]
    const placed = placePath(path, scale, left, y)
    left += (advance + 1.1) * scale
    return placed
  })
  return line(colour, strokes.join(''), 1, width)
}
