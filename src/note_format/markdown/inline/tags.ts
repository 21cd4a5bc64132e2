import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import type { InlineRule } from '../tokens.ts'
import { escapeHtmlText } from './escape_html.ts'

/** Text and tags in turn, beginning and ending with text. */
export function splitTags(html: string): string[] {
  const parts: string[] = []
  let done = 0
  for (let open = findTag(html, 0); open >= 0; open = findTag(html, done)) {
    const end = html.indexOf('>', open) + 1
    if (end === 0) break
    parts.push(html.slice(done, open), html.slice(open, end))
    done = end
  }
  parts.push(html.slice(done))
  return parts
}

function findTag(html: string, from: number): number {
  let open = html.indexOf('<', from)
  while (open >= 0 && !/[a-z/]/i.test(html.charAt(open + 1))) open = html.indexOf('<', open + 1)
  return open
}

export function withoutTags(html: string): string {
  return html.includes('<')
    ? splitTags(html)
        .filter((_part, index) => index % 2 === 0)
        .join('')
    : html
}

/**
 * Looks for markup in a text: `apply` gets the text and, for finding markers, the same with its tags blanked out.
 * Inline code is a text of its own, so no marker in it belongs to one outside.
 */
export function applyMarkup(html: string, apply: (html: string, plain: string) => string): string {
  if (!html.includes('<')) return apply(html, html)
  const parts = splitTags(html)
  let text = ''
  let plain = ''
  for (let index = 0; index < parts.length; index++) {
    const part = parts[index] ?? ''
    text += part
    plain += index % 2 ? TAG.repeat(part.length) : part
    if (index % 2 === 0 || !part.includes(CODE_MARK)) continue
    const end = findEnd(parts, index)
    const code = applyMarkup(parts.slice(index + 1, end).join(''), apply)
    text += code
    plain += CODE.repeat(code.length)
    index = end - 1
  }
  return apply(text, plain)
}

/** Stand for the characters of tags and of inline code. */
export const TAG = '\0'
export const CODE = '\x01'
/** The caret needs a place there. */
export const BEHIND_CODE = '&ZeroWidthSpace;<span></span>'
const CODE_MARK = `data-mce-type="${BLOCK_TYPE.INLINE_CODE}"`

/** Index of the tag that closes the span opened at the index. */
function findEnd(parts: readonly string[], start: number): number {
  let depth = 1
  let index = start
  while (depth > 0 && index + 2 < parts.length) {
    index += 2
    const { name, kind } = readTag(parts[index] ?? '')
    if (name === 'span' && kind !== 'single') depth += kind === 'open' ? 1 : -1
  }
  return depth > 0 ? parts.length : index
}

interface Tag {
  readonly name: string
  readonly kind: 'open' | 'close' | 'single'
}

function readTag(tag: string): Tag {
  const name = (/^<\/?\s*([\w:-]+)/.exec(tag)?.[1] ?? '').toLowerCase()
  if (tag.startsWith('</')) return { name, kind: 'close' }
  return { name, kind: /\/\s*>$/.test(tag) ? 'single' : 'open' }
}

/** Knows, while a text is walked, whether an element is open that keeps its text as it is. */
export class OpenTags {
  private readonly open = new Map<string, boolean[]>()
  private readonly protects: (tag: string, name: string) => boolean
  private protecting = 0

  constructor(protects: (tag: string, name: string) => boolean) {
    this.protects = protects
  }

  get isProtected(): boolean {
    return this.protecting > 0
  }

  updateOpenTags(tag: string): void {
    const { name, kind } = readTag(tag)
    if (kind === 'single') return
    const entries = this.open.get(name) ?? []
    this.open.set(name, entries)
    if (kind === 'close') {
      if (entries.pop()) this.protecting--
      return
    }
    const isProtecting = this.protects(tag, name)
    entries.push(isProtecting)
    if (isProtecting) this.protecting++
  }
}

/** Changes the text outside of links and code. */
export function mapText(html: string, change: (text: string) => string): string {
  const tags = new OpenTags(
    (tag, name) => /^(?:a|code|pre)$/.test(name) || (name === 'span' && tag.includes(CODE_MARK)),
  )
  return splitTags(html)
    .map((part, index) => {
      if (index % 2 === 0) return tags.isProtected ? part : change(part)
      tags.updateOpenTags(part)
      return part
    })
    .join('')
}

/** The same with inline code as a part of the text, where `CODE` stands for it. */
export function mapTextAroundCode(html: string, change: (text: string) => string): string {
  if (!html.includes(CODE_MARK) || html.includes(CODE)) return mapText(html, change)
  const parts = splitTags(html)
  const codes: string[] = []
  let text = ''
  for (let index = 0; index < parts.length; index++) {
    const part = parts[index] ?? ''
    if (index % 2 === 0 || !part.includes(CODE_MARK)) {
      text += part
      continue
    }
    const end = findEnd(parts, index)
    codes.push(parts.slice(index, end + 1).join(''))
    text += CODE
    index = end
  }
  return mapText(text.replaceAll(CODE + BEHIND_CODE, CODE), change).replaceAll(
    CODE,
    () => (codes.shift() ?? '') + BEHIND_CODE,
  )
}

/** True when every tag in the text has its partner there, so that an element may stand around it. */
export function isWhole(html: string): boolean {
  if (!html.includes('<')) return true
  const open: string[] = []
  return (
    splitTags(html).every((part, index) => {
      if (index % 2 === 0) return true
      const { name, kind } = readTag(part)
      if (kind === 'open') open.push(name)
      return kind !== 'close' || open.pop() === name
    }) && !open.length
  )
}

/** Closes what a text opens and leaves open, so that it does not run on into the blocks behind it. */
function closeOpenTags(html: string): string {
  if (!html.includes('<')) return html
  const open: string[] = []
  const counts = new Map<string, number>()
  const count = (name: string, change: number) => counts.set(name, (counts.get(name) ?? 0) + change)
  splitTags(html).forEach((part, index) => {
    if (index % 2 === 0) return
    const { name, kind } = readTag(part)
    if (kind === 'open') {
      open.push(name)
      count(name, 1)
    } else if (kind === 'close' && counts.get(name)) {
      let closed: string | undefined
      do {
        closed = open.pop()
        if (closed) count(closed, -1)
      } while (closed && closed !== name)
    }
  })
  return (
    html +
    open
      .toReversed()
      .map((name) => `</${name}>`)
      .join('')
  )
}

/** A text that a block holds beside its own, such as a code line or a table cell, as HTML. */
export function renderInline(text: string, inlineRules: readonly InlineRule[], keepAllowedTags = false): string {
  const html = escapeHtmlText(text, keepAllowedTags)
  const rendered = inlineRules.reduce((inner, rule) => rule.render({ text: inner }), html)
  return keepAllowedTags ? closeOpenTags(rendered) : rendered
}
