const TAGS =
  'p p p div h1 h2 h5 ul ol ul li li span span strong em b i u s a br br img hr table tr td blockquote samp picture font'.split(
    ' ',
  )
const ATTRIBUTES = [
  'style="color: red"',
  'style="text-decoration: underline"',
  'style="text-align: center"',
  'class="vizevid-task-container"',
  'class="vizevid-task-item active x"',
  'data-mce-type="task"',
  'data-mce-type="quoteList" data-level="1"',
  'data-mce-type="code"',
  'data-lw="1"',
  'start="4"',
  'data-id="strivo-aaaaaaaaaaaaaaaa"',
  'contenteditable="false"',
]

/** Whole numbers below a limit; the same ones for the same seed. */
export function randomNumbers(seed: number): (limit: number) => number {
  let state = seed
  return (limit) => {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff
    return (state >> 8) % limit
  }
}

/** Tag soup of a note's elements and foreign ones with numbered words; the same for the same seed. */
export function randomNote(seed: number): string {
  const below = randomNumbers(seed)
  let words = 0
  const write = (depth: number): string => {
    let html = ''
    for (let count = 1 + below(4); count > 0; count--) {
      const tag = TAGS[below(TAGS.length)] ?? 'p'
      const attribute = below(3) ? '' : ` ${ATTRIBUTES[below(ATTRIBUTES.length)]}`
      if (depth === 0 || !below(4)) html += ` w${words++}w${below(2) ? ' ' : ''}`
      else if (/^(br|hr)$/.test(tag)) html += `<${tag}>`
      else if (tag === 'img') html += '<img src="a.png">'
      else html += `<${tag}${attribute}>${write(depth - 1)}${below(8) ? `</${tag}>` : ''}`
    }
    return html
  }
  return write(5)
}
