/** Name and description of a skill from its `SKILL.md`. Of YAML only simple and block scalars are understood. */
import { trimText } from '../common/text_utils.ts'

export interface SkillDocumentMeta {
  readonly name: string
  readonly displayName: string
  readonly description: string
  readonly hasFrontmatter: boolean
}

const FRONTMATTER = /^---([\s\S]*?)\n---[^\S\n]*(?:\n|$)/

export function parseSkillDocument(document: string, fallbackName: string): SkillDocumentMeta {
  const text = withoutByteOrderMark(document)
  const match = FRONTMATTER.exec(text)
  const frontmatter = match?.[1] ?? ''
  const body = text.slice(match?.[0].length ?? 0).split(/\r?\n/, 140)
  return {
    name: scalar(frontmatter, 'name', 120) || headingName(body) || trimText(fallbackName, 120),
    displayName: scalar(frontmatter, 'display_name', 120),
    description: scalar(frontmatter, 'description', 320) || firstParagraph(body),
    hasFrontmatter: match !== null,
  }
}

/** The agent server ignores a skill whose frontmatter has no name, and offers none without a description. */
export function withCompleteFrontmatter(document: string, fallbackName: string): string {
  const text = withoutByteOrderMark(document)
  const frontmatter = FRONTMATTER.exec(text)?.[1]
  const { name, description } = parseSkillDocument(text, fallbackName)
  const missing = Object.entries({ name, description })
    .filter(([key, value]) => value && !scalar(frontmatter ?? '', key, 1))
    .map(([key, value]) => `\n${key}: ${JSON.stringify(value.replace(/["\\]/g, "'"))}`)
    .join('')
  if (!missing) return document
  return frontmatter === undefined ? `---${missing}\n---\n${text}` : `---${missing}${text.slice('---'.length)}`
}

const withoutByteOrderMark = (document: string): string => document.replace(/^\uFEFF/, '')

function scalar(frontmatter: string, key: string, limit: number): string {
  const block = new RegExp(String.raw`^${key}: *[>|][+-]? *\r?((?:\n(?:[ \t].*)?\r?)*)`, 'im').exec(frontmatter)?.[1]
  if (block !== undefined) return trimText(block.replace(/\s+/g, ' '), limit)
  const value = new RegExp(String.raw`^[^\S\n]*${key}:\s*(.+)$`, 'im').exec(frontmatter)?.[1]
  return trimText(trimText(value, 1200).replace(/^["']|["']$/g, ''), limit)
}

function headingName(body: readonly string[]): string {
  for (const line of body.slice(0, 80)) {
    const heading = /^ {0,3}#{1,2}\s+(.*)$/.exec(line)?.[1]?.trim() ?? ''
    const name = trimText(heading.replace(/^skill *: *|#+$|[`*_]/gi, ''), 120)
    if (name) return name
  }
  return ''
}

function firstParagraph(body: readonly string[]): string {
  const collected: string[] = []
  let isInFence = false
  for (const line of body.map((raw) => raw.trim())) {
    const isFence = /^(?:```|~~~)/.test(line)
    if (isFence) isInFence = !isInFence
    const isProse = !isFence && !isInFence && line !== '' && !/^(?:(?:#{1,6}|[-*+]|\d+\.)\s|[|>])/.test(line)
    if (isProse) collected.push(line)
    else if (collected.length) break
  }
  return trimText(collected.join(' ').replace(/\s+/g, ' '), 320)
}
