import type { Editor } from 'hugerte'

type Parse = Editor['parser']['parse']
type Parsed = ReturnType<Parse>

/** Below this length nobody notices how long the core reads a note. */
const LONG = 50_000
const MARK = 'data-jmq-run'
const WORD = '[^<>&\\s\\u200B]+'
/** Paragraphs of nothing but words: there is nothing in them to clean or to mend. */
const PLAIN_RUN = new RegExp(`(?:<p(?: data-id="[\\w-]+")?>${WORD}(?: ${WORD})*</p>\\n?){2,50}`, 'g')

/**
 * The core cleans each element of a note before it shows it, which takes a second for a book's worth of text. One
 * paragraph stands in for each run of plain ones meanwhile.
 */
export function setupFastOpening(editor: Editor): void {
  editor.on('PreInit', () => {
    const { parser } = editor
    const parse = parser.parse.bind(parser)
    parser.parse = (html, args) => {
      const isNote = args?.['isRootContent'] && !args['context'] && html.length > LONG && !html.includes(MARK)
      return (isNote && parseAround(html, (text) => parse(text, args))) || parse(html, args)
    }
  })
}

/** Nothing when a stand-in was read as something other than a paragraph, as in a comment or an attribute. */
function parseAround(html: string, parse: (html: string) => Parsed): Parsed | undefined {
  const runs: string[] = []
  const short = html.replace(PLAIN_RUN, (run) => `<p ${MARK}="${runs.push(run.replaceAll('\n', '')) - 1}">-</p>`)
  const root = parse(short)
  const places = root.getAll('p').filter((node) => node.attr(MARK) !== undefined)
  if (places.length !== runs.length) return undefined
  for (const place of places) {
    const run = runs[Number(place.attr(MARK))]
    place.empty()
    // written out as it is
    Object.assign(place, { type: 3, name: '#text', value: run, raw: true })
  }
  return root
}
