import { GLYPH_SYMBOLS } from './glyph_symbols.ts'

/** Puts the glyphs on the page once, for drawings that name them as `<use href="#icon-…">`. */
export function placeGlyphSprite(): void {
  if (document.getElementById('glyph-sprite')) return
  const place = document.createElement('div')
  place.id = 'glyph-sprite'
  place.hidden = true
  place.innerHTML = `<svg xmlns="http://www.w3.org/2000/svg">${GLYPH_SYMBOLS}</svg>`
  document.body.append(place)
}
