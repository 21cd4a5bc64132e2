/*
 * Places the glyph sprite, then starts the page with its app.
 */
import { placeGlyphSprite } from '../../icons/glyph_sprite.ts'
import '../../shared/theme/notes_font.css'
import { startPage } from '../../shared/start_page.ts'
import App from './app.vue'

placeGlyphSprite()
startPage(App)
