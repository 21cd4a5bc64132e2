/** index.ts as Node code sees it: texts. The functions behind them are checked with a page's globals. */
export declare const HAND_OVER_PARAMETERS: string
export declare const READ_READINESS: string
export declare const COUNT_MISSING_PICTURES: string
export declare const IS_FULL_OF_PHOTOS: string
export declare const MEASURE_PAGE: string
export declare const PIN_PRINTED_SIZE: string
export declare const WRITE_OUTLINE_PAGES: string
export declare const INJECT_CAPTURE_LAYOUT: string
export declare const PREPARE_CAPTURE_LAYOUT: string
export declare const COLLECT_BREAKPOINTS: string
export declare const SCROLL_VIEWPORT: string
