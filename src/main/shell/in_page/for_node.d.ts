/** index.ts as Node code sees it: texts. The functions behind them are checked with a page's globals. */
export declare const PAGE_HOST: string
export declare const WINDOW_BEHAVIOUR: string
export declare const KEEP_ZOOM: string
export declare const VIEW_LINKS: string
export declare const COPY_PICTURE: string
export declare const DRAW_MENU: string
export declare const DRAW_MESSAGE_BOX: string
