/** Fenced blocks and code within a line. To split a text by it gives text and code in turn. */
const CODE = /(^[^\S\n]*(?:```|~~~)[^]*?(?:^[^\S\n]*(?:```|~~~)[^\S\n]*$|$(?![^]))|`[^`\n]+`)/gm

export const withoutCode = (text: string): string => text.replace(CODE, ' ')

export const changeAroundCode = (text: string, change: (piece: string) => string): string =>
  text
    .split(CODE)
    .map((piece, place) => (place % 2 ? piece : change(piece)))
    .join('')
