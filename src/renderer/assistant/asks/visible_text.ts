/** Shows a text that somebody has to judge with everything in it that hides a part of it or turns it around. */
import { type FunctionalComponent, h } from 'vue'

export interface TextPiece {
  readonly text: string
  /** "mark" stands for signs that cannot be seen; "turned" is written from right to left, and stays in its place. */
  readonly kind: 'plain' | 'mark' | 'turned'
}

const RIGHT_TO_LEFT = String.raw`[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]+`
const PICTURE = String.raw`\p{Extended_Pictographic}[\u{FE0F}\u{1F3FB}-\u{1F3FF}]*`
/** Also signs that are never drawn. */
const BLANK = String.raw`(?:[^\S\n]|\p{Default_Ignorable_Code_Point})`
const SPECIAL = new RegExp(
  [
    String.raw`(?<lines>(?<![^\n])(?:${BLANK}*\n){3,})`,
    String.raw`(?<blanks>[^\S\n]${BLANK}{39,})`,
    // The joiner within one emoji hides nothing.
    String.raw`(?<emoji>${PICTURE}(?:\u200D${PICTURE})+)`,
    String.raw`(?<hidden>[^\P{C}\n\t]|[\u2028\u2029\u034F\u115F\u1160\u17B4\u17B5\u2800\u3164\uFFA0])`,
    `(?<turned>${RIGHT_TO_LEFT}(?: ${RIGHT_TO_LEFT})*)`,
  ].join('|'),
  'gu',
)

export function visiblePieces(text: string): TextPiece[] {
  const pieces: TextPiece[] = []
  const add = (kind: TextPiece['kind'], piece: string) => piece && pieces.push({ kind, text: piece })
  let end = 0
  for (const { 0: found, index, groups = {} } of text.matchAll(SPECIAL)) {
    add('plain', text.slice(end, index))
    end = index + found.length
    if (groups.lines) {
      add('mark', `〔${found.split('\n').length - 1} 个空行〕`)
      add('plain', '\n')
    } else if (groups.blanks) add('mark', `〔${found.length} 个空格〕`)
    else if (groups.hidden)
      add('mark', `〔隐形字符 U+${found.codePointAt(0)?.toString(16).toUpperCase().padStart(4, '0')}〕`)
    else add(groups.turned ? 'turned' : 'plain', found)
  }
  add('plain', text.slice(end))
  return pieces
}

export const VisibleText: FunctionalComponent<{ text: string }> = ({ text }) =>
  visiblePieces(text).map((piece) =>
    piece.kind === 'plain' ? piece.text : h(piece.kind === 'mark' ? 'mark' : 'bdi', piece.text),
  )
VisibleText.props = ['text']
