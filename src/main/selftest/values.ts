/** Limits of the automation bridge, and how it reads what drivers and pages send. */
import { listOf } from '../../base/read_values.ts'

export const MAX_VISIBLE_TEXT_LENGTH = 8000
export const MAX_FIELD_VALUE_LENGTH = 300
export const MAX_ITEM_COUNT = 30
export const MAX_CAPTURE_ELEMENT_COUNT = 1000
export const DEFAULT_INPUT_COORDINATE = 10
export const DEFAULT_SCROLL_DELTA_Y = 600
export const DEFAULT_OPEN_WINDOW_WAIT_MS = 300
export const DEFAULT_RESIZE_WINDOW_WAIT_MS = 300
const LONGEST_WAIT_MS = 5000

export const SUPPORTED_MOUSE_BUTTONS = ['left', 'middle', 'right'] as const
/**
 * Names are checked against this list but not unified: cmd stays cmd and is not turned into
 * command or meta.
 */
export const SUPPORTED_KEY_MODIFIERS = ['shift', 'control', 'ctrl', 'alt', 'meta', 'command', 'cmd']

export type Params = Readonly<Record<string, unknown>>

/** The value as text, absent ones empty. */
export function normalizeInputText(value: unknown): string {
  if (value === undefined || value === null) return ''
  // Other values are written as JSON: 5 becomes '5', and a list ['a'] becomes '["a"]'.
  return typeof value === 'string' ? value : JSON.stringify(value)
}

const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim()

/**
 * White space is collapsed before the cut, so runs of spaces do not use up the length.
 */
export const truncate = (value: unknown, maxLength: number): string =>
  oneLine(normalizeInputText(value)).slice(0, maxLength)

/** Of menus; never cut. */
export const normalizeText = (value: unknown): string => oneLine(normalizeInputText(value || ''))

export function matchesText(actual: unknown, expected: unknown, exact: boolean): boolean {
  const [text, wanted] = [normalizeText(actual).toLowerCase(), normalizeText(expected).toLowerCase()]
  // An empty expected text is contained in every text, so it matches everything unless exact is
  // set.
  return exact ? text === wanted : text.includes(wanted)
}

export function normalizeFiniteNumber(value: unknown, fallback: number): number {
  // Number turns null and the empty text into 0, so these do not get the fallback, while undefined
  // does.
  const number = Number(value)
  return Number.isFinite(number) ? number : fallback
}

export function normalizePositiveInteger(value: unknown, fallback: number): number {
  const number = Math.round(normalizeFiniteNumber(value, fallback))
  // The fallback is returned unrounded and unchecked, so callers can pass 0 to recognize an
  // unusable value.
  return number > 0 ? number : fallback
}

/**
 * Never negative: -2 gives 0, and 1.9 gives 1.
 */
export const normalizeIndex = (value: unknown): number => Math.max(0, Math.floor(normalizeFiniteNumber(value, 0)))

/**
 * The range covers the fallback too: -1 becomes 0, and 9000 becomes 5000.
 */
export const normalizeWait = (value: unknown, fallback: number): number =>
  Math.min(LONGEST_WAIT_MS, Math.max(0, normalizeFiniteNumber(value, fallback)))

export function normalizeMouseButton(value: unknown): (typeof SUPPORTED_MOUSE_BUTTONS)[number] {
  const name = normalizeInputText(value).trim()
  // Case matters, and an unknown name means the left button rather than an error.
  return SUPPORTED_MOUSE_BUTTONS.find((button) => button === name) ?? 'left'
}

export function normalizeKeyCode(value: unknown): string {
  const key = typeof value === 'string' ? value.trim() : ''
  if (!key) throw new Error('selftest press-key requires --key <keyCode>')
  return key
}

/** From a list, or from one text with commas; what is no modifier is dropped. */
export function normalizeKeyModifiers(value: unknown): string[] {
  const names = typeof value === 'string' ? value.split(',') : listOf(value)
  return names
    .map((name) => normalizeInputText(name).trim().toLowerCase())
    .filter((name) => SUPPORTED_KEY_MODIFIERS.includes(name))
}
