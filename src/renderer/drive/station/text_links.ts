/** One line that begins with an address, with or without a scheme. */
const BEGINS_WITH_ADDRESS = /^(https?:\/\/)?((?:[a-z\d]+(?:-[a-z\d]+)?\.)+[a-z][a-z\d]*(?:[/?:]\S*)?).*$/i

/** What a text opens that is a link as a whole; nothing for other texts. */
export function wholeLink(text: string): string | undefined {
  const [, scheme = 'https://', place = ''] = BEGINS_WITH_ADDRESS.exec(text) ?? []
  return place && URL.canParse(scheme + place) ? scheme + place : undefined
}

/** What stands before the first web address, the address, and the rest. */
export function splitFirstLink(text: string): readonly [string, string, string] {
  const found = /https?:\/\/[\w\-.~:/?#[\]@!$&'()*+,;=%]+/i.exec(text)
  if (!found) return [text, '', '']
  const link = found[0].replace(/[.,;:!?'")\]]+$/, '')
  return [text.slice(0, found.index), link, text.slice(found.index + link.length)]
}
