import { Tokenizer, type TokenizerCallbacks } from 'htmlparser2'
import { dropEscapedLineBreaks } from '../../base/stored_html.ts'

const LINES = new Set(
  (
    'p div h1 h2 h3 h4 h5 h6 ul ol li blockquote pre hr br table caption thead tbody tfoot tr dl dt dd ' +
    'section article header footer aside figure figcaption address'
  ).split(' '),
)
const BLANKS = new Set(['td', 'th', 'img'])
const WITHOUT_TEXT = new Set(['script', 'style', 'title'])

/**
 * The plain text of stored HTML, for lists, searches and versions: a line for each block that has words, and a blank
 * between the cells of a row and in the place of a picture. Its time is in proportion to the length, whatever the HTML.
 */
export function removeHtml(html: string): string {
  const source = dropEscapedLineBreaks(html)
  const pieces: string[] = []
  let hiddenBy = ''
  let isPreformatted = false
  const separate = (tag: string) => {
    if (LINES.has(tag)) pieces.push('\n')
    else if (BLANKS.has(tag)) pieces.push(' ')
  }
  readTags(source, {
    onopentagname(start, end) {
      const tag = source.slice(start, end).toLowerCase()
      separate(tag)
      if (WITHOUT_TEXT.has(tag)) hiddenBy = tag
      isPreformatted ||= tag === 'pre'
    },
    onclosetag(start, end) {
      const tag = source.slice(start, end).toLowerCase()
      separate(tag)
      if (tag === hiddenBy) hiddenBy = ''
      if (tag === 'pre') isPreformatted = false
    },
    ontext(start, end) {
      const text = source.slice(start, end)
      if (!hiddenBy) pieces.push(isPreformatted ? text : text.replace(/[\t\n\f\r]/g, ' '))
    },
    ontextentity(character) {
      if (!hiddenBy) pieces.push(String.fromCodePoint(character))
    },
  })
  return visibleText(pieces.join(''))
    .replace(/[\t ]+/g, ' ')
    .replace(/ ?[\n\r][\n\r ]*/g, '\n')
    .trim()
}

/** Without the signs that only help the editor, and with plain blanks. */
export const visibleText = (text: string): string => text.replace(/[\u200B\uFEFF]/g, '').replaceAll('\u00A0', ' ')

const ignore = (): void => {}
const IGNORED: TokenizerCallbacks = {
  onattribdata: ignore,
  onattribend: ignore,
  onattribentity: ignore,
  onattribname: ignore,
  oncdata: ignore,
  onclosetag: ignore,
  oncomment: ignore,
  ondeclaration: ignore,
  onend: ignore,
  onopentagend: ignore,
  onopentagname: ignore,
  onprocessinginstruction: ignore,
  onselfclosingtag: ignore,
  ontext: ignore,
  ontextentity: ignore,
}

/** Unlike the whole parser this keeps no list of open tags, which would cost much in a text of nothing but tags. */
function readTags(html: string, callbacks: Partial<TokenizerCallbacks>): void {
  const tokenizer = new Tokenizer({ decodeEntities: true }, { ...IGNORED, ...callbacks })
  tokenizer.write(html)
  tokenizer.end()
}
