/**
 * What the exporter runs in the page that it prints, as text. Each function crosses over alone, so it uses nothing from
 * outside its own body but its arguments and the page's globals.
 */
import {
  countMissingPictures,
  handOverParameters,
  isFullOfPhotos,
  measurePage,
  pinPrintedSize,
  readReadiness,
  writeOutlinePages,
} from './printed_page.ts'
import {
  collectPageBreakpoints,
  injectCaptureLayoutCss,
  prepareCaptureLayout,
  scrollViewport,
} from './captured_page.ts'

export const HAND_OVER_PARAMETERS = String(handOverParameters)
export const READ_READINESS = String(readReadiness)
export const COUNT_MISSING_PICTURES = String(countMissingPictures)
export const IS_FULL_OF_PHOTOS = String(isFullOfPhotos)
export const MEASURE_PAGE = String(measurePage)
export const PIN_PRINTED_SIZE = String(pinPrintedSize)
export const WRITE_OUTLINE_PAGES = String(writeOutlinePages)
export const INJECT_CAPTURE_LAYOUT = String(injectCaptureLayoutCss)
export const PREPARE_CAPTURE_LAYOUT = String(prepareCaptureLayout)
export const COLLECT_BREAKPOINTS = String(collectPageBreakpoints)
export const SCROLL_VIEWPORT = String(scrollViewport)
