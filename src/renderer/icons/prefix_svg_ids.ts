import { Quote } from '../../base/utils/string_utils.ts'

/**
 * Gives the ids that a drawing defines a prefix of its own, together with their references, so that several copies on
 * one page do not find each other's clip paths and masks.
 */
export function prefixSvgIds(markup: string, prefix: string): string {
  if (!markup || !prefix || !markup.includes('id=')) return markup
  const ids = new Set([...markup.matchAll(/\bid=(["'])(.*?)\1/g)].map((match) => match[2] ?? ''))
  ids.delete('')
  let scoped = markup
  for (const id of ids) {
    const literal = Quote(id)
    const next = `${prefix}-${id}`
    scoped = scoped
      .replaceAll(
        new RegExp(String.raw`\bid=(["'])${literal}\1`, 'g'),
        (_all, quote: string) => `id=${quote}${next}${quote}`,
      )
      .replaceAll(`url(#${id})`, () => `url(#${next})`)
      .replaceAll(
        new RegExp(`href=(["'])#${literal}\\1`, 'g'),
        (_all, quote: string) => `href=${quote}#${next}${quote}`,
      )
  }
  return scoped
}
