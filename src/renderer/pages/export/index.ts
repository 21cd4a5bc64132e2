import BatchExportPage from '../../export/batch_export_page.vue'
import { startPage } from '../../shared/start_page.ts'

startPage(BatchExportPage)
