/** A letter of any alphabet counts, as in the addresses themselves. */
const LOOKS_LIKE_ADDRESS = /^(?:https?:\/\/)?(?:[a-z\d]+(?:-[a-z\d]+)?\.)+[a-z]+(?:[/?:].*)?$/i

/** The address that a whole text is, with a scheme; nothing for other texts. */
export function wholeLink(text: string): string | undefined {
  if (!LOOKS_LIKE_ADDRESS.test(text)) return undefined
  const address = /^https?:\/\//i.test(text) ? text : `https://${text}`
  return URL.canParse(address) ? address : undefined
}

/** What stands before the first web address, the address, and the rest. */
export function splitFirstLink(text: string): readonly [string, string, string] {
  const found = /https?:\/\/[\w\-.~:/?#[\]@!$&'()*+,;=%]+/i.exec(text)
  if (!found) return [text, '', '']
  const link = found[0].replace(/[.,;:!?'")\]]+$/, '')
  return [text.slice(0, found.index), link, text.slice(found.index + link.length)]
}
