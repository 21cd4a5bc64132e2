/**
 * Scripts that the shell puts into pages, as text. Each function crosses over alone, so it uses nothing from outside
 * its own body but its arguments and the page's globals.
 */
import { createPageHost } from './page_host.ts'
import { installManners } from './page_manners.ts'
import { keepLinksInView } from './view_links.ts'

export const PAGE_HOST = String(createPageHost)
export const PAGE_MANNERS = String(installManners)
export const VIEW_LINKS = String(keepLinksInView)
