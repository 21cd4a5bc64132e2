/** Skills and commands inside a message's text, marked by characters that nobody sees. */

export interface InlineToken {
  readonly kind: 'skill' | 'command'
  readonly name: string
  readonly displayName: string
}

export interface TokenChip {
  readonly id: string
  readonly kind: 'skill' | 'command'
  readonly name: string
  readonly label: string
}

export type DraftSegment =
  | { readonly kind: 'text'; readonly text: string }
  | { readonly kind: 'token'; readonly chip: TokenChip }

const NAME_SEPARATOR = '\u2062'
const SKILL_MARK = '\u2063'
const COMMAND_MARK = '\u2064'
const MAX_NAME = 120

const COMMAND =
  /\/([^\s\u2064]+)(?=\s)\s+\u2064\s*\/\1(?:\u2062([^\u2064\n]+?))?\s*\u2064|\u2064\s*\/([^\u2064\n]+?)\s*\u2064/gi
/** The bracket form is older: it is read, and never written. */
const SKILL = /\u2063\s*\/?([^\u2063\n]+?)\s*\u2063|【skill:([^】\n]+)】/gi

const MARKS = /[\u2063\u2064]|【skill:/i

let chipCount = 0

export const hasMarks = (text: string): boolean => MARKS.test(text)

export const buildSkillTokenText = (name: string, displayName = ''): string => buildToken(SKILL_MARK, name, displayName)
export const buildCommandTokenMarker = (name: string, displayName = ''): string =>
  buildToken(COMMAND_MARK, name, displayName)
export const parseSkillTokenContent = (content: string) => parseContent(SKILL_MARK, content)
export const parseCommandTokenContent = (content: string) => parseContent(COMMAND_MARK, content)
export const createSkillChip = (name: string, displayName = '') => createChip('skill', name, displayName)
export const createCommandChip = (name: string, displayName = '') => createChip('command', name, displayName)

/** Searches from `start` on. */
export function findNextInlineToken(
  text: string,
  start = 0,
): (InlineToken & { index: number; end: number }) | undefined {
  const found = [
    ['command', matchFrom(COMMAND, text, start)],
    ['skill', matchFrom(SKILL, text, start)],
  ] as const
  const [first] = found
    .flatMap(([kind, match]) => (match ? [{ kind, match }] : []))
    .toSorted((a, b) => a.match.index - b.match.index)
  if (!first) return undefined
  const { kind, match } = first
  const [whole, one = '', second = '', alone = ''] = match
  const place = { kind, index: match.index, end: match.index + whole.length }
  if (kind === 'skill') return { ...place, ...parseSkillTokenContent(one || second) }
  return { ...place, ...(one ? { name: one, displayName: second.trim() || one } : parseCommandTokenContent(alone)) }
}

/** A message's text with its marks. */
export function parseMarkedDraftSegments(text: string): DraftSegment[] {
  const segments: DraftSegment[] = []
  let at = 0
  for (let token = findNextInlineToken(text); token; token = findNextInlineToken(text, at)) {
    appendText(segments, text.slice(at, token.index))
    const chip = createChip(token.kind, token.name, token.displayName)
    if (chip) segments.push({ kind: 'token', chip })
    else appendText(segments, text.slice(token.index, token.end))
    at = token.end
  }
  appendText(segments, text.slice(at))
  return segments
}

/** For titles and the like. One that was cut within a token loses the rest of it. */
export function readableText(text: string): string {
  if (!hasMarks(text)) return text.trim()
  const parts = parseMarkedDraftSegments(text).map((one) => (one.kind === 'text' ? one.text : one.chip.label))
  return parts
    .join('')
    .replace(/[\u2063\u2064].*$/s, '')
    .trim()
}

/** Text without marks, such as "/name …", of which the known names become tokens. */
export function parseSlashDraftSegments(text: string, known: readonly InlineToken[]): DraftSegment[] {
  const items = known.filter(({ name }) => name).toSorted((a, b) => b.name.length - a.name.length)
  const segments: DraftSegment[] = []
  let written = 0
  for (const { index } of text.matchAll(/(?<!\S)\//g)) {
    if (index < written) continue
    const rest = text.slice(index + 1).toLowerCase()
    const item = items.find(({ name }) => rest.startsWith(name.toLowerCase()))
    const chip = item && createChip(item.kind, item.name, item.displayName)
    if (!chip) continue
    appendText(segments, text.slice(written, index))
    segments.push({ kind: 'token', chip })
    written = index + 1 + item.name.length
  }
  appendText(segments, text.slice(written))
  return segments
}

export function buildChatMessageText(chips: readonly TokenChip[], body: string): string {
  const textOfTokens = (wanted: TokenChip['kind'], write: (chip: TokenChip) => string) =>
    chips.flatMap((chip) => (chip.kind === wanted && write(chip)) || []).join(' ')
  const commands = textOfTokens('command', buildCommandTokenText)
  return [commands, textOfTokens('skill', ({ name, label }) => buildSkillTokenText(name, label)), body]
    .filter(Boolean)
    .join(' ')
}

/** Each once, and spelt as the list of skills spells it. */
export function collectRequestedSkillNames(
  chips: readonly TokenChip[],
  inline: readonly string[],
  known: readonly string[],
): string {
  const named = [...chips.flatMap(({ kind, name }) => (kind === 'skill' ? name : [])), ...inline]
  const names = new Map<string, string>()
  for (const name of named.map((one) => one.replace(/^\/+/, '')).filter(Boolean)) {
    const key = name.toLowerCase()
    if (!names.has(key)) names.set(key, known.find((one) => one.toLowerCase() === key) ?? name)
  }
  return [...names.values()].join(', ')
}

/** The command stays readable when its marks are gone. */
function buildCommandTokenText({ name, label }: TokenChip): string {
  const marker = buildCommandTokenMarker(name, label)
  return marker && `/${name} ${marker}`
}

function buildToken(mark: string, name: string, displayName: string): string {
  const [cleanName, label] = [cleanPart(mark, name).replace(/^\/+/, ''), cleanPart(mark, displayName)]
  if (!cleanName) return ''
  const suffix = label && label !== cleanName ? NAME_SEPARATOR + label : ''
  return `${mark}/${cleanName}${suffix}${mark}`
}

function parseContent(mark: string, content: string): { name: string; displayName: string } {
  const [name = '', ...rest] = content.trim().split(NAME_SEPARATOR)
  const cleanName = cleanPart(mark, name).replace(/^\/+/, '')
  return { name: cleanName, displayName: cleanPart(mark, rest.join(NAME_SEPARATOR)) || cleanName }
}

const cleanPart = (mark: string, text: string): string =>
  text.replaceAll(NAME_SEPARATOR, ' ').replaceAll(mark, ' ').replace(/\s+/g, ' ').trim().slice(0, MAX_NAME)

function createChip(kind: TokenChip['kind'], given: string, displayName: string): TokenChip | undefined {
  const name = given.trim().replace(/^\/+/, '')
  if (!name) return undefined
  const id = `chip-${Date.now().toString(36)}-${(++chipCount).toString(36)}`
  const mark = kind === 'skill' ? SKILL_MARK : COMMAND_MARK
  const label = displayName.replaceAll(NAME_SEPARATOR, ' ').replaceAll(mark, ' ').replace(/\s+/g, ' ').trim()
  return { id, kind, name, label: label || name }
}

function matchFrom(pattern: RegExp, text: string, start: number): RegExpExecArray | null {
  pattern.lastIndex = start
  return pattern.exec(text)
}

function appendText(segments: DraftSegment[], text: string): void {
  const last = segments.at(-1)
  if (!text) return
  if (last?.kind === 'text') segments[segments.length - 1] = { kind: 'text', text: last.text + text }
  else segments.push({ kind: 'text', text })
}
