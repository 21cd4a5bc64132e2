import PicturePreviewPage from '../../drive/preview/picture_preview_page.vue'
import { startPage } from '../../shared/start_page.ts'

startPage(PicturePreviewPage)
