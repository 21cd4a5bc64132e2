/** The names that people and other editors write most. */
const NAMES: Readonly<Record<string, string>> = {
  black: '000000',
  white: 'FFFFFF',
  red: 'FF0000',
  green: '008000',
  blue: '0000FF',
  yellow: 'FFFF00',
  orange: 'FFA500',
  purple: '800080',
  pink: 'FFC0CB',
  brown: 'A52A2A',
  gray: '808080',
  grey: '808080',
  silver: 'C0C0C0',
  lightgray: 'D3D3D3',
  lightgrey: 'D3D3D3',
  cyan: '00FFFF',
  aqua: '00FFFF',
  magenta: 'FF00FF',
  fuchsia: 'FF00FF',
  lime: '00FF00',
  navy: '000080',
  teal: '008080',
  olive: '808000',
  maroon: '800000',
}

/** A CSS colour as six digits. Word knows no other form; what has none, such as "inherit", is left to the document. */
export function wordColour(css: string | undefined): string | undefined {
  const value = css?.trim().toLowerCase() ?? ''
  const digits = /^#?([\da-f]{3,8})$/.exec(value)?.[1] ?? ''
  if (digits.length === 6 || digits.length === 8) return opaque(digits.slice(6)) && digits.slice(0, 6).toUpperCase()
  if (digits.length === 3 || digits.length === 4) return wordColour(digits.replace(/./g, '$&$&'))
  const [, red, green, blue, alpha] =
    /^rgba?\(\s*(\d+)[\s,]+(\d+)[\s,]+(\d+)\s*(?:[,/]\s*([\d.]+%?)\s*)?\)$/.exec(value) ?? []
  if (red && green && blue) return Number.parseFloat(alpha ?? '1') > 0 ? rgb2hex(red, green, blue) : undefined
  return Object.hasOwn(NAMES, value) ? NAMES[value] : undefined
}

const opaque = (alpha: string): true | undefined => (alpha === '00' ? undefined : true)

const rgb2hex = (...parts: string[]): string =>
  parts.map((part) => Math.min(Number(part), 255).toString(16).padStart(2, '0').toUpperCase()).join('')

/** Behind code. */
export const CODE_PAPER = 'F2F3F5'
