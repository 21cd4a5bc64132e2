/** A note has no formulas, so those of web pages become the words that a reader would type. */

/** Where a formula is drawn a second time, as a picture or by letters that stand in their places. */
const DRAWN = '.katex-html, mjx-container > :not(mjx-assistive-mml), .MathJax_SVG > svg, .mwe-math-element img'
const PICTURE = /math|tex|equation|formula/i
const UNSEEN_SIGNS = /[\u2061-\u2064\u200B\uFEFF]/g

export function formulasToWords(html: string): string {
  if (!/<math\b|<img\b[^>]*(?:math|tex|equation|formula)/i.test(html)) return html
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const formula of body.querySelectorAll('math')) {
    const whole = formula.closest('.katex, mjx-container, .MathJax, .mwe-math-element') ?? formula
    for (const drawn of whole.querySelectorAll(DRAWN)) drawn.remove()
    const words = body.ownerDocument.createElement('span')
    words.textContent = wordsOf(formula)
    whole.replaceWith(words)
  }
  for (const picture of body.querySelectorAll('img[alt]')) {
    const written = picture.getAttribute('alt')?.trim() ?? ''
    const isFormula = PICTURE.test(`${picture.className} ${picture.getAttribute('src')}`) && /[\\^_=+]/.test(written)
    if (isFormula) picture.replaceWith(written.replace(/^\{\\(?:display|text)style\s+(.*)\}$/s, '$1'))
  }
  return body.innerHTML
}

function wordsOf(node: Element): string {
  const parts = [...node.children].map(wordsOf)
  const [first = '', second = '', third = ''] = parts
  switch (node.localName) {
    case 'annotation':
    case 'annotation-xml':
    case 'mphantom':
      return ''
    case 'mfrac':
      return `${grouped(first)}/${grouped(second)}`
    case 'msqrt':
      return `√${grouped(parts.join(''))}`
    case 'mroot':
      return `${shifted(second, RAISED)}√${grouped(first)}`
    case 'msup':
    case 'mover':
      return first + shifted(second, RAISED)
    case 'msub':
    case 'munder':
      return first + shifted(second, LOWERED)
    case 'msubsup':
    case 'munderover':
      return first + shifted(second, LOWERED) + shifted(third, RAISED)
    case 'mtr':
      return parts.join(', ')
    case 'mtable':
      return parts.join('; ')
    case 'mspace':
      return ' '
    default:
      return parts.length ? parts.join('') : node.textContent.replace(UNSEEN_SIGNS, '').trim()
  }
}

const grouped = (words: string): string => (/^[\p{L}\p{N}.]*$/u.test(words) ? words : `(${words})`)

const PLAIN_SIGNS = '0123456789+-−=()n'
const RAISED = { signs: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁼⁽⁾ⁿ', prefix: '^' }
const LOWERED = { signs: '₀₁₂₃₄₅₆₇₈₉₊₋₋₌₍₎ₙ', prefix: '_' }
type Shift = typeof RAISED

export const shiftOf = (name: string): Shift => (name === 'sub' ? LOWERED : RAISED)

/** The same in raised or lowered characters, where there are such; undefined otherwise. */
export function shiftedSigns(text: string, { signs }: Shift): string | undefined {
  const spelled = text.split('').map((sign) => signs[PLAIN_SIGNS.indexOf(sign)])
  return spelled.every(Boolean) ? spelled.join('') : undefined
}

/** 10⁶ and H₂O, else x^k and a_(i,j). */
function shifted(text: string, shift: Shift): string {
  if (!text) return ''
  return shiftedSigns(text, shift) ?? shift.prefix + (text.length === 1 ? text : `(${text})`)
}
