/** Every shared control in every state: `npm run dev`, then /src/renderer/gallery/index.html. No build contains it. */
import './stand_in_shell.ts'
import '../shared/theme/theme.ts'
import '../shared/theme/notes_font.css'
import { startPage } from '../shared/start_page.ts'
import Gallery from './gallery.vue'

startPage(Gallery)
