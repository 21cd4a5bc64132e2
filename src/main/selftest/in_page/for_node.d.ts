/** index.ts as Node code sees it: texts. The functions behind them are checked with a page's globals. */
export declare const ELEMENT_RULES: string
export declare const READ_TEXT: string
export declare const READ_HTML: string
export declare const LIST_ELEMENTS: string
export declare const INSPECT_ELEMENTS: string
export declare const FIND_CLICK_POINT: string
export declare const CLEAR_ELEMENT: string
