import CloudImageChooserPage from '../../drive/pictures/cloud_image_chooser_page.vue'
import { startPage } from '../../shared/start_page.ts'

startPage(CloudImageChooserPage)
