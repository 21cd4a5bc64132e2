/** Name and description of a skill from its `SKILL.md`. Of YAML only simple scalars are understood. */
import { trimText } from '../common/text_utils.ts'

export interface SkillDocumentMeta {
  readonly name: string
  readonly displayName: string
  readonly description: string
  readonly hasFrontmatter: boolean
}

export function parseSkillDocument(document: string, fallbackName: string): SkillDocumentMeta {
  const text = document.replace(/^\uFEFF/, '')
  const match = /^---([\s\S]*?)\n---[^\S\n]*(?:\n|$)/.exec(text)
  const frontmatter = match?.[1] ?? ''
  const body = text.slice(match?.[0].length ?? 0).split(/\r?\n/, 140)
  return {
    name: scalar(frontmatter, 'name', 120) || headingName(body) || trimText(fallbackName, 120),
    displayName: scalar(frontmatter, 'display_name', 120),
    description: scalar(frontmatter, 'description', 320) || firstParagraph(body),
    hasFrontmatter: match !== null,
  }
}

function scalar(frontmatter: string, key: string, limit: number): string {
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
