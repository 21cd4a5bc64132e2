import { auto } from 'darkreader'
import corrections from './night.css?inline'
import { INVERTED_PICTURES, KEPT_INLINE_STYLES, KEPT_PICTURES } from './night_pictures.ts'

/** Loading this module darkens the page by night, and makes it light again by day. */

// Automatic mode follows the preferred colour scheme, which the main process sets for all windows at once.
auto(
  { brightness: 100, contrast: 100, sepia: 0, selectionColor: '' }, // selected text has its colour in tokens.css
  {
    invert: [...INVERTED_PICTURES],
    css: corrections,
    ignoreInlineStyle: [...KEPT_INLINE_STYLES],
    ignoreImageAnalysis: [...KEPT_PICTURES],
    // The kit takes all its colours from tokens.css, and its sheet alone would keep the engine busy for 0.1 s.
    ignoreCSSUrl: ['/assets/kit-'],
    disableStyleSheetsProxy: false,
  },
)
