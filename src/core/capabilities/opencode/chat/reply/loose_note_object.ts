/**
 * Reads a note that a model gave as an object instead of Markdown, while it streams or whole. Such an object is often
 * no valid JSON: line breaks and quotation marks stand in its texts as they are.
 */
/** Of several names or texts the first of these counts, wherever it stands. */
const NAME_KEYS = ['noteName', 'note_name', 'name', 'title']
const BODY_KEYS = ['content', 'body', 'markdown', 'md', 'text']
const ESCAPES: Readonly<Record<string, string>> = { n: '\n', r: '\r', t: '\t' }

export class LooseNoteObject {
  /** What has arrived of the body since it was last taken. */
  body = ''
  /** The place of the body's key; it falls when a text comes that counts more. */
  bodyRank = BODY_KEYS.length
  isClosed = false
  private depth = 0
  private quote = ''
  private text = ''
  private escape = ''
  /** A quotation mark that ends the text only if the object goes on behind it. */
  private possibleEnd = ''
  private key = ''
  private isValue = false
  private readonly texts = new Map<string, string>()

  /** Undefined until its text is complete. */
  get name(): string | undefined {
    return NAME_KEYS.map((key) => this.texts.get(key)).find((text) => text !== undefined)
  }

  push(piece: string): this {
    for (const character of piece) {
      if (this.isClosed) break
      if (this.quote) this.readText(character)
      else this.readBetween(character)
    }
    return this
  }

  private readBetween(character: string): void {
    if (character === '"' || character === "'") this.quote = character
    else if (character === ':' || character === '：') this.isValue = this.key !== ''
    else if (character === ',') this.endMember()
    else if (character === '{' || character === '[') {
      this.depth++
      this.endMember()
    } else if (character === '}' || character === ']') {
      this.depth--
      this.isClosed = this.depth <= 0
    }
  }

  private readText(character: string): void {
    if (this.possibleEnd) {
      if (/\s/.test(character)) this.possibleEnd += character
      else if (/[,:：}\]]/.test(character)) {
        this.endText()
        this.readBetween(character)
      } else {
        this.add(this.possibleEnd)
        this.possibleEnd = ''
        this.readText(character)
      }
    } else if (this.escape) this.readEscape(character)
    else if (character === '\\') this.escape = character
    else if (character === this.quote) this.possibleEnd = character
    else this.add(character)
  }

  private readEscape(character: string): void {
    this.escape += character
    if (/^\\u[\da-f]{0,3}$/i.test(this.escape)) return
    const code = /^\\u([\da-f]{4})$/i.exec(this.escape)?.[1]
    this.add(code ? String.fromCharCode(Number.parseInt(code, 16)) : (ESCAPES[character] ?? character))
    this.escape = ''
  }

  private add(text: string): void {
    const rank = this.isValue ? BODY_KEYS.indexOf(this.key) : -1
    if (rank < 0 || rank > this.bodyRank) this.text += text
    else {
      this.body = (rank === this.bodyRank ? this.body : '') + text
      this.bodyRank = rank
    }
  }

  private endText(): void {
    const { key, text } = this
    if (!this.isValue) this.key = text
    else if (!this.texts.has(key)) this.texts.set(key, text)
    this.text = this.quote = this.possibleEnd = ''
  }

  private endMember(): void {
    this.key = ''
    this.isValue = false
  }
}
