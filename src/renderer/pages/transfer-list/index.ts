import { startPage } from '../../shared/start_page.ts'
import { h } from 'vue'
import { CloudTransferController } from '../../drive/transfers/cloud_transfer_controller.ts'
import { serveTransferCommands } from '../../drive/transfers/transfer_commands.ts'
import TransferListPage from '../../drive/transfers/transfer_list_page.vue'
import { appStore } from '../../shared/store/app_store.ts'

const controller = new CloudTransferController(appStore.userId)
startPage(() => h(TransferListPage, { controller }))
serveTransferCommands(controller)
