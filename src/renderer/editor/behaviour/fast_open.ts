import type { Editor } from 'hugerte'

type Parsed = ReturnType<Editor['parser']['parse']>

/** Below this length nobody notices how long a note is read. */
const LONG = 20_000
const MARK = 'data-jmq-run'

const WORD = '[^<>&\\s\\u200B]+'
const WORDS = `${WORD}(?: ${WORD})*`
const MARK_TAGS = ['strong', 'em', 'u'].map((mark) => `<${mark}>${WORDS}</${mark}>`).join('|')
const MARKED = `(?:${MARK_TAGS})(?: ?${WORDS})?`
const LINE = `(?:${WORDS}|${MARKED})(?: ?${MARKED})*`
const ID = ' data-id="[\\w-]+"'
const TEXTS = ['p', 'h1', 'h2', 'h3'].map((tag) => `<${tag}(?:${ID})?>${LINE}</${tag}>`)
const LIST = `${ID}| data-mce-type="(?:orderList|unorderList|task)"`
const ITEM = `<li(?:${ID}| data-thing-id="[\\w-]+"| class="vizevid-task-item(?: active)?")*>${LINE}</li>\\n?`
const LISTS = [
  `<ol(?:${LIST}| start="\\d+")*>\\n?(?:${ITEM})+</ol>`,
  `<ul(?:${LIST}| class="vizevid-task-container")*>\\n?(?:${ITEM})+</ul>`,
]
/** Blocks of nothing but words, as this editor writes them: there is nothing in them to clean or to mend. */
const PLAIN_RUN = new RegExp(`(?:(?:${[...TEXTS, ...LISTS].join('|')})\\n?){2,50}`, 'g')

/**
 * Before a note is shown each of its elements is mended and cleaned, which takes a second for a book's worth of text.
 * So one paragraph stands in for each run of plain blocks meanwhile.
 */
export function setupFastOpening(editor: Editor): void {
  let taken: { readonly content: string; readonly runs: readonly string[] } | undefined
  let isWhole = false

  const beforeAllOthers = true
  editor.on(
    'BeforeSetContent',
    (event) => {
      const { content, format, selection } = event
      taken = undefined
      if (isWhole || selection || format === 'raw' || content.length < LONG || content.includes(MARK)) return
      const runs: string[] = []
      event.content = content.replace(
        PLAIN_RUN,
        (run) => `<p ${MARK}="${runs.push(run.replaceAll('\n', '')) - 1}">-</p>`,
      )
      taken = { content, runs }
    },
    beforeAllOthers,
  )
  editor.on('PreInit', () => {
    const { parser } = editor
    const parse = parser.parse.bind(parser)
    parser.parse = (html, args) => {
      const whole = args?.['isRootContent'] ? taken : undefined
      if (!whole) return parse(html, args)
      taken = undefined
      const root = parse(html, args)
      if (putBack(root, whole.runs)) return root
      isWhole = true
      try {
        return parse(
          editor.dispatch('BeforeSetContent', { content: whole.content, format: 'html', set: true }).content,
          args,
        )
      } finally {
        isWhole = false
      }
    }
  })
}

/** False when a stand-in was read as something other than a paragraph, as in a comment, an attribute or a list. */
function putBack(root: Parsed, runs: readonly string[]): boolean {
  const places = root.getAll('p').filter((node) => node.attr(MARK) !== undefined)
  if (places.length !== runs.length) return false
  for (const place of places) {
    const run = runs[Number(place.attr(MARK))]
    place.empty()
    // written out as it is
    Object.assign(place, { type: 3, name: '#text', value: run, raw: true })
  }
  return true
}
