/** Documents store it: a change of the rules below needs a new version, and a migration that indexes them again. */
export const OPEN_MODEL_NOTE_TOKENIZER_VERSION = 1

const LOW_INFORMATION = new Set('的 了 是 和 与 及 或 在 有 a an and the to of in on or is'.split(' '))

const HAN_RUNS = /\p{Script=Han}+/gu
const WORDS = /[[\p{L}\p{N}]--\p{Script=Han}]+/gv
const WORD_START = /^[[\p{L}\p{N}]--\p{Script=Han}]/v
const WORD_END = /[[\p{L}\p{N}]--\p{Script=Han}]$/v

/** Needs no dictionary: Chinese gives every run of one to three characters, other text its whole words. */
export class OpenModelNoteIndexTokenizer {
  static normalize(text: string | undefined): string {
    return (text ?? '').normalize('NFKC').toLocaleLowerCase()
  }

  static tokenize(text: string | undefined): string[] {
    return tokensOf(this.normalize(text), () => [1, 2, 3])
  }

  static toFtsTokens(text: string | undefined): string {
    return this.tokenize(text).join(' ')
  }

  /** The tokens that make a note a hit: pairs of Chinese characters, one that stands alone, and words. */
  static getQuerySignalTokens(text: string | undefined): string[] {
    return tokensOf(this.normalize(text), (run) => [Math.min(run.length, 2)])
  }

  static isLowInformationToken(token: string): boolean {
    return LOW_INFORMATION.has(this.normalize(token))
  }

  /** Whether `tokenize` would give this token for the normalised text, at a small part of its cost. */
  static hasToken(normalized: string, token: string): boolean {
    if (!WORD_START.test(token)) return normalized.includes(token)
    for (let start = normalized.indexOf(token); start >= 0; start = normalized.indexOf(token, start + 1)) {
      const end = start + token.length
      // two code units hold any neighbouring character
      const [before, after] = [normalized.slice(Math.max(0, start - 2), start), normalized.slice(end, end + 2)]
      if (!WORD_END.test(before) && !WORD_START.test(after)) return true
    }
    return false
  }
}

function tokensOf(normalized: string, lengthsFor: (run: readonly string[]) => readonly number[]): string[] {
  const tokens = new Set<string>()
  for (const [text] of normalized.matchAll(HAN_RUNS)) {
    const run = Array.from(text)
    for (const length of lengthsFor(run))
      for (let start = 0; start + length <= run.length; start++) {
        let token = ''
        for (let place = start; place < start + length; place++) token += run[place]
        tokens.add(token)
      }
  }
  for (const [word] of normalized.matchAll(WORDS)) tokens.add(word)
  return [...tokens]
}
