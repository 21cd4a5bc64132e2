/** Fenced blocks and code within a line. To split a text by it gives text and code in turn. */
export const CODE = /(^[^\S\n]*(?:```|~~~)[^]*?(?:^[^\S\n]*(?:```|~~~)[^\S\n]*$|$(?![^]))|`[^`\n]+`)/m

export const withoutCode = (text: string): string =>
  text
    .split(CODE)
    .filter((_piece, place) => place % 2 === 0)
    .join(' ')
