import { StringDecoder } from 'node:string_decoder'

const LONGEST_COMMAND = 1 << 20

/** Cuts a stream of JSON objects without delimiters into its objects, wherever the chunks end. */
export class CommandReader {
  private readonly decoder = new StringDecoder('utf8')
  private text = ''
  private depth = 0
  private isInString = false
  private isEscaped = false;

  /** The objects that this chunk completes. Throws at bytes that begin or continue no object. */
  *read(chunk: Buffer): Generator<unknown> {
    for (const character of this.decoder.write(chunk)) {
      if (this.depth === 0 && /\s/.test(character)) continue
      if (this.depth === 0 && character !== '{') throw new Error('not a command')
      this.text += character
      if (this.text.length > LONGEST_COMMAND) throw new Error('a command without end')
      this.follow(character)
      if (this.depth > 0) continue
      const { text } = this
      this.text = ''
      yield JSON.parse(text)
    }
  }

  private follow(character: string): void {
    if (this.isEscaped) this.isEscaped = false
    else if (character === '"') this.isInString = !this.isInString
    else if (this.isInString) this.isEscaped = character === '\\'
    else if (character === '{') this.depth++
    else if (character === '}') this.depth--
  }
}
