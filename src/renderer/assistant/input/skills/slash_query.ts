/** A name that is being typed after a slash. */
export interface SlashQuery {
  /** Where the slash stands. */
  readonly start: number
  readonly end: number
  readonly keyword: string
  /** A command can only begin a message. */
  readonly allowsCommands: boolean
}

/** With Chinese punctuation, many input methods write "、" for the slash's key; no word begins with it. */
export function findSlashQuery(text: string, caret: number): SlashQuery | undefined {
  const [found, keyword] = /(?<!\S)[/、]([^/、\s]*)$/.exec(text.slice(0, caret)) ?? []
  if (found === undefined || keyword === undefined) return undefined
  const start = caret - found.length
  return { start, end: caret, keyword, allowsCommands: !text.slice(0, start).trim() }
}
