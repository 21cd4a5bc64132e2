/** Keeps typed signs apart from markup while a page's text is written: "5*3*2" and "# 1" are words like any others. */
import { CLOSING_STAR, OPENING_STAR, writeStars } from '../markdown/inline/marks.ts'
import { LITERAL_STYLE } from '../markdown/inline/styled_text_rule.ts'

/** Signs that begin a mark or a block. Until its line is complete, a character that no text has stands for each. */
const SIGNS = '*~<#-.![@_'
const FIRST_STAND_IN = 0xfdd0
const STAND_IN = /[\uFDD0-\uFDD9]/
const STAND_INS = new RegExp(STAND_IN, 'g')
const [STAR, TILDE, ANGLE] = ['\uFDD0', '\uFDD1', '\uFDD2']

export const hideTypedSigns = (text: string): string =>
  text.replace(/[*~<#\-.![@_]/g, (sign) => String.fromCharCode(FIRST_STAND_IN + SIGNS.indexOf(sign)))

const showTypedSigns = (text: string): string =>
  text.replace(STAND_INS, (sign) => SIGNS.charAt(sign.charCodeAt(0) - FIRST_STAND_IN))

const MARKERS = OPENING_STAR + CLOSING_STAR
const STARS_IN_PAIRS = new RegExp(`[${MARKERS}]|${STAR}[^${STAR}]+${STAR}|${STAR}{3}`)
const TILDES_IN_PAIRS = new RegExp(`[~${TILDE}]{2}[^]+[~${TILDE}]{2}`)
const TAG_START = new RegExp(`${ANGLE}(?=\\{|/?u>)`, 'g')
const WORD = '[\\p{Script=Latin}\\d]'
/** Where a reader would join the stars of two marks, or take an italic one within a word or number for text. */
const TOUCHING = new RegExp(
  `(?<=${CLOSING_STAR})(?=${OPENING_STAR})|(?<=${WORD})(?=${OPENING_STAR}${WORD})|(?<=${WORD}${CLOSING_STAR})(?=${WORD})`,
  'gu',
)

/** `kindOf` tells as what kind of block a line is read. */
export function writeTypedSigns(line: string, kindOf: (line: string) => unknown): string {
  let written = line.replace(TOUCHING, '<{}>')
  if (STAND_IN.test(written)) {
    if (STARS_IN_PAIRS.test(written)) written = detach(written, STAR, MARKERS)
    if (TILDES_IN_PAIRS.test(written)) written = detach(written, TILDE, '~')
    written = written.replace(TAG_START, asLiteral)
    if (kindOf(line) !== kindOf(showTypedSigns(written))) written = written.replace(STAND_IN, asLiteral)
  }
  return writeStars(showTypedSigns(written))
}

const asLiteral = (sign: string): string => `<{${LITERAL_STYLE}}${showTypedSigns(sign)}>`

/** Typed signs as literals. A marker behind the last one is kept from pairing with it. */
function detach(line: string, typed: string, markers: string): string {
  const signs = new RegExp(`${typed}(?=([^${typed}${markers}]*[${markers}])?)`, 'g')
  return line.replace(signs, (sign, isMarkerNext?: string) => asLiteral(sign) + (isMarkerNext ? asLiteral('') : ''))
}
