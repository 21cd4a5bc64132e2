export interface RectF {
  left: number
  top: number
  right: number
  bottom: number
}

/** A recognised word or sign with its place on the page. */
export interface RecognisedWord {
  content: string
  rectF: RectF
  pageName: string
  blockName: string
}

const ENDS = /^[,;.!?，；。！？\n\t]$/

export const NO_PLACE: Readonly<RectF> = { left: 0, top: 0, right: 0, bottom: 0 }

export class ValidWord implements RecognisedWord {
  content: string
  rectF: RectF
  pageName: string
  blockName: string

  constructor({ content = '', rectF = { ...NO_PLACE }, pageName = '', blockName = '' }: Partial<RecognisedWord>) {
    this.content = content
    this.rectF = rectF
    this.pageName = pageName
    this.blockName = blockName
  }

  isEnd(): boolean {
    return ENDS.test(this.content)
  }

  isSpace(): boolean {
    return this.content === ' '
  }
}

/** A recognised page, word by word. White space is in it as words too. */
export class OcrContentBean {
  readonly words: ValidWord[] = []

  addContent(content: string, rectF: RectF): void {
    this.words.push(new ValidWord({ content, rectF }))
  }

  addSpace(): void {
    this.addSymbol(' ')
  }

  addSymbol(text: string): void {
    for (const content of text) this.words.push(new ValidWord({ content }))
  }
}
