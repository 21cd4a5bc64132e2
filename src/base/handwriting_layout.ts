/** Scales and distances by which recognised handwriting is set as text; lengths are parts of the page's width. */

export const PenWritingBlockView = {
  PenWritingBlockHostView: { X_COORDINATE_CARDINALITY: 10, Y_COORDINATE_CARDINALITY: 9.2 },
} as const

export const QuilletUtils = {
  Constants: {
    OCR_PEN_WRITING_LINEFEED_VERTICAL_BOTTOM_TOP_MIN_DISTANCE: 0.078347,
    OCR_PEN_WRITING_LINEFEED_VERTICAL_TOP_TOP_MAX_DISTANCE: 0.014245,
    OCR_PEN_WRITING_INDENT_DISTANCE: 0.071225,
    OCR_INDENT: '\t\t',
    OCR_PEN_WRITING_BOUNDARY_SPACING: 0.124643,
  },
} as const
