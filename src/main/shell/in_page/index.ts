/**
 * Scripts that the shell puts into pages, as text. Each function crosses over alone, so it uses nothing from outside
 * its own body but its arguments and the page's globals.
 */
import { copyPicture } from './copy_picture.ts'
import { drawMenu } from './draw_menu.ts'
import { drawMessageBox } from './draw_message_box.ts'
import { keepZoom } from './keep_zoom.ts'
import { createPageHost } from './page_host.ts'
import { installWindowBehaviour } from './window_behaviour.ts'
import { keepLinksInView } from './view_links.ts'

export const PAGE_HOST = String(createPageHost)
export const WINDOW_BEHAVIOUR = String(installWindowBehaviour)
export const KEEP_ZOOM = String(keepZoom)
export const VIEW_LINKS = String(keepLinksInView)
export const COPY_PICTURE = String(copyPicture)
export const DRAW_MENU = String(drawMenu)
export const DRAW_MESSAGE_BOX = String(drawMessageBox)
