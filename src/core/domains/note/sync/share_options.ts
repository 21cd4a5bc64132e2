/** What a page may ask of a share; everything arrives as text or number, under any of several names. */
export type ShareOptions = Readonly<Record<string, unknown>>

const CODE_NAMES = ['code', 'password', 'readPwd', 'pwd', 'accessCode'] as const
const PAGE_NAMES = ['pages', 'pageIndexes', 'pageIndexs', 'pagesNumbers'] as const
const DEFAULT_DAYS = 7
/** A share of so many days has no end. */
const ENDLESS_DAYS = 36_500

type ShareFields = Record<'days' | 'validDays' | 'restricted' | 'needCode' | 'timeLimit', number> &
  Partial<Record<(typeof CODE_NAMES)[number], string>>

export function normalizeShareOptions(options: ShareOptions = {}): ShareFields {
  const wanted = Number(options['validDays'] ?? options['days'])
  const days = Number.isFinite(wanted) && wanted > 0 ? wanted : DEFAULT_DAYS
  const { needCode: code, restricted: limit } = options
  const needCode = Number(code ?? limit) === 1 ? 1 : 0
  const restricted = isGiven(limit) ? (Number(limit) === 0 ? 0 : 1) : needCode === 1 ? 0 : 1
  const time = isGiven(options['timeLimit']) ? Number(options['timeLimit']) : NaN
  const timeLimit = Number.isFinite(time) && time >= 0 ? time : days >= ENDLESS_DAYS ? 0 : 1
  const accessCode = firstGiven(options, CODE_NAMES)
  const trimmed = typeof accessCode === 'string' ? accessCode.trim() : ''
  const codes = trimmed ? Object.fromEntries(CODE_NAMES.map((name) => [name, trimmed])) : {}
  return { days, validDays: days, restricted, needCode, timeLimit, ...codes }
}

/** In ascending order, such as "0,2,5". */
export function normalizeSharePageIndexes(options: ShareOptions = {}): string {
  const given = firstGiven(options, PAGE_NAMES)
  if (!isGiven(given)) return ''
  const items: unknown[] = Array.isArray(given)
    ? given
    : asText(given)
        .split(',')
        .map((piece) => piece.trim() || NaN)
  const indexes = items.map(Number).filter(Number.isFinite).map(Math.trunc)
  return [...new Set(indexes)]
    .filter((index) => index >= 0)
    .toSorted((a, b) => a - b)
    .join(',')
}

/** The names of the shared modules as the JSON text of a list. */
export function normalizeShareModules(options: ShareOptions = {}): string {
  return JSON.stringify([...new Set(moduleNames(options['modules']))].filter(Boolean))
}

function moduleNames(modules: unknown): string[] {
  if (Array.isArray(modules)) return modules.map((item) => asText(item).trim())
  const text = asText(modules).trim()
  if (text.startsWith('[') && text.endsWith(']')) {
    try {
      const list: unknown = JSON.parse(text)
      return Array.isArray(list) ? moduleNames(list) : []
    } catch {
      // Not JSON after all: read like any other list of names.
    }
  }
  return text.split(',').map((piece) => piece.replace(/[[\]"]/g, '').trim())
}

const isGiven = (value: unknown): boolean => value !== undefined && value !== null

const firstGiven = (options: ShareOptions, names: readonly string[]): unknown =>
  names.map((name) => options[name]).find(isGiven)

const asText = (value: unknown): string =>
  typeof value === 'string' ? value : typeof value === 'number' || typeof value === 'boolean' ? String(value) : ''
